#include "game/core/TaskModel.h"

#include <algorithm>
#include <set>

#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/Stories.h"

[[maybe_unused]] static const bool s_model = Models::Add<TaskModel>(1);

TaskModel::TaskModel() {
    Hooks::mainTask.Add(0, [this](int type, const std::string& itemId) { Count(type, itemId); });
}

TaskModel& TaskModel::Instance() {
    static TaskModel model;
    return model;
}

Rec<TaskInfo> TaskModel::RowOf(int taskId) { return GameModelManager::Instance().taskDic().Get(taskId); }

bool TaskModel::IsComplete(const TaskStateInfo& task) const {
    Rec<TaskInfo> row = RowOf(task.taskId);
    return row && task.completeTime >= row->jindu;
}

void TaskModel::CreateTaskInfo(int taskId) {
    if (!taskStateDic.Has(taskId))
        taskStateDic[taskId] = std::make_shared<TaskStateInfo>(TaskStateInfo{taskId});
    taskStateDic.Save();
}

void TaskModel::RemoveTask(int taskId) {
    taskStateDic.Remove(taskId);
    taskStateDic.Save();
}

bool TaskModel::MainTaskComplete(int taskId) {
    RemoveTask(taskId);
    return Stories::TaskDone(taskId);
}

static bool Matches(const TaskInfo& row, const std::string& itemId) {
    static const std::set<int> kAnything{4, 10, 12}, kExactly{11, 13, 14, 15, 16, 31};
    if (kAnything.contains(row.taskType))
        return true;
    if (kExactly.contains(row.taskType))
        return row.canshu == itemId;
    auto listed = Split(Replace(Replace(row.canshu, "[", ""), "]", ""), ',');
    return std::find(listed.begin(), listed.end(), itemId) != listed.end();
}

void TaskModel::Count(int type, const std::string& itemId) {
    for (const auto& [taskId, task] : taskStateDic) {
        Rec<TaskInfo> row = RowOf(taskId);
        if (!row || row->taskType != type || !Matches(*row, itemId))
            continue;
        ++task->completeTime;
        EventManager::dispatchEvent(EventType::UPDATETASKEVENT, task);
        taskStateDic.Save();
    }
}
