/*
 * Drives the display over the valley and sees the player out when the run is over. OnFirstFrame
 * starts the model's tasks, queues the stories still owed and signs up for events. What changes in
 * the tasks then comes back through TaskIsComplete or straight to InitTaskList, which fills the
 * rows afresh and refreshes the counters. Beside that, LeaveInTime asks CheckGameIsOver again and
 * again from the moment the display is shown, and goes to the main scene once it says yes.
 */
#include "game/maps/valley/ExplorMainUI.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/input/Fingers.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Slider.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ShownMoney.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/maps/valley/ExplorModel.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/maps/valley/ExplorSceneView.h"
#include "game/maps/valley/ExplorTaskNeedTips.h"
#include "game/shop/goods/TiLiShop.h"
#include "game/story/StoryDialogNew.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/Countdown.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Moment.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Purse.h"

COMPONENT(ExplorMainUI, BaseMainUI, ClickTask, ClickShowTaskEvent, ClickTrack, ClickSprintBtnEvent, ClickTuJianEvent, ClickSearchBtnEvent,
          ClickTiLi, ClickYaoShi, ClickJumpBtn, ClickTaskFlag, OnClickedSetBtn);

static ExplorModel& Model() { return ExplorModel::Instance(); }
static ExplorOpenCtl& Ctl() { return ExplorOpenCtl::Instance(); }

// A visit

constexpr float kNextButton = 106;  // canvas units from one at the side to the one below

void ExplorMainUI::OnFirstFrame() {
    Sounds::PlayMusic("bgm_explore");
    // Begin comes before StoriesDue because on a first visit it adds the arrival story to them.
    bool isNew = Model().Begin();
    // A story stays due until its dialog has closed, so one that was missed on an earlier visit is
    // queued again now.
    for (int story : Model().StoriesDue())
        OpenStoryDlg(story);
    if (isNew)
        PopupQueue::OpenDiaogByName("firstTask", 1, [this]() -> Object* {
            // No dialog is opened here: the turn in the queue is used to point at the first task.
            PointAtButton(Owner().Find("landtasks/tasks")->ChildAt(0));
            return nullptr;
        });
    ExplorModel::taskcompleteevent.Add(this, [this](const ExplorTaskConfig& task) { TaskIsComplete(task); });
    ExplorModel::taskprogressevent.Add(this, [this] { InitTaskList(); });
    ExplorSceneView::canBeDone.Add(this, [this](ExplorSceneItem& thing) { PointAt(thing); });
    GiftTrack::changed.Add(this, [this] { UpdateCounters(); });
    InitTaskList();
}

// Whoever comes after the sprint finds no gap where its button was; those who are there keep theirs where they are.
void ExplorMainUI::OnShow() {
    Hear(true);
    UpdateCounters();
    // UpdateCounters has just decided whether the button is shown, so this has to come after it.
    if (!Owner().Find("sprintBtn")->Active())
        At<Object>("rightColumn/places").SetLocalPosition({0, kNextButton});
    m_leaving = Start(LeaveInTime());
    BaseMainUI::OnShow();
}

void ExplorMainUI::OnHide() {
    Hear(false);
    BaseMainUI::OnHide();
}

void ExplorMainUI::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::UPDATEATLASREWARDEVENT, &ExplorMainUI::OnBookEvent},
        {EventType::CLOSEACTIVITYIDEVET, &ExplorMainUI::OnEventEnds},
    });
}

// Nothing here can be touched any more.
void ExplorMainUI::OnEventEnds(const EventData& event) {
    if (event.data.To<int>() != ExplorOpenCtl::id)
        return;
    // The old loop may be in the middle of its wait, while a new one asks at once. Stopping it
    // first keeps a single loop at work.
    m_leaving.Stop();
    m_leaving = Start(LeaveInTime());
}

Task ExplorMainUI::LeaveInTime() {
    // Asked once a second during a run, and ten times a second when there is none.
    while (!CheckGameIsOver())
        co_await Seconds(Ctl().HasRun() ? 1 : 0.1f);
    showTopMask(false, 0);
    BaseDialog::ChangToScene("MainScene");
}

void ExplorMainUI::EachSecond() {
    if (!Ctl().HasRun())
        return;
    Ctl().FreshTiliNum();
    if (const TiLiShop* shop = TiLiShop::Here())
        shop->UpdateBuyTiLiList();
    int next = Ctl().TiLi().Next();
    Owner().Find("tilibox/fresh")->SetActive(next > 0);
    tilifreshtf->SetText(TimeUtil::FormatTime(next));
    ShowKeys();
}

// Time is up: the player sees what was won, and goes home, where all is settled. Whoever is done with their work shows it first.
bool ExplorMainUI::CheckGameIsOver() {
    auto isDone = [](const auto& worker) { return worker->workdstate && Model().GetLeftTime(*worker) == 0; };
    // One stays while the run is open, while something covers the map, and while finished work
    // waits to be shown: a worker whose time is at 0 but who is still marked as working.
    if (Ctl().IsOpen() || PopupQueue::MapCovered() || std::ranges::any_of(Model().Works(), isDone))
        return false;
    // Without a run one leaves at once. With one, the first call finds m_toldEnd false, sets it
    // and calls Open to tell the end: if that returns false one leaves, otherwise one stays. The
    // next call that gets here finds it true and leaves.
    return !Ctl().HasRun() || std::exchange(m_toldEnd, true) || !Ctl().Open();
}

// Tasks

void ExplorMainUI::TaskIsComplete(const ExplorTaskConfig& task) {
    constexpr int kIcons = 5;
    constexpr float kLook = 2.5f;  // at what has just changed, before anybody speaks
    Sounds::Play("quest_new");
    // Finish has added the points already, so a need of 0 here means that no level is left for
    // them. A task worth 8 sends 5 icons.
    if (Ctl().NextLevel().second)
        FlyingReward::FlyGoldItem("explorscore", View::ShownNow().Centre(), std::min(task.rewardscore, kIcons));
    LookOn(kLook);
    if (task.storyid)
        OpenStoryDlg(task.storyid);
    // Finish sends its event before it adds the tasks that follow. A list filled at once would
    // lack them, and might even be empty and bring on the farewell.
    After(&Owner(), 0.3f, [this] { InitTaskList(); });
}

void ExplorMainUI::OpenStoryDlg(int storyid) {
    PopupQueue::OpenDiaogByName("story" + ToText(storyid), 0, [=, this] {
        auto story = DialogManager::Open<StoryDialogNew>("StroyDialogNew", "");
        story->UpdateBySotryId(storyid, ExplorConfigManager::Stories());
        story->giveTasks = [] { return std::vector<BaseStoryDialog::Offer>(); };
        story->closeCallBack = [this](int told) {
            // Taken off the due stories first, since InitTaskList looks at those to see whether
            // everything is over.
            Model().StoryTold(told);
            InitTaskList();
        };
        return &story->Owner();
    });
}

void ExplorMainUI::InitTaskList() {
    ExplorTaskNeedTips::Close();
    auto running = Model().GetNoCompleteTask();
    FillRow(At<Object>("landtasks/tasks"), running, [](Object& item, const auto& task) {
        auto row = ExplorConfigManager::GetTaskConfig(task->taskid);
        int done = task->completenum;
        // The id travels in the button's argument, and ClickTask finds the row again by it.
        item.Get<Button>()->argument = ToText(row->taskid);
        CommonUtils::LoadExplorTaskIcon(item.Find("icon")->Get<Image>(), row->icon, {62, 62});
        item.At<Label>("text").SetText(Texts::Of(row->nameid));
        item.At<Label>("points/num").SetText(ToText(row->rewardscore));
        // Without the casts 2 of 5 would give 0 instead of 0.4.
        item.At<Slider>("bar").SetValue(float(done) / float(row->completetime));
        item.At<Label>("bar/text").SetText(ToText(done) + "/" + ToText(row->completetime));
    });
    // Shown when a single task is missing from the full number and still runs: with 30 in the
    // table, at 29 done.
    At<Object>("landtasks/ends").SetActive(!running.empty() && Model().CountDone() + 1 == ExplorConfigManager::CountTasks());
    UpdateCounters();
    if (ExplorSceneView::Instance())
        ExplorSceneView::Instance()->UpdateTaskFlags();
    // While a story is still due the farewell waits; the story's closeCallBack leads here again.
    if (running.empty() && Model().StoriesDue().empty())
        OpenAllaskComplete();
}

// Once the last story is told
void ExplorMainUI::OpenAllaskComplete() {
    int index = 0;
    for (const char* dialog : {"ExplorFarewell", "ExplorAllTaskComplete"})
        PopupQueue::OpenDiaogByName(dialog, ++index, [dialog] { return DialogManager::Call(dialog); });
}

// For a find, what that is merged from comes first.
void ExplorMainUI::ClickTask(int taskid) {
    auto row = ExplorConfigManager::GetTaskConfig(taskid);
    if (!row)
        return;
    if (row->tasktype == ExplorTaskConfig::OnThings)
        return ExplorSceneView::Instance()->SearchTask(*row);
    for (Object* task : Owner().Find("landtasks/tasks")->Children())
        if (task->Active() && task->Get<Button>()->argument == ToText(taskid))
            return ExplorTaskNeedTips::Toggle(*task, row);
}

void ExplorMainUI::PointAt(ExplorSceneItem& thing) {
    constexpr float kStays = 5;
    m_wanted = &thing;
    Object* flag = m_flag;
    Tweens::Kill(flag);
    flag->SetActive(true);
    flag->At<Image>("icon").SetPicture(ExplorModel::LookOf(*thing.Data()));
    TurnArrow();
    flag->SetLocalScale(0);
    ScaleTo(flag, 1, 0.3f).SetEase(Ease::OutBack);
    After(flag, kStays, [flag] { flag->SetActive(false); });
    Sounds::Play("quest_hint");
}

// The land moves below it.
void ExplorMainUI::TurnArrow() {
    constexpr float kDown = 90;  // the picture points down
    // A thing straight to the right has the angle 0, and the picture that points down turns by 90
    // degrees; one straight below has -90, and the picture stays as it is.
    Vec3 way = m_wanted->Owner().Position() - m_flag->Position();
    m_flag->Find("way")->SetLocalRotation(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float> + kDown);
}

void ExplorMainUI::ClickTaskFlag() {
    m_flag->SetActive(false);
    // The thing can have gone since the arrow came up.
    if (m_wanted)
        ExplorSceneView::Instance()->Show(m_wanted->Owner());
}

// Counters and buttons

void ExplorMainUI::UpdateCounters() {
    if (!Ctl().HasRun())
        return;
    std::string tili = ToText(Ctl().openData->tili);
    if (Ctl().openData->tili >= ExplorOpenCtl::fullTiLi)
        tili = "<color=#3A8A1B>" + tili + "</color>";
    tilitf->SetText(tili + "/" + ToText(ExplorOpenCtl::fullTiLi));
    goldtf->SetText(Grouped(ShownMoney::Coins()));
    diamondtf->SetText(Grouped(ShownMoney::Gems()));
    ShowKeys();
    Owner().Find("trackBtn/redPoint")->SetActive(Ctl().AnyReady());
    // With 30 of 120 the bar stands at 0.25. A need of 0 says that no level is left: the bar is
    // full, a word replaces the numbers, and nothing is divided by 0.
    auto [points, need] = Ctl().NextLevel();
    At<Slider>("trackBtn/bar").SetValue(need ? float(points) / float(need) : 1);
    At<Label>("trackBtn/bar/text").SetText(need ? ToText(points) + "/" + ToText(need) : Texts::Of(Texts::complete));
    ShowTime("trackBtn/time", Ctl().EndTime());
    int64_t sprint = Ctl().SprintEnd();
    // The button outlives the sprint as long as something there waits to be taken.
    Owner().Find("sprintBtn")->SetActive(sprint || Ctl().SprintWaits());
    Owner().Find("sprintBtn/redPoint")->SetActive(Ctl().SprintWaits());
    auto [spent, asked] = Ctl().SprintGoal();
    At<Slider>("sprintBtn/bar").SetValue(asked ? float(spent) / float(asked) : 1);
    At<Label>("sprintBtn/bar/text").SetText(asked ? ToText(spent) + "/" + ToText(asked) : Texts::Of(Texts::complete));
    ShowTime("sprintBtn/time", sprint);
    Owner().Find("bookBtn/redPoint")->SetActive(Ctl().BookWaits());
    auto gifts = ExplorConfigManager::GetExplorTaskProgress();
    int done = Model().CountDone();
    At<Label>("landtasks/gift/num").SetText(ToText(done) + "/" + ToText(ExplorConfigManager::CountTasks()));
    Owner().Find("landtasks/gift/redPoint")->SetActive(std::ranges::any_of(gifts, [=](const auto& gift) {
        return gift.tasks <= done && !Model().GiftIsTaken(gift);
    }));
}

void ExplorMainUI::ShowKeys() { keytf->SetText(ToText(GameData::Instance().playInfo->explorkey)); }

void ExplorMainUI::ShowTime(const char* path, int64_t end) {
    Countdown& time = At<Countdown>(path);
    time.format = TimeUtil::FormaTimeToEntrance;
    time.Until(end);
}

void ExplorMainUI::ClickShowTaskEvent() { DialogManager::Open("ExplorTaskDlg"); }
void ExplorMainUI::ClickTrack() { Ctl().Open(); }
void ExplorMainUI::ClickSprintBtnEvent() { DialogManager::Open("ExplorSprintDlg"); }
void ExplorMainUI::ClickTuJianEvent() { DialogManager::Open("ExplorAtlasPanel"); }
void ExplorMainUI::ClickJumpBtn() { DialogManager::Call("OpenJumpPanel"); }
void ExplorMainUI::OnClickedSetBtn() { DialogManager::Open("SettingDlg"); }

void ExplorMainUI::ClickYaoShi() {
    constexpr int kOpensBoxes = 800847;
    Hooks::showTip(kOpensBoxes);
}

// The blanket, then the one and the other explorer. Whoever has touched the land meanwhile begins with the blanket again.
void ExplorMainUI::OnUpdate() {
    const Touch* touch = NewestTouch();
    // A tap on the search button itself comes from a widget and so leaves the round as it is.
    if (touch && touch->phase == Phase::Began && !touch->fromWidget)
        m_search = 0;
    if (m_flag->Active() && m_wanted)
        TurnArrow();
}

void ExplorMainUI::ClickSearchBtnEvent() {
    const auto& both = ExplorSceneView::Instance()->Walkers().Both();
    // Counts 0, 1, 2 and again 0: the blanket, then both[0], then both[1]. If an explorer isn't
    // there, target is null and the tap moves nothing, but the round goes on.
    size_t who = size_t(std::exchange(m_search, (m_search + 1) % 3));
    Object* target = who == 0 ? Scene::Find("centerpoint").Get() : who <= both.size() ? &both[who - 1]->Owner() : nullptr;
    if (target)
        EventManager::dispatchEvent(EventType::MOVECAMERA, target->Position());
}
