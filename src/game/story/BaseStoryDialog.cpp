/*
 * Tells one story tap by tap and then closes itself. UpdateBySotryId picks and sorts the lines and
 * starts Come, which fades the dialog in, has the speakers set up and shows the first line. Each
 * tap that OnClickStep accepts then shows the next line, offers the tasks, takes them or ends the
 * story; m_step, m_offers and m_closing hold which of these is due. Nothing resets that state, so
 * a dialog tells one story. A mark in Store, set at the start and deleted in CloseDlog, names the
 * story being told.
 */
#include "game/story/BaseStoryDialog.h"

#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/BezierUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/core/rows/SpeakerInfo.h"
#include "game/core/rows/StoryRows.h"
#include "game/story/Stories.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/SetAside.h"
#include "game/ui/Stance.h"

COMPONENT(BaseStoryDialog, Component, OnClickStep);

static const bool s_covers = PopupQueue::covers.Add([](const Object& part) { return part.Get<BaseStoryDialog>() != nullptr; });

constexpr double kBetweenTaps = 0.5;
constexpr float kFade = 0.18f;  // of the ground and all on it
constexpr int kStoryOfWorkers = 30;

void BaseStoryDialog::OnCreate() {
    clickTime = Clock::Time();
    // The bar is sought under two paths. Where neither exists, m_taskBar stays null, ShowTaskBar
    // does nothing and TakeTasks skips the flight of the icons.
    m_taskBar = Scene::Find("PrefabmainPanel/tasks");
    if (!m_taskBar)
        m_taskBar = Scene::Find("ui/landtasks");
    ShowTaskBar(false);
    if (auto more = Owner().Find("desc/jiantou"))
        MoveLocalY(more, more->LocalPosition().y - 8, 0.4f).Sway();
}

void BaseStoryDialog::ShowTaskBar(bool shown) const {
    if (m_taskBar)
        shown ? SetAside::End(*m_taskBar) : SetAside::Begin(*m_taskBar);
}

static BaseStoryDialog::Lines LinesOf(int id, const BaseStoryDialog::Lines& table) {
    BaseStoryDialog::Lines lines;
    std::ranges::copy_if(table, std::back_inserter(lines), [=](const auto& line) { return line->id == id; });
    // Stable, so lines with the same sortId keep their order from the table.
    std::ranges::stable_sort(lines, {}, [](const auto& line) { return line->sortId; });
    return lines;
}

void BaseStoryDialog::UpdateBySotryId(int id, const Lines& table) {
    _storyId = id;
    Store::SetInt(Stories::BeingTold(), id);
    m_storyList = LinesOf(id, table);
    m_coming = Start(Come());
}

// Who has just come to a map sees it for a moment first.
Task BaseStoryDialog::Come() {
    constexpr double kLook = 0.65;
    Owner().SetAlpha(0);
    // A scene seen for 0.2 seconds is waited for until 0.65. Taps are refused meanwhile, since
    // m_coming is still running.
    if (Drawing::SceneSeenFor() < kLook)
        co_await Until([] { return Drawing::SceneSeenFor() >= kLook; });
    FadeTo(&Owner(), 1, kFade);
    SetUpRoles();
    begins(_storyId, Owner());
    if (HasMore())
        PlayStepByStep();
}

void BaseStoryDialog::PlayStepByStep() {
    Sounds::Play("window_qieye");
    // The step moves on before the line is shown, so HasMore called from ShowLine tells whether
    // another line follows this one.
    ShowLine(*m_storyList[m_step++]);
}

void BaseStoryDialog::DressRole(Object* slot, int speakId) {
    Rec<SpeakerInfo> speaker = StoryRows::GetSpeaker(speakId);
    slot->SetActive(true);
    auto figure = slot->Get<Figure>();
    figure->SetData(speaker ? speaker->figure : "speekid_" + ToText(speakId));
    figure->Play(0, Stance::Of(figure->DataName()), false);
    // When a clip ends the figure goes back to its stance, so ShowLine can start a clip without
    // restoring anything.
    figure->OnClipEnd(this, [figure](const std::string&) { figure->Play(0, Stance::Of(figure->DataName()), true); });
}

std::string BaseStoryDialog::NameOf(int speakId) {
    Rec<SpeakerInfo> speaker = StoryRows::GetSpeaker(speakId);
    return speaker ? Texts::Of(speaker->nameId) : "";
}

std::string BaseStoryDialog::TextOf(const StoryInfo& line) { return Texts::Of(ToInt(line.story)); }

// Not so fast that a double tap loses a line.
void BaseStoryDialog::OnClickStep() {
    // Only accepted taps move clickTime: after one at 10.0 a tap at 10.3 is dropped and one at
    // 10.5 counts.
    if (m_closing || m_coming.Running() || Clock::Time() - clickTime < kBetweenTaps)
        return;
    clickTime = Clock::Time();
    if (m_offers)
        TakeTasks();
    else if (HasMore())
        PlayStepByStep();
    else if (auto tasks = TasksAtItsEnd(); !tasks.empty())
        ShowTaskBox(tasks);
    else {
        End();
        CloseDlog();
    }
}

static void Pay(const std::vector<Rec<TaskInfo>>& tasks) {
    for (const auto& task : tasks) {
        TaskModel::Instance().CreateTaskInfo(task->taskId);
        Rewards::Give(TaskModel::RewardsOf(task->taskId));
        TaskModel::Instance().MainTaskComplete(task->taskId);
    }
}

void BaseStoryDialog::End() {
    if (told)
        told(_storyId);
    // The exchange empties m_met before anything is paid, so the same tasks can't be paid again
    // from here.
    Pay(std::exchange(m_met, {}));
}

// Tasks

// A friend was awake, a name told or a face chosen before the story asks for it, or for what leads to the friend.
static bool IsMet(const TaskInfo& task) {
    static constexpr int kOnceForAll[] = {TaskInfo::Make, TaskInfo::MeetFriend, 25, 26};
    return Holds(kOnceForAll, task.taskType) && TaskModel::Instance().IsComplete({task.taskId});
}

static std::vector<Rec<TaskInfo>> TasksOf(const BaseStoryDialog::Lines& lines) {
    std::vector<Rec<TaskInfo>> tasks;
    // Only the line with sortId 1 names the story's tasks, as in "12,15"; ids without a row are
    // left out.
    Rec<StoryInfo> begin = First(lines, [](const auto& line) { return line->sortId == 1; });
    for (const std::string& id : Split(begin ? begin->taskIds : "", ','))
        if (Rec<TaskInfo> task = TaskModel::RowOf(ToInt(id)))
            tasks.push_back(task);
    return tasks;
}

// But for those after which the player has gone on already
static std::vector<Rec<TaskInfo>> NewTasksOf(const BaseStoryDialog::Lines& lines) {
    auto tasks = TasksOf(lines);
    std::erase_if(tasks, [](const auto& task) { return Stories::WentOnAfter(ToText(task->taskId)); });
    return tasks;
}

static bool AsksForNothing(const BaseStoryDialog::Lines& lines) {
    const auto tasks = TasksOf(lines);
    // all_of is true for an empty list, so a story without tasks has to be excluded first, or it
    // would lose its last line.
    return !tasks.empty() && std::ranges::all_of(tasks, [](const auto& task) { return IsMet(*task); });
}

void BaseStoryDialog::UpdateBySotryId(int id) {
    Lines lines = LinesOf(id, StoryRows::listStory());
    // The last line goes, but the first stays and with it the task ids, so End still pays them. A
    // story of one line keeps it, or there would be nothing to show.
    if (lines.size() > 1 && AsksForNothing(lines))
        lines.pop_back();
    UpdateBySotryId(id, lines);
}

bool BaseStoryDialog::EndUntold(int storyId) {
    const Lines lines = LinesOf(storyId, StoryRows::listStory());
    if (lines.size() != 1 || !AsksForNothing(lines))
        return false;
    Stories::Told(storyId);
    // AsksForNothing looks at all the tasks, while the payment leaves out those after which the
    // player has gone on.
    Pay(NewTasksOf(lines));
    Stories::Ended(storyId);
    return true;
}

// Call it once: it sorts the new tasks into m_met, which End pays, and m_taskIds, which TakeTasks
// creates. With giveTasks set, both stay empty and only the offers come back.
std::vector<BaseStoryDialog::Offer> BaseStoryDialog::TasksAtItsEnd() {
    if (giveTasks)
        return giveTasks();
    std::vector<Offer> offers;
    for (const Rec<TaskInfo>& task : NewTasksOf(m_storyList)) {
        if (IsMet(*task)) {
            m_met.push_back(task);
            continue;
        }
        m_taskIds.push_back(ToText(task->taskId));
        offers.push_back({taskPicture(*task), task->jindu, Texts::WithSprites(ToInt(task->namestr))});
    }
    if (!m_taskIds.empty())
        tasksOffered(m_taskIds.front());
    return offers;
}

void BaseStoryDialog::ShowTaskBox(const std::vector<Offer>& tasks) {
    m_offers = true;
    Sounds::Play("quest_new");
    HideStoryDlg();
    auto box = Owner().Find("taskbox");
    box->SetActive(true);
    DressRole(box->Find("panel/ani"), m_storyList.back()->speakId);
    // One task makes the panel 234 high, two or more 340. The box has two places; further tasks
    // aren't shown but are still taken.
    box->Find("panel")->SetSize({740, 128 + 106 * float(std::min<size_t>(tasks.size(), 2))});
    for (size_t i = 0; i < 2; ++i) {
        auto item = box->Find("taskitem/task" + ToText(int(i) + 1));
        item->SetActive(i < tasks.size());
        if (!item->Active())
            continue;
        item->At<Image>("icon").SetPicture(tasks[i].picture);
        item->At<Label>("icon/num").SetText(tasks[i].count > 1 ? "×" + ToText(tasks[i].count) : "");
        item->At<Label>("text").SetText(tasks[i].name);
    }
    box->SetLocalScale(0.4f);
    ScaleTo(box, 1, 0.35f).SetEase(Ease::OutBack);
}

// They are the player's at once; then their icons fly to the task bar, which shows them when the first has landed.
void BaseStoryDialog::TakeTasks() {
    // Set first, as the dialog stays for another half second and a tap in that time mustn't take
    // the tasks again.
    m_closing = true;
    for (const std::string& id : m_taskIds)
        TaskModel::Instance().CreateTaskInfo(ToInt(id));
    if (_storyId == kStoryOfWorkers)
        GameData::Instance().playInfoCtl.AddOpenFun(PlayInfo::WorkerBox);
    End();
    // The ids are copied, since the icons may land after the dialog is gone.
    auto taken = [ids = m_taskIds] { EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE, ids); };
    if (m_taskBar) {
        DoMoveItem(Owner().Find("taskbox/taskitem/task1/icon"), m_taskBar->Position(), taken);
        if (Owner().Find("taskbox/taskitem/task2")->Active())
            DoMoveItem(Owner().Find("taskbox/taskitem/task2/icon"), m_taskBar->Position(), {});
    } else {
        taken();
    }
    After(&Owner(), 0.5f, [this] { CloseDlog(); });
}

// A copy flies, which outlives the dialog.
void BaseStoryDialog::DoMoveItem(Object* item, Vec3 end, std::function<void()> landed) {
    Object* icon = item->CopyLook(Owner().Parent());
    item->SetActive(false);
    // Two legs: the icon moves one unit to the right while it grows to 1.8, then follows the curve
    // while it shrinks to 1, half a second in all.
    Vec3 start = icon->Position() + Vec3(1, 0);
    auto curve = BezierUtils::GetBeizerPointList(
        12, {start, Owner().Find("pos1")->Position(), Owner().Find("pos2")->Position(), end});
    Sequence flight = Sequence::On(icon);
    flight.Append(MoveTo(icon, start, 0.2f)).Join(ScaleTo(icon, 1.8f, 0.2f));
    flight.Append(PathTo(icon, curve, 0.3f, false).SetEase(Ease::Linear)).Join(ScaleTo(icon, 1, 0.3f));
    flight.OnEnd([icon = Ref<Object>(icon), landed = std::move(landed)] {
        icon->Destroy();
        if (landed)
            landed();
    });
}

// The mark goes first: a story that begins right after this one sets its own.
void BaseStoryDialog::CloseDlog() {
    Store::Delete(Stories::BeingTold());
    Drawing::GoOver(kFade);
    if (closeCallBack)
        closeCallBack(_storyId);
    // Last, because the callback and the id it is given are members of this dialog.
    Owner().Destroy();
}
