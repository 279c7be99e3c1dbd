/*
 * Shows the tale's chapters, its trail, the gifts for points and the shelf, and acts on the event
 * behind them. Refresh redraws everything from the run and compares the number of finished
 * chapters with the one it drew last; a difference starts EndChapter, which opens the prize
 * dialog. The story that follows a chapter waits until the main dialog is destroyed. The shelf
 * dialog is separate and writes the chosen treasure straight into the event.
 */
#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/GrandStage.h"
#include "game/calendar/Host.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/calendar/TrailReward.h"
#include "game/calendar/TrailRoad.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/chapters/IsolaGradeEvent.h"
#include "game/player/avatars/GetHeadPanel.h"
#include "game/player/avatars/HeadModel.h"
#include "game/story/Stories.h"
#include "game/ui/ActButton.h"
#include "game/ui/Countdown.h"
#include "game/ui/UITipsManager.h"

static IsolaGradeEvent& Tale() { return IsolaGradeEvent::Instance(); }
static std::string IconOf(int itemId) { return ItemRows::IconOf(ToText(itemId)); }

static const bool s_opener = DialogManager::Add("ClickOpenIsolaGradeDlg", {
    .layout = "IsolaGradeDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The chapter that is being told, with its trail, between the other two. The gifts for points lie on a page of their own.
class IsolaGradeDlg : public PassTrackDlg {
public:
    void InitUI() override;
    void PanelInit() override;
    void OnDestroy() override;
    void ClickGifts() { ShowGifts(true); }
    void CloseGifts();
    void ClickStep();
    void ClickFreeKuang() { DialogManager::Open("IsolaGradeKuang"); }
    void ClickPrize();
    void ClickTale(int side);
    void ClickGrandPrize();

protected:
    void Refresh() override;

private:
    void ShowGifts(bool shown);
    void ShowTold();
    void ShowOther(int side, const char* name);
    void ShowGrandPrize();
    void ShowShelf();
    void EndChapter();

    Ref<TrailRoad> m_trail = Child("view/road/trail");
    // How many chapters were finished at the last redraw. It can pass kChapters when the last
    // chapter is told again.
    int m_finished = 0;
    int m_story = 0;  // follows when the map can be seen
};

// The prize at the end of a chapter
class ChapterPrize : public BaseDialog {
public:
    void InitUI() override;

    // EndChapter sets it on the dialog that Open returns, and InitUI reads it, so InitUI has to
    // run after that.
    int prize = 0;
};

// What the next free shelf will hold
class IsolaGradeKuang : public BaseDialog {
public:
    void InitUI() override;

private:
    void ShowNext() { At<Image>("view/up/next").SetPicture(ItemRows::IconOf(Tale().run->choseKuang)); }

    Ref<RecyclingList> m_list = Child("view/list");
};
}
COMPONENT(IsolaGradeDlg, PassTrackDlg, ClickGifts, CloseGifts, ClickStep, ClickFreeKuang, ClickPrize, ClickTale, ClickGrandPrize);
COMPONENT(ChapterPrize, BaseDialog);
COMPONENT(IsolaGradeKuang, BaseDialog);

void IsolaGradeDlg::InitUI() {
    if (!Tale().HasRun())
        return CloseAction();
    pass = "IsolaGradeJQ";
    // Noted before the base class starts up. A Refresh that still found 0 here would celebrate
    // chapters that were finished long ago.
    m_finished = Tale().run->isGetFinReward;
    At<Host>("view/teller/host").hasNothing = Tale().Tickets() == 0;
    m_trail->Show(Tale());
    PassTrackDlg::InitUI();
    // Starts on the page of gifts when one is waiting, or when the event is over and there is
    // nothing left to read.
    ShowGifts(!Tale().IsOpen() || Tale().HasReward());
}

// Gifts would hide what the lesson is about.
void IsolaGradeDlg::PanelInit() {
    if (Tale().IsOpen() && !At<Object>("view/gifts").Active())
        IsolaGradeEvent::LessonOf(Tale().GetCurChapter()).Begin();
}

void IsolaGradeDlg::CloseGifts() {
    ShowGifts(false);
    // The lesson was held back while the gifts lay over it, so it gets its chance now.
    PanelInit();
}

void IsolaGradeDlg::ShowGifts(bool shown) {
    // The page and its buttons are separate objects and have to appear and vanish together.
    for (const char* part : {"view/gifts", "view/btns"})
        At<Object>(part).SetActive(shown);
}

void IsolaGradeDlg::Refresh() {
    constexpr int kRead = 97320;
    PassTrackDlg::Refresh();
    if (!Tale().HasRun())
        return;
    ShowTold();
    ShowOther(0, "left");
    ShowOther(1, "right");
    ShowGrandPrize();
    ShowShelf();
    m_trail->Refresh();
    At<ChainRow>("view/gifts/pages").Show(Tale().pages);
    At<Object>("view/giftsBtn/redPoint").SetActive(Tale().HasReward());
    At<Object>("view/act").SetActive(Tale().IsOpen());
    // With enough tickets the button offers to read on, otherwise to look for more; ClickStep
    // makes the same distinction.
    At<ActButton>("view/act").Show(Tale().CanStep() ? kRead : Texts::find, ItemRows::IconOf(Tale().Ticket()), Tale().Tickets());
    // The new number is stored before EndChapter runs, which reads it, and the next Refresh then
    // finds no difference.
    const int before = std::exchange(m_finished, Tale().run->isGetFinReward);
    if (before != m_finished)
        EndChapter();
}

static std::string NameOf(int chapter) {
    constexpr int kChapter = 8002;
    return Replace(Texts::Of(kChapter), "|param1|", ToText(chapter));
}

static int PrizeOf(int chapter) {
    // The second argument is true for the last chapter once all are finished, because the next
    // time it ends is a repeat.
    return IsolaGradeEvent::PrizeOf(chapter, Tale().run->isGetFinReward >= IsolaGradeEvent::kChapters && chapter == IsolaGradeEvent::kChapters);
}

void IsolaGradeDlg::ShowTold() {
    int chapter = Tale().GetCurChapter();
    At<Image>("view/told/stage").SetPicture("chapters/stage" + ToText(chapter));
    At<Image>("view/told/prize/icon").SetPicture(IconOf(PrizeOf(chapter)));
    At<Label>("view/told/name/chapter").SetText(NameOf(chapter));
}

// The two that aren't being told, in their order
static int OtherChapter(int side) { return side + 1 < Tale().GetCurChapter() ? side + 1 : side + 2; }

void IsolaGradeDlg::ShowOther(int side, const char* name) {
    int chapter = OtherChapter(side);
    bool told = chapter <= Tale().run->isGetFinReward;
    // Without a slash at its end, "left" and "name/text" join to "leftname/text": the name is a
    // neighbour of the picture, not its child.
    std::string place = std::string("view/others/") + name;
    At<Image>(place).SetPicture((told ? "chapters/told" : "chapters/blank") + ToText(chapter));
    At<Label>(place + "name/text").SetText(NameOf(chapter));
    At<Object>(place + "name/check").SetActive(told);
    At<Object>(place + "name/lock").SetActive(!told);
}

// Who had the frame before gets a royal box.
static bool WinsFrame() {
    const IsolaGradeInfo& run = *Tale().run;
    // Until the last chapter is finished it counts whether the player has the frame now.
    // Afterwards that would no longer tell who had it before, so the run's own note decides.
    return run.isGetFinReward >= IsolaGradeEvent::kChapters ? !run.hadFrame : !HeadModel::Instance().IsHasKuang(IsolaGradeEvent::kFrame);
}

void IsolaGradeDlg::ShowGrandPrize() {
    constexpr int kAll = IsolaGradeEvent::kChapters;
    // Repeats of the last chapter raise the number further, which would overfill the bar and keep
    // the check from showing.
    int finished = std::min(Tale().run->isGetFinReward, kAll);
    // Otherwise the picture from the layout stays.
    if (!WinsFrame())
        At<Image>("view/all/icon").SetPicture(IconOf(ItemIds::kRoyalBox));
    At<Slider>("view/all/bar").SetValue(float(finished) / float(kAll));
    At<Label>("view/all/num").SetText(ToText(finished) + "/" + ToText(kAll));
    At<Object>("view/all/check").SetActive(finished == kAll);
}

void IsolaGradeDlg::ShowShelf() {
    int spent = Tale().run->useTili;
    // The bar stops at full, while the text gives the real number even beyond the goal.
    At<Slider>("view/shelf/bar").SetValue(std::min(1.f, float(spent) / IsolaGradeEvent::kShelfStamina));
    At<Label>("view/shelf/bar/text").SetText(ToText(spent) + "/" + ToText(IsolaGradeEvent::kShelfStamina));
    At<Image>("view/shelf/chosen").SetPicture(ItemRows::IconOf(Tale().run->choseKuang));
}

// The prize is the player's already. The keeper of the tale has a word for it.
void IsolaGradeDlg::EndChapter() {
    constexpr int kOnceMore = 828;
    int chapter = std::min(m_finished, IsolaGradeEvent::kChapters);
    // The number already includes the chapter that has just ended, so a repeat is more than
    // kChapters, not equal to it as in PrizeOf above. The prize is worked out now and kept by
    // value, because the function may run much later.
    auto show = [prize = IsolaGradeEvent::PrizeOf(chapter, m_finished > IsolaGradeEvent::kChapters)] {
        DialogManager::Open<ChapterPrize>("ChapterPrize")->prize = prize;
    };
    // An open head panel shows the prize when it closes. One that is already closing is passed
    // over, and the prize comes at once.
    if (auto frame = Scene::Find<GetHeadPanel>(); frame && !frame->Closing())  // one after the other
        frame->closepanelback = show;
    else
        show();
    // Chapters before the last lead to a story, kept for OnDestroy. After the last one, and after
    // each repeat, the teller speaks instead.
    if (m_finished < IsolaGradeEvent::kChapters)
        m_story = IsolaGradeEvent::StoryAfter(m_finished);
    else
        At<Host>("view/teller/host").Say(Texts::Of(kOnceMore));
}

void IsolaGradeDlg::OnDestroy() {
    // Played here, the story follows however the dialog was closed.
    if (m_story)
        Stories::Play(m_story);
}

// Without tokens it leads to more.
void IsolaGradeDlg::ClickStep() {
    // The trail stays in view after the event has ended, but a step is no longer possible.
    if (Closing() || !Tale().IsOpen())
        return;
    if (Tale().CanStep())
        return void(TrailReward::Open(Tale()));
    Tale().Find();
    CloseAction();
}

void IsolaGradeDlg::ClickPrize() {
    ClickDescPage(ItemRows::GetItemInfoById(ToText(PrizeOf(Tale().GetCurChapter()))), &At<Object>("view/told/prize"));
}

void IsolaGradeDlg::ClickTale(int side) {
    // A finished chapter doesn't answer, as its prize has been given. The side also serves as
    // child index, so the left and right pictures must be the first two children, in that order.
    if (int chapter = OtherChapter(side); chapter > Tale().run->isGetFinReward)
        ClickDescPage(ItemRows::GetItemInfoById(ToText(PrizeOf(chapter))), At<Object>("view/others").ChildAt(side));
}

void IsolaGradeDlg::ClickGrandPrize() {
    constexpr int kFrame = 818, kTreasure = 819;
    // Decided by the same test as the icon, so that text and picture agree.
    UITipsManager::ShowTextTips(Texts::Of(WinsFrame() ? kFrame : kTreasure), 3);
}

void ChapterPrize::InitUI() {
    Sounds::Play("xiaoyouxi_win1");
    ::ShowGrandPrize(*m_baseView, {{prize, 1}});
}

void IsolaGradeKuang::InitUI() {
    constexpr int kChosen = 851, kChoose = 285;
    // Heads belong to the treasures by position. There are 14, so Treasures() must not have more
    // entries.
    static constexpr const char* kFriends[] = {"6", "3", "4", "7", "8", "9", "10", "11", "12", "14", "15", "16", "17", "18"};
    if (!Tale().HasRun())
        return CloseAction();
    // Has to be set before SetCount makes the list ask for cells. Cells are used again for other
    // rows, so each part is set anew, whether chosen or not.
    m_list->fill = [this](int index, Object& cell) {
        std::string id = Tale().Treasures()[size_t(index)];
        bool chosen = Tale().run->choseKuang == id;
        RewardCell& treasure = cell.At<RewardCell>("treasure");
        // The state just marks the choice here: the chosen one is Ready and answers with take, the
        // others are Waiting and answer with wait. Both need the same action. The id is captured
        // by value since it ends with this call.
        treasure.take = treasure.wait = [this, id] {
            // The event may run out while the dialog is open, and then nothing may be chosen any
            // more.
            if (!Tale().IsOpen())
                return CloseAction();
            Sounds::Play("object_tap");
            Tale().ChooseTreasure(id);
            // Redraws the other cells too, or the former choice would keep its mark.
            m_list->Refresh();
            ShowNext();
        };
        treasure.Show({ToInt(id), 1}, chosen ? RewardCell::Ready : RewardCell::Waiting);
        cell.At<Image>("head").SetPicture("UIIcon/touxiang" + std::string(kFriends[index]));
        cell.At<Label>("text").SetText(Texts::Of(chosen ? kChosen : kChoose));
    };
    m_list->SetCount(int(Tale().Treasures().size()));
    ShowNext();
    // The first chapter keeps the shelf of the layout.
    if (int chapter = Tale().GetCurChapter(); chapter > 1)
        At<Image>("view/shelf").SetPicture("itemIcon/10810_" + ToText(chapter));
    At<Countdown>("view/time").Until(Clock::Now() + Tale().LeftTime(), [this] { CloseAction(); });
}
