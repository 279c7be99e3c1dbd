#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/calendar/TrailView.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/chapters/IsolaGradeEvent.h"
#include "game/player/avatars/GetHeadPanel.h"
#include "game/story/Stories.h"

static IsolaGradeEvent& Tale() { return IsolaGradeEvent::Instance(); }

static const bool s_opener = DialogManager::Add("ClickOpenIsolaGradeDlg", {
    .layout = "IsolaGradeDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The track on one page, the chapters with their trail on the other.
class IsolaGradeDlg : public PassTrackDlg {
public:
    void InitUI() override;
    void OnDestroy() override;
    void ChosePanel(int page);
    void ClickFreeKuang() { DialogManager::Open("IsolaGradeKuang"); }
    void ClickHelpBtn() { DialogManager::Open("IsolaGradeShowDlg"); }
    void ClickPrize(int chapter);

protected:
    void Refresh() override;

private:
    void ShowChapters();
    void EndChapter();

    Ref<TrailView> m_trail = Child("view/chapters/trail");
    int m_finished = 0;
    int m_story = 0;  // follows when the map can be seen
};

// What the next free shelf will hold
class IsolaGradeKuang : public BaseDialog {
public:
    void InitUI() override;

private:
    Ref<RecyclingList> m_list = Child("view/list");
};
}
COMPONENT(IsolaGradeDlg, PassTrackDlg, ChosePanel, ClickFreeKuang, ClickHelpBtn, ClickPrize);
COMPONENT(IsolaGradeKuang, BaseDialog);

void IsolaGradeDlg::InitUI() {
    if (!Tale().HasRun())
        return CloseAction();
    m_finished = Tale().run->isGetFinReward;
    m_trail->Show(Tale());
    PassTrackDlg::InitUI();
    int page = Tale().IsOpen() && !Tale().HasReward() ? 1 : 0;
    At<Toggle>("view/tabs/row/" + ToText(page)).SetQuietly(true);
    ChosePanel(page);
}

void IsolaGradeDlg::ChosePanel(int page) {
    for (const char* part : {"view/track", "view/btns"})
        At<Object>(part).SetActive(page == 0);
    At<Object>("view/chapters").SetActive(page == 1);
}

void IsolaGradeDlg::Refresh() {
    PassTrackDlg::Refresh();
    if (!Tale().HasRun())
        return;
    At<Object>("view/tabs/row/0/redPoint").SetActive(Tale().HasReward());
    At<Object>("view/tabs/row/1/redPoint").SetActive(Tale().CanStep());
    At<Image>("view/state/tickets/icon").SetPicture(ItemRows::IconOf(Tale().Ticket()));
    TextAt("view/state/tickets/num")->SetText("x" + ToText(Tale().Tickets()));
    ShowChapters();
    m_trail->Refresh();
    int spent = Tale().run->useTili;
    At<Slider>("view/chapters/shelf/bar").SetValue(std::min(1.f, float(spent) / IsolaGradeEvent::kShelfStamina));
    TextAt("view/chapters/shelf/bar/text")->SetText(ToText(spent) + "/" + ToText(IsolaGradeEvent::kShelfStamina));
    At<Image>("view/chapters/shelf/chosen").SetPicture(ItemRows::IconOf(Tale().run->choseKuang));
    if (std::exchange(m_finished, Tale().run->isGetFinReward) != m_finished)
        EndChapter();
}

void IsolaGradeDlg::ShowChapters() {
    int finished = Tale().run->isGetFinReward;
    for (int chapter = 1; chapter <= IsolaGradeEvent::kChapters; ++chapter) {
        Object* card = At<Object>("view/chapters/cards").ChildAt(chapter - 1);
        int prize = IsolaGradeEvent::PrizeOf(chapter, finished >= chapter && chapter == IsolaGradeEvent::kChapters);
        card->Find("icon")->Get<Image>()->SetPicture(ItemRows::IconOf(ToText(prize)));
        card->Find("num")->Get<Text>()->SetText(ToText(chapter));
        card->Find("gou")->SetActive(finished >= chapter);
        card->Find("lock")->SetActive(chapter > Tale().GetCurChapter());
        card->Find("light")->SetActive(chapter == Tale().GetCurChapter());
    }
}

// The keeper of the tale has a word for it, and after the last chapter a frame.
void IsolaGradeDlg::EndChapter() {
    constexpr int kStories = 3700;
    Sounds::Play("xiaoyouxi_win1");
    PunchScale(&At<Object>("view/chapters/cards"), 0.12f, 0.4f);
    if (m_finished < IsolaGradeEvent::kChapters)
        m_story = kStories + 10 * (m_finished - 1);
    else if (m_finished == IsolaGradeEvent::kChapters)
        if (auto* panel = DialogManager::Open<GetHeadPanel>("GetHeadPanel"))
            panel->OpenPanel(IsolaGradeEvent::kFrame);
}

void IsolaGradeDlg::OnDestroy() {
    if (m_story)
        Stories::Play(m_story);
}

void IsolaGradeDlg::ClickPrize(int chapter) {
    Object* card = At<Object>("view/chapters/cards").ChildAt(chapter - 1);
    ClickDescPage(ItemRows::GetItemInfoById(ToText(IsolaGradeEvent::PrizeOf(chapter, false))), card);
}

void IsolaGradeKuang::InitUI() {
    constexpr int kChosen = 851, kChoose = 285;
    static constexpr const char* kFriends[] = {"6", "3", "4", "7", "8", "9", "10", "11", "12", "14", "15", "16", "17", "18"};
    if (!Tale().HasRun())
        return CloseAction();
    m_list->fill = [this](int index, Object& cell) {
        std::string id = Tale().Treasures()[size_t(index)];
        bool chosen = Tale().run->choseKuang == id;
        auto* treasure = cell.Find("treasure")->Get<RewardCell>();
        treasure->take = treasure->wait = [this, id] {
            if (!Tale().IsOpen())
                return CloseAction();
            Sounds::Play("object_tap");
            Tale().ChooseTreasure(id);
            m_list->Refresh();
        };
        treasure->Show({ToInt(id), 1}, chosen ? RewardCell::Ready : RewardCell::Waiting);
        cell.Find("head")->Get<Image>()->SetPicture("UIIcon/touxiang" + std::string(kFriends[index]));
        cell.Find("text")->Get<Text>()->SetText(Texts::Of(chosen ? kChosen : kChoose));
    };
    m_list->SetCount(int(Tale().Treasures().size()));
}
