/*
 * Shows the monthly pass: its track of levels with today's tasks, the dialog that sells the golden
 * row, and the short notice when a task wins a star. MonthlyPass holds the state and these classes
 * read it; what changes it from here is TakeSurprise and the purchase. MonthlyDlg draws itself in
 * Refresh, which needs the island that InitUI has looked up. The notice comes by an event instead,
 * and a newer one takes over the popup of an older one. PassPoints follows GiftTrack::changed
 * wherever it is placed.
 */
#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/LatePass.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/core/CommonUtils.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/shop/passes/MonthlyPass.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/Countdown.h"
#include "game/ui/Guide.h"
#include "game/ui/PayButton.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RedPoint.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"
#include "game/core/Texts.h"

static MonthlyPass& Pass() { return MonthlyPass::Instance(); }
static std::string Of(int done, int all) { return ToText(done) + "/" + ToText(all); }

namespace {
// The pass as a way through a world of its own, and below it what brings points today.
class MonthlyDlg : public PassTrackDlg {
public:
    MonthlyDlg() {
        event = MonthlyPass::kId;
        pass = "MonthlyPassBuyDlg";
    }
    void InitUI() override;
    void PanelInit() override;
    void ClickHelp() { DialogManager::Open("MonthlyPassDescDlg"); }
    void ClickCostume() { DialogManager::Call("OpenYiGuiDlog", Pass().Config()->dressId); }
    void ClickSurprise();
    void ClickIsland() { ChangToScene(m_island.scene); }

protected:
    void Refresh() override;

private:
    void CountToday();
    void ShowLevel();
    void ShowIsland();
    void ShowTask(Object& card, const MonthlyPassTaskState& task) const;

    // Looked up once in InitUI; ShowIsland and ClickIsland use this copy for as long as the dialog
    // is open.
    MonthlyPass::Island m_island;
};

// Sells the golden row; late in the month, or when the pass is over, for the gifts that were reached.
class MonthlyBuyDlg : public BaseDialog {
public:
    void InitUI() override;

private:
    void ShowReached();
};

// Tells for a moment that a task has won a star, and how far it is to the next one.
class MonthlyTaskCompleteDlg : public Component {
public:
    void Tell(const MonthlyPassTaskState& task);

private:
    // Takes the task by value, since it goes on for seconds after the event, while the task may
    // count further.
    Task ComeAndGo(MonthlyPassTaskState task);
    void ShowStar(const MonthlyTask& row, int star, int done);

    // The notice under way, kept so that Tell can stop it.
    TaskRef m_telling;
};

// What this month's pass counts, wherever it is shown. Each has its own.
class PassPoints : public Component {
public:
    void OnCreate() override {
        GiftTrack::changed.Add(this, [this] { OnShow(); });
    }
    void OnShow() override {
        Owner().Get<Image>()->SetPicture(ItemRows::IconOf(Pass().PointsId()));
        // Places that merely show the points need the picture and nothing more. The tag and the
        // red point belong to the one that the points fly to.
        if (!taken)
            return;
        Owner().tag = Pass().PointsId();
        Owner().Parent()->Find("redPoint")->Get<RedPoint>()->pressing = Pass().StaminaWaits() ? RedPoint::EndsToday : RedPoint::Waits;
    }

    bool taken = false;  // they fly here
};

// The picture of the costume at the end of the pass: of what comes in its place where it is no news
class PassCostume : public Component {
public:
    void OnShow() override {
        // Otherwise the picture from the layout stays.
        if (Pass().Run() && Pass().Run()->hadCostume)
            Owner().Get<Image>()->SetPicture(ItemRows::IconOf(ItemIds::royalBox));
    }
};
}
COMPONENT(MonthlyDlg, PassTrackDlg, ClickHelp, ClickCostume, ClickSurprise, ClickIsland);
COMPONENT(MonthlyBuyDlg, BaseDialog);
COMPONENT(MonthlyTaskCompleteDlg, Component);
COMPONENT(PassPoints, Component);
COMPONENT(PassCostume, Component);
SETTINGS(PassPoints, taken);

static const bool s_opener = DialogManager::Add("OpenMonthlyDlg", {
    .layout = "MonthlypassDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs", .choose = [](const Value&) {
        // Season 3001 has the layout without a number; 3002 would open "MonthlypassDlg3002". A new
        // season therefore needs a layout of that name.
        constexpr int kPlain = 3001;
        int pass = Pass().state->activityid;
        return pass == kPlain ? "MonthlypassDlg" : "MonthlypassDlg" + ToText(pass);
    }});

// The first time, somebody explains it.
static Sought<Object> Part(const char* path) {
    // Nothing is found in a dialog that is closing, so the lesson can't point at parts that are
    // about to go.
    auto dialog = Scene::Find<MonthlyDlg>();
    return dialog && !dialog->Closing() ? dialog->Owner().Find(path) : nullptr;
}
static Guide& Lesson() {
    static Guide lesson(Guide::Kept("passGuide"), [] { return Part("view") != nullptr; }, {
        {.mark = 1, .find = [] { return Part("view/track"); }, .text = 8136, .ends = Guide::AnyTouch, .arrow = 0},
        {.mark = 2, .find = [] { return Part("view/tasks"); }, .text = 8132, .ends = Guide::AnyTouch, .arrow = 0},
        {.mark = 3, .find = [] { return Part("view/btns/passBtn"); }, .text = 4012, .ends = Guide::AnyTouch}});
    return lesson;
}

static std::string LevelText(int level) {
    constexpr int kLevel = 1923;
    return Replace(Texts::Of(kLevel), "|level|", ToText(level));
}

void MonthlyDlg::InitUI() {
    // Comes before the base class sets up the dialog, because Refresh reads m_island.
    MonthlyPass::islandNow(m_island);
    PassTrackDlg::InitUI();
    if (!Pass().Run())
        return;
    for (const char* part : {"costume", "look"})  // who has it gets something else there
        At<Object>("view/goal").Find(part)->SetActive(!Pass().Run()->hadCostume);
    // At the end it isn't closed but drawn again: Refresh then hides the tasks and leaves the
    // gifts.
    At<Countdown>("view/plate/time").Until(Clock::Now() + Pass().LeftTime(), [this] { Refresh(); });
    CountToday();
}

// Until new tasks come
void MonthlyDlg::CountToday() {
    auto& today = At<Countdown>("view/panel/today");
    today.over = 0;
    // Whichever comes first: with five hours left of the day but three of the pass, it counts
    // three. At the end it calls itself for the next day, and stops doing so when the pass is no
    // longer open.
    if (Pass().IsOpen())
        today.Until(Clock::Now() + std::min<int64_t>(CommonUtils::GetDayFreshLeft(), Pass().LeftTime()), [this] { CountToday(); });
}

void MonthlyDlg::PanelInit() {
    constexpr int kNew = 8131;
    if (!Pass().IsOpen())
        return;
    Lesson().Begin();
    // Neither number is below 0 after loading, so the sum is 0 just for a pass without any
    // progress. The tip gives way while the lesson leads.
    if (Pass().Run()->curlevel + Pass().Run()->curscore == 0 && !Lesson().Leads())
        UITipsManager::ShowTextTips(Texts::Of(kNew), 3);
}

void MonthlyDlg::Refresh() {
    PassTrackDlg::Refresh();
    const MonthlyPassInfo* run = Pass().Run();
    if (!run)
        return;
    m_track->ShowReady();  // the stamina of the day lies far back, and is gone tomorrow
    ShowLevel();
    ShowIsland();
    for (const char* toDo : {"view/panel", "view/tasks"})
        At<Object>(toDo).SetActive(Pass().IsOpen());  // afterwards only its gifts are left
    // One card for each task of the run, filled by ShowTask.
    FillRow(At<Object>("view/tasks"), run->monthlyPassTaskStates,
            [this](Object& card, const auto& task) { ShowTask(card, *task); });
    At<Object>("view/goal/surprise").SetActive(run->rewardtimes > 0);
    At<Label>("view/goal/surprise/count/num").SetText(ToText(run->rewardtimes));
}

void MonthlyDlg::ShowLevel() {
    constexpr int kThisWeek = 8137, kEndlessGifts = 8134;
    const MonthlyPassInfo& run = *Pass().Run();
    // Points towards the next level or, when all are passed, towards the next surprise.
    auto [points, needed] = Pass().Goal();
    At<Label>("view/goal/last/text").SetText(Pass().AllPassed() ? Texts::Of(kEndlessGifts) : LevelText(MonthlyPass::kLevels));
    // curlevel counts the levels that are passed, so 4 shows level 5 as the one in progress. After
    // the last level, the text tells this week's points instead, cut off at the most that a week
    // allows.
    At<Label>("view/level/text").SetText(
        Pass().AllPassed()
            ? Texts::Of(kThisWeek) + Of(std::min(run.maxscoreuse, MonthlyPass::kMostAWeek), MonthlyPass::kMostAWeek)
            : LevelText(run.curlevel + 1));
    // A need of 0 counts as 1 here, which keeps the division sound.
    At<Slider>("view/level/bar").SetValue(float(points) / float(std::max(1, needed)));
    At<Label>("view/level/bar/text").SetText(Of(points, needed));
}

void MonthlyDlg::ShowIsland() {
    Object& plate = At<Object>("view/island");
    // Hidden also for who is on that island already.
    plate.SetActive(Pass().IsOpen() && m_island.scene != CommondInfo::NameScene);
    // An id of 0 means that there is no island now: the name, the count and the button make room
    // for the "none" text.
    for (const char* part : {"name", "num", "goBtn"})
        plate.Find(part)->SetActive(m_island.id);
    plate.Find("none")->SetActive(!m_island.id);
    if (m_island.id)
        At<Label>("view/island/num").SetText(Of(Pass().Run()->activitylandscore, m_island.points));
}

void MonthlyDlg::ShowTask(Object& card, const MonthlyPassTaskState& task) const {
    // Relies on MonthlyPassInfo::AfterLoad, which drops tasks without a row; here the row is used
    // unchecked.
    const MonthlyTask& row = *MonthlyPass::TaskOf(task.id);
    // completstar is the number of stars won, and so at the same time the index of the next one:
    // with 1 won, the need and the points of star 1 are shown. Tasks without stars use index 0.
    int star = row.HasStars() ? task.completstar : 0, done = task.completeNum, needed = row.Needed(star);
    // The task of the daily list counts in DailyTaskModel, so its progress is read from there and
    // not from the pass.
    if (row.type == MonthlyTask::DailyList) {
        done = DailyTaskModel::Instance().GetCompleteNum();
        needed = DailyTaskModel::Instance().GetTotalTaskNum();
    }
    // A finished task shows a full bar, whatever its count says.
    if (task.iscomplete)
        done = needed;
    card.Get<Image>()->SetPicture(task.iscomplete ? "skin/card_done" : "skin/card");
    card.At<Image>("icon").SetPicture("UIIcon/" + row.taskicon);
    card.At<Label>("name").SetText(Texts::Of(row.taskname));
    card.At<Slider>("bar").SetValue(std::min(1.f, float(done) / float(std::max(1, needed))));
    card.At<Label>("bar/text").SetText(Of(done, needed));
    card.Find("check")->SetActive(task.iscomplete);
    card.Find("worth")->SetActive(!task.iscomplete);
    card.At<Label>("worth/num").SetText("+" + ToText(row.Points(star)));
    auto stars = card.Find("stars");
    stars->SetActive(row.HasStars() && !task.iscomplete);
    card.Find("done")->SetActive(task.iscomplete);
    // With one star won, the first picture is normal and the others are grey.
    for (int i = 0; i < stars->ChildCount(); ++i)
        stars->ChildAt(i)->Get<Image>()->SetLook(i < task.completstar ? Look::Normal : Look::Grey);
}

// Whoever has no pass gets them when it ends.
void MonthlyDlg::ClickSurprise() {
    constexpr int kOnlyWithPass = 2195;
    if (Closing())
        return;
    // Shows the way to the pass instead, and takes nothing: the surprises stay in the run.
    if (!Pass().HasPass()) {
        UITipsManager::ShowTextTips(Texts::Of(kOnlyWithPass), 2, Tone::Locked);
        return PointAtButton(Owner().Find("view/btns/passBtn").Get());
    }
    // Noted before taking, because TakeSurprise changes the count and tells GiftTrack::changed.
    Vec3 from = At<Object>("view/goal/surprise").Position();
    // No items means that there was nothing to take. Otherwise the run has given it up already, so
    // it has to be handed over here.
    if (ItemReawrdInfo surprise = Pass().TakeSurprise(); surprise.itemNum)
        Give(surprise, from);
}

void MonthlyBuyDlg::InitUI() {
    if (!Pass().Run())
        return CloseAction();
    // Both a flag and a text: 0 during the normal sale, else the id of the words that ShowReached
    // puts into the description.
    const int late = LatePass::Words(Pass());
    // A late buyer gets what was reached, so the costume is promised then only if all levels are
    // passed. Who had it before the run isn't shown it at all.
    const bool bringsCostume = !Pass().Run()->hadCostume && (!late || Pass().AllPassed());
    const int dress = Pass().Config()->dressId;
    auto& figure = At<Figure>("view/friend");
    // Shows the costume itself if it can be won, otherwise the one who would wear it.
    figure.SetData(bringsCostume ? Wardrobe::FigureOf(dress) : CommonUtils::LoadRoleSpineAni(ToText(Wardrobe::WearerOf(dress))));
    figure.Play(0, "lookabout", true);
    // The layout is built for one value of late, so the dialog lasts while there is a run and that
    // value stays the same.
    LastsWhile([late] { return Pass().HasRun() && LatePass::Words(Pass()) == late; });
    At<Countdown>("view/time").Until(Clock::Now() + (Pass().IsOpen() ? Pass().LeftTime() : 0));
    // Each child of the extras is named after an item in the golden row of the table. LevelWith
    // needs to find it there, so a new child must carry such a name.
    for (Object* extra : At<Object>("view/extras").Children())
        extra->At<Label>("level").SetText(LevelText(MonthlyPass::LevelWith(extra->Name())));
    At<Label>("view/costume").SetText(Texts::Of(Wardrobe::NameOf(dress)));
    At<Object>("view/costume").SetActive(bringsCostume);
    At<Object>("view/extras").SetActive(!late);
    At<Object>("view/reached").SetActive(late);
    // Needs gifts from passed levels, which the normal sale doesn't list; it shows the extras with
    // their levels instead.
    if (late)
        ShowReached();
    auto& button = At<PayButton>("view/buyBtn");
    if (Pass().HasPass())
        return button.SetSold(8188);
    button.Sell("9.99", "monthlyPass", [this] { CloseAction(); });
}

// Those of a kind together. There is hardly anything left to build faster.
void MonthlyBuyDlg::ShowReached() {
    constexpr size_t kFew = 8;
    std::vector<ItemReawrdInfo> gifts;
    // Adds up gifts with the same id: 2 of an item at one level and 3 at a later one become a
    // single cell with 5. Faster building is left out of the list.
    for (int level = 0; level < Pass().LevelsReached(); ++level)
        for (const ItemReawrdInfo& gift : Pass().GiftOf(level, true))
            if (auto same = std::ranges::find(gifts, gift.itemId, &ItemReawrdInfo::itemId); same != gifts.end())
                same->itemNum += gift.itemNum;
            else if (gift.itemId != MonthlyPass::kFasterBuilding)
                gifts.push_back(gift);
    At<Label>("view/desc").SetText(Texts::Of(LatePass::Words(Pass())));
    Object& cells = At<Object>("view/reached");
    if (gifts.size() <= kFew) {  // two rows at full size; the layout has room for all kinds
        // Keeps the place that the cells cover: a width of 800 at scale 0.5 becomes 400 at scale
        // 1. The scale must be read before it is set, or the size would stay 800.
        cells.SetSize(cells.Size() * cells.LocalScale().x);
        cells.SetLocalScale(1);
    }
    Rewards::Show(&cells, gifts);
}

// News of a task

static const bool s_news = [] {
    // Static, because the event manager keeps pointing to it after this function has returned.
    static struct Listener : Living {
        void OnStar(const EventData& event) {
            auto canvas = Scene::Find("Canvas"), told = Scene::Find("MonthlypassNewTask");
            // Uses the notice that is still on the screen, or creates one on the canvas. Without a
            // canvas the news is dropped.
            if (auto* task = event.data.If<Rec<MonthlyPassTaskState>>(); task && canvas)
                (told ? *told : *Layouts::Create("MonthlypassNewTask", canvas)).Get<MonthlyTaskCompleteDlg>()->Tell(**task);
        }
    } listener;
    EventManager::addEventListener(EventType::COMPLETEMONTHLYPASSTASKEVENT, {&listener, &Listener::OnStar});
    return true;
}();

void MonthlyTaskCompleteDlg::Tell(const MonthlyPassTaskState& task) {
    // The older notice ends by destroying this object, and would take the new one with it if it
    // went on.
    m_telling.Stop();
    m_telling = Start(ComeAndGo(task));
}

void MonthlyTaskCompleteDlg::ShowStar(const MonthlyTask& row, int star, int done) {
    int needed = row.Needed(star);
    auto view = Owner().Find("view");
    view->At<Image>("icon").SetPicture("UIIcon/" + row.taskicon);
    view->At<Label>("name").SetText(Texts::Of(row.taskname));
    view->At<Label>("num").SetText("+" + ToText(row.Points(star)));
    view->At<Label>("bar/text").SetText(Of(done, needed));
    auto bar = view->Find("bar")->Get<Slider>();
    // ComeAndGo may call this twice for one notice, and a new task may come in between. An older
    // movement would pull the same bar to another value.
    Tweens::Kill(&bar->Owner());
    NumberTo(&bar->Owner(), 0, std::min(1.f, float(done) / float(std::max(1, needed))), 0.5f, [bar](float part) { bar->SetValue(part); });
}

Task MonthlyTaskCompleteDlg::ComeAndGo(MonthlyPassTaskState task) {
    Rec<MonthlyTask> row = MonthlyPass::TaskOf(task.id);
    auto view = Owner().Find("view");
    // The event comes when the star has been counted, so the one just won is one lower:
    // completstar 2 means star 1. Its need and its points are looked up with that.
    int won = row->HasStars() ? task.completstar - 1 : 0;
    // Hidden while it waits for the map, so an empty notice doesn't lie over a page.
    view->SetActive(false);
    co_await Until([] { return !PopupQueue::MapCovered(); });  // its place is that of what a page's counters tell
    view->SetActive(true);
    view->Find("check")->SetActive(true);
    // The star is won, so its bar fills completely: the need stands for the count as well.
    ShowStar(*row, won, row->Needed(won));
    PunchScale(view, 0.12f, 0.3f);
    co_await Seconds(2);
    // Starts from the icon, which has to happen while the notice is still there. The points shown
    // are those of the star just won.
    Hooks::rewardFlies(Pass().PointsId(), view->Find("icon")->Position(), row->Points(won));
    // A second part for tasks that go on: the next star with the count so far, for three more
    // seconds.
    if (row->HasStars() && !task.iscomplete) {
        view->Find("check")->SetActive(false);
        ShowStar(*row, task.completstar, task.completeNum);
        co_await Seconds(3);
    }
    Owner().Destroy();
}
