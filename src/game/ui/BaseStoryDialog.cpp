/*
 * Plays a story line by line and, at its end, offers the tasks that come with it. UpdateBySotryId
 * gathers the lines into m_storyList and shows the first; from then on OnClickStep drives the
 * dialog, one stage for each tap it accepts: next line, task box, taking the tasks, close. m_step
 * says how far the lines have come, and m_taskIds stays empty until the box is shown, so it also
 * marks the stage. UpdateBySotryId appends to the list and doesn't set m_step back, so it is meant
 * to run once for a dialog.
 */
#include "game/ui/BaseStoryDialog.h"

#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/BezierUtils.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Stories.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/SpeakerInfo.h"

COMPONENT(BaseStoryDialog, Component, OnClickStep);

constexpr double kBetweenTaps = 0.5;
constexpr int kStoryOfWorkers = 30;

void BaseStoryDialog::OnCreate() {
    // Counts as a tap, so one made within the first half second can't skip the opening line.
    clickTime = Clock::Time();
    m_taskBar = Scene::Find("PrefabmainPanel/tasks");
    ShowTaskBar(false);
    if (Object* more = Owner().Find("desc/jiantou"))
        MoveLocalY(more, more->LocalPosition().y - 8, 0.4f).Sway();
}

void BaseStoryDialog::ShowTaskBar(bool shown) const {
    if (m_taskBar)
        FadeTo(m_taskBar, shown ? 1 : 0, 0.2f);
}

void BaseStoryDialog::UpdateBySotryId(int id) { UpdateBySotryId(id, GameModelManager::Instance().listStory()); }

void BaseStoryDialog::UpdateBySotryId(int id, const Lines& table) {
    _storyId = id;
    // Stays in the store until CloseDlog deletes it, so an id still found there belongs to a story
    // that hasn't been closed.
    Store::SetInt("storyId", id);
    std::copy_if(table.begin(), table.end(), std::back_inserter(m_storyList), [=](const auto& line) { return line->id == id; });
    std::stable_sort(m_storyList.begin(), m_storyList.end(), [](const auto& a, const auto& b) { return a->sortId < b->sortId; });
    SetUpRoles();
    // An id without lines shows none: the first tap then finds neither lines nor tasks, and closes
    // the dialog.
    if (HasMore())
        PlayStepByStep();
}

void BaseStoryDialog::PlayStepByStep() {
    Sounds::Play("window_qieye");
    ShowLine(*m_storyList[m_step++]);
}

void BaseStoryDialog::DressRole(Object* slot, int speakId) {
    Rec<SpeakerInfo> speaker = GameModelManager::Instance().GetSpeaker(speakId);
    slot->SetActive(true);
    Figure* figure = slot->Get<Figure>();
    // A speaker without a row gets a figure named after the id: 7 gives "speekid_7".
    figure->SetData(speaker ? speaker->figure : "speekid_" + ToText(speakId));
    figure->Play(0, "stand2", false);
    figure->OnClipEnd(this, [figure](const std::string&) { figure->Play(0, "stand2", true); });
}

std::string BaseStoryDialog::NameOf(int speakId) {
    Rec<SpeakerInfo> speaker = GameModelManager::Instance().GetSpeaker(speakId);
    return speaker ? CommonUtils::SetLanguageText(speaker->nameId) : "";
}

std::string BaseStoryDialog::TextOf(const StoryInfo& line) { return CommonUtils::SetLanguageText(ToInt(line.story)); }

// Not so fast that a double tap loses a line.
void BaseStoryDialog::OnClickStep() {
    // A refused tap leaves clickTime as it was, so steady fast tapping still moves on about every
    // half second. m_closing keeps taps out while the task icons fly; without it the tasks could
    // be created twice.
    if (m_closing || Clock::Time() - clickTime < kBetweenTaps)
        return;
    clickTime = Clock::Time();
    // Has to be asked first: with the box open there are no more lines, and TasksAtItsEnd could
    // offer the same tasks again.
    if (!m_taskIds.empty())
        TakeTasks();
    else if (HasMore())
        PlayStepByStep();
    else if (auto tasks = TasksAtItsEnd(); !tasks.empty())
        ShowTaskBox(std::move(tasks));
    else
        CloseDlog();
}

// Tasks

std::vector<std::string> BaseStoryDialog::TasksAtItsEnd() const {
    // The tasks of the whole story stand in its line with sortId 1, separated by commas, not in
    // its last line.
    auto first = std::find_if(m_storyList.begin(), m_storyList.end(), [](const auto& line) { return line->sortId == 1; });
    if (first == m_storyList.end() || (*first)->taskIds.empty())
        return {};
    auto tasks = Split((*first)->taskIds, ',');
    // Ids without a row go here, which is why UpdateTaskItem can use the row without asking.
    std::erase_if(tasks, [](const std::string& id) { return !TaskModel::RowOf(ToInt(id)) || Stories::WentOnAfter(id); });
    return tasks;
}

void BaseStoryDialog::ShowTaskBox(std::vector<std::string> taskIds) {
    m_taskIds = std::move(taskIds);
    Sounds::Play("quest_new");
    HideStoryDlg();
    tasksOffered(m_taskIds.front());
    Object* box = Owner().Find("taskbox");
    box->SetActive(true);
    DressRole(box->Find("panel/ani"), m_storyList.back()->speakId);
    // One task makes the panel 234 high, two make it 340.
    box->Find("panel")->SetSize({740, 128 + 106 * float(m_taskIds.size())});
    for (size_t i = 0; i < 2; ++i) {
        Object* item = box->Find("taskitem/task" + ToText(int(i) + 1));
        item->SetActive(i < m_taskIds.size());
        if (item->Active())
            UpdateTaskItem(item, m_taskIds[i]);
    }
    box->SetLocalScale(0.4f);
    ScaleTo(box, 1, 0.35f).SetEase(Ease::OutBack);
}

void BaseStoryDialog::UpdateTaskItem(Object* item, const std::string& taskId) {
    Rec<TaskInfo> task = TaskModel::RowOf(ToInt(taskId));
    item->Find("icon")->Get<Image>()->SetPicture(GameModelManager::Instance().IconOf(task->taskIcon));
    item->Find("icon/num")->Get<Label>()->SetText(task->jindu > 1 ? "×" + ToText(task->jindu) : "");
    item->Find("text")->Get<Label>()->SetText(CommonUtils::WithSprites(ToInt(task->namestr)));
}

// They are the player's at once; then their icons fly to the task bar, which shows them when the first has landed.
void BaseStoryDialog::TakeTasks() {
    m_closing = true;
    for (const std::string& id : m_taskIds)
        TaskModel::Instance().CreateTaskInfo(ToInt(id));
    if (_storyId == kStoryOfWorkers)
        GameData::Instance().playInfoCtl.AddOpenFun(PlayInfo::WorkerBox);
    // Holds its own copy of the ids, since it may run when the dialog is already gone.
    auto taken = [ids = m_taskIds] { EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE, ids); };
    if (m_taskBar) {
        // The event goes out once, with all the ids, so the second icon flies without it.
        DoMoveItem(Owner().Find("taskbox/taskitem/task1/icon"), m_taskBar->Position(), taken);
        if (m_taskIds.size() > 1)
            DoMoveItem(Owner().Find("taskbox/taskitem/task2/icon"), m_taskBar->Position(), {});
    } else {
        taken();
    }
    // As long as the flight in DoMoveItem: 0.2 s of swelling and 0.3 s on the curve.
    After(&Owner(), 0.5f, [this] { CloseDlog(); });
}

// A copy flies, which outlives the dialog.
void BaseStoryDialog::DoMoveItem(Object* item, Vec3 end, std::function<void()> landed) {
    Object* icon = item->CopyLook(Owner().Parent());
    item->SetActive(false);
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
    Store::Delete("storyId");
    if (closeCallBack)
        closeCallBack(_storyId);
    Owner().Destroy();
}
