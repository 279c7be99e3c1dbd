/*
 * Opens the story and finished-task popups and draws the task bar. Two openers are registered with
 * PopupQueue at start-up; the other methods only put a kind and an id into m_popups, and the
 * matching opener turns them into a dialog. Closing a finished task's dialog completes the task
 * and sends RECIVETASKCOMPLETE, on which MainUI rebuilds the bar.
 */
#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Slider.h"
#include "game/board/TaskDialog.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/screen/MainUI.h"
#include "game/ui/StoryDialogNew.h"
#include "game/ui/TaskCompleteDlg.h"

// The story is noted as told and saved as soon as it opens, not when it has been read to the end.
static Object* OpenStory(const DlgInfo& info) {
    auto* story = DialogManager::Open<StoryDialogNew>("StroyDialogNew", "");
    story->UpdateBySotryId(info.data);
    GameData& game = GameData::Instance();
    game.playInfoCtl.AddStoryId(info.data);
    game.playInfo.Save();
    return &story->Owner();
}

static Object* OpenTaskDone(const DlgInfo& info) {
    auto* dialog = DialogManager::Open<TaskCompleteDlg>("TaskCompDlg", "quest_completed");
    dialog->UpdateDlg(info.data);
    dialog->closeCallBack = [](int taskId) {
        // The task must be completed before the event goes out, because the listener rebuilds the
        // bar from taskStateDic at once.
        TaskModel::Instance().MainTaskComplete(taskId);
        EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
    };
    return &dialog->Owner();
}

// The initializer does the registering before any popup is queued. The second opener is added only
// if adding the first returned true.
[[maybe_unused]] static const bool s_openers =
    PopupQueue::AddOpener(MainUI::kStoryPopup, OpenStory) && PopupQueue::AddOpener(MainUI::kTaskPopup, OpenTaskDone);

void MainUI::PlayStoryEvent(const EventData& event) {
    constexpr int kToldAgain = 2310;
    const int* id = event.data.If<int>();
    const auto& told = GameData::Instance().playInfo->storyList;
    // A story already in storyList is not queued again, except for 2310, which may be told any
    // number of times. An event without an int is ignored.
    if (id && (*id == kToldAgain || std::find(told.begin(), told.end(), *id) == told.end()))
        m_popups->AddDlgToList({kStoryPopup, *id});
}

// Task bar

void MainUI::UpdateTaskEvent(const EventData& event) {
    if (const auto* task = event.data.If<Rec<TaskStateInfo>>())
        if (Object* item = m_taskBar->Find(ToText((*task)->taskId))) {
            // The item is found by its name, the task's id as text. A task without an item in the
            // bar is passed over.
            UpdateTaskItem(item, **task);
            PunchScale(item, 0.12f, 0.2f);
        }
}

void MainUI::UpdateAddTask() {
    m_taskBar->DestroyChildren();
    for (const auto& [taskId, task] : TaskModel::Instance().taskStateDic) {
        // UpdateTaskItem reads the row without checking it, so tasks without one must be left out
        // here.
        if (!TaskModel::RowOf(taskId))
            continue;
        Object* item = Layouts::Create("taskItem", m_taskBar);
        item->SetName(ToText(taskId));
        item->Get<Button>()->argument = ToText(taskId);
        UpdateTaskItem(item, *task);
    }
}

void MainUI::UpdateTaskItem(Object* item, const TaskStateInfo& task) {
    Rec<TaskInfo> row = TaskModel::RowOf(task.taskId);
    // Progress past the goal is cut to it: 7 of 5 is written as 5/5 and fills the bar exactly.
    int done = std::min(task.completeTime, row->jindu);
    item->Find("icon")->Get<Image>()->SetPicture("itemIcon/" + GameModelManager::Instance().GetPicByItemId(row->taskIcon));
    item->Find("text")->Get<Label>()->SetText(CommonUtils::WithSprites(ToInt(row->namestr)));
    item->Find("bar")->Get<Slider>()->SetValue(float(done) / float(row->jindu));
    item->Find("bar/text")->Get<Label>()->SetText(ToText(done) + "/" + ToText(row->jindu));
    // Every redraw of a complete task comes through here, whether from an event or from a rebuild
    // of the bar.
    if (TaskModel::Instance().IsComplete(task))
        m_popups->AddDlgToList({kTaskPopup, task.taskId});
}

void MainUI::OpenTaskDialog(int taskId) {
    if (auto* dialog = DialogManager::Open<TaskDialog>("taskdialog"))
        dialog->UpdateTaskInfo(taskId);
}
