/*
 * Keeps the task bar in step with taskStateDic without building it anew. UpdateAddTask removes
 * items whose task is gone, reuses those that remain and has AddTask make the new ones;
 * UpdateTaskEvent redraws a single item. Both end in UpdateTaskItem, which also queues the popup
 * of a complete task.
 */
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Slider.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/land/TaskDialog.h"
#include "game/screen/MainUI.h"

void MainUI::UpdateTaskEvent(const EventData& event) {
    // Data of another type, or a task without an item in the bar, leaves the display as it is.
    if (const auto* task = event.data.If<Rec<TaskStateInfo>>())
        if (Object* item = m_taskBar->Find(ToText((*task)->taskId))) {
            UpdateTaskItem(item, **task);
            PunchScale(item, 0.12f, 0.2f);
        }
}

void MainUI::UpdateAddTask() {
    const auto& tasks = TaskModel::Instance().taskStateDic;
    // The loop walks a copy of the list, because destroying an item may change the children it
    // came from.
    for (Object* item : std::vector(m_taskBar->Children()))
        if (!tasks.Has(ToInt(item->Name())))
            item->Destroy();
    for (const auto& [taskId, task] : tasks) {
        // UpdateTaskItem needs the row, so a task without one gets no item.
        if (!TaskModel::RowOf(taskId))
            continue;
        Object* item = m_taskBar->Find(ToText(taskId));
        UpdateTaskItem(item ? item : AddTask(taskId), *task);
    }
}

// The name given here is what later lookups search for. The item starts at scale zero and grows to
// full size, so only new tasks are animated in.
Object* MainUI::AddTask(int taskId) {
    Object* item = Layouts::Create("taskItem", m_taskBar);
    item->SetName(ToText(taskId));
    item->Get<Button>()->argument = ToText(taskId);
    item->SetLocalScale(0);
    ScaleTo(item, 1, 0.35f).SetEase(Ease::OutBack);
    return item;
}

void MainUI::UpdateTaskItem(Object* item, const TaskStateInfo& task) {
    Rec<TaskInfo> row = TaskModel::RowOf(task.taskId);
    bool complete = TaskModel::Instance().IsComplete(task);
    // IsComplete decides, not the count: a complete task shows its goal, such as 5/5, whatever
    // completeTime says.
    int done = complete ? row->jindu : task.completeTime;
    item->Find("icon")->Get<Image>()->SetPicture(GameModelManager::Instance().IconOf(row->taskIcon));
    item->Find("text")->Get<Label>()->SetText(CommonUtils::WithSprites(ToInt(row->namestr)));
    item->Find("bar")->Get<Slider>()->SetValue(float(done) / float(row->jindu));
    item->Find("bar/text")->Get<Label>()->SetText(ToText(done) + "/" + ToText(row->jindu));
    if (complete)
        QueueOnce(kTaskDone, task.taskId);
}

void MainUI::OpenTaskDialog(int taskId) {
    if (auto* dialog = DialogManager::Open<TaskDialog>("taskdialog"))
        dialog->UpdateTaskInfo(taskId);
}
