/*
 * Keeps a count for each main task under way and judges it by the task's row in the tables.
 * Hooks::mainTask leads to Count, which picks the tasks whose type and parameter match, and
 * Advance raises, announces and saves each; Finish and LandOpened go by task number instead. A
 * full count removes nothing here: that is left to whoever calls MainTasksComplete or RemoveTask.
 * All of them work on the shared taskStateDic.
 */
#include "game/core/TaskModel.h"

#include <algorithm>
#include <set>

#include "engine/core/Lists.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/KanFaInfo.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/TaskRows.h"

static const bool s_model = Models::Add<TaskModel>();

TaskModel::TaskModel() {
    Hooks::mainTask.Add([this](int type, const std::string& itemId) { Count(type, itemId); });
    // Each goes by the number under which it is kept, whatever it says itself.
    auto number = [this] {
        // The key wins over the number inside the record, because IsComplete and ShareOf find the
        // row by task.taskId.
        for (const auto& [taskId, task] : taskStateDic)
            task->taskId = taskId;
    };
    taskStateDic.onRead.Add(number);
}

TaskModel& TaskModel::Instance() {
    static TaskModel model;
    return model;
}

Rec<TaskInfo> TaskModel::RowOf(int taskId) { return TaskRows::taskDic().Get(taskId); }

// "10,2;11,5" gives two rewards. An entry that doesn't have exactly two parts is left out, and a
// task without a row gives an empty list.
std::vector<ItemReawrdInfo> TaskModel::RewardsOf(int taskId) {
    std::vector<ItemReawrdInfo> rewards;
    if (Rec<TaskInfo> row = RowOf(taskId))
        for (const std::string& entry : Split(row->rewards, ';'))
            if (auto parts = Split(entry, ','); parts.size() == 2)
                rewards.push_back({ToInt(parts[0]), ToInt(parts[1])});
    return rewards;
}

// What leads to a friend can't be made any more when the friend is here, nor can the friend.
static bool IsPast(const std::string& itemId) {
    constexpr int kSecondTen = 100;  // the eleventh friend's things are family 111
    int friends = PlayerView::Now().roleLevel();
    for (int number = 1; number <= friends; ++number)
        if (CommonUtils::GetRoleItemIdByRoleLv(number) == itemId)
            return true;
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(itemId);
    // Family 111 becomes number 11 and is past once 11 friends are here. The last test keeps the
    // two ranges apart: 105 would become 5 and 12 stays 12, and neither counts. An item without a
    // row gets 0 and fails at once.
    int family = item ? ToInt(item->itemType) : 0, number = family > kSecondTen ? family - kSecondTen : family;
    return number >= 1 && number <= friends && (number > 10) == (family > kSecondTen);
}

static bool IsPast(const TaskInfo& row) {
    constexpr int kOpenLand = 5;
    auto listed = Listed(row.canshu);
    if (row.taskType == kOpenLand)
        return LandRows::AllMapIsOpen();
    if (row.taskType == TaskInfo::Fell)
        return std::ranges::all_of(listed, [](const std::string& id) { return TaskModel::isGone(id); });
    if (row.taskType == TaskInfo::BuildFarm)  // there is but one of each
        return PlayerView::Now().bookState(row.canshu) != 0;
    // Every id listed must be past; a single one that can still be had keeps the task open. Types
    // above WakeStatue that weren't dealt with before never count as past.
    return row.taskType <= TaskInfo::WakeStatue && std::ranges::all_of(listed, [&](const std::string& id) {
        return row.taskType == TaskInfo::WakeStatue ? GameData::Instance().playInfoCtl.StatuesIsActive(id) : IsPast(id);
    });
}

bool TaskModel::IsComplete(const TaskStateInfo& task) const {
    Rec<TaskInfo> row = RowOf(task.taskId);
    // The row is tested first, since the other tests read it; a task whose row is gone is never
    // complete. The count may lie above jindu, so it isn't compared for equality.
    return row && (task.completeTime >= row->jindu || IsPast(*row) || isDone(*row));
}

float TaskModel::ShareOf(const TaskStateInfo& task) const {
    if (IsComplete(task))
        return 1;
    const TaskInfo& row = *RowOf(task.taskId);
    const int wanted = row.jindu - task.completeTime;
    // With jindu 4, a count of 1 and half of the next begun, this is (1 + 0.5) / 4 = 0.375. What
    // is begun is capped at what is wanted, so the share can't pass 1.
    return (float(task.completeTime) + std::min(begun(row, wanted), float(wanted))) / float(row.jindu);
}

void TaskModel::CreateTaskInfo(int taskId) {
    // A task that is already there keeps its count.
    if (!taskStateDic.Has(taskId))
        taskStateDic[taskId] = std::make_shared<TaskStateInfo>(TaskStateInfo{taskId});
    taskStateDic.Save();
}

void TaskModel::RemoveTask(int taskId) {
    taskStateDic.Remove(taskId);
    taskStateDic.Save();
}

bool TaskModel::MainTasksComplete(const std::vector<int>& taskIds) {
    constexpr int kStoryGoesOn = 14;
    int steps = 0;
    for (int taskId : taskIds) {
        // Counted before it is removed, so an id that isn't under way, or stands in the list
        // twice, adds no extra step.
        steps += taskStateDic.Has(taskId);
        taskStateDic.Remove(taskId);
    }
    taskStateDic.Save();
    if (steps > 0)
        Hooks::newbieTask(kStoryGoesOn, steps);
    Guard("task", [] { EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE); });
    bool follows = false;
    for (int taskId : taskIds)
        follows = storyFollows(taskId) || follows;
    return follows;
}

// Some trees and rocks belong to a storybook friend.
static std::string FriendOf(const std::string& itemId) {
    auto steps = ProducerRows::GetKanFaInfoByItemId(itemId);
    return steps.empty() ? "" : ToText(steps[0]->roleType);
}

static bool Matches(const TaskInfo& row, const std::string& itemId) {
    constexpr int kWorkForFriend = 7;
    // For kExactly the whole parameter has to equal the item id; types in neither set, apart from
    // kWorkForFriend, read it as a list such as "[10,20]".
    static const std::set<int> kAnything{4, 10, 12}, kExactly{11, 13, 14, 15, 16, 31};
    if (kAnything.contains(row.taskType))
        return true;
    if (row.taskType == kWorkForFriend)
        return row.canshu == FriendOf(itemId);
    if (kExactly.contains(row.taskType))
        return row.canshu == itemId;
    return Holds(Listed(row.canshu), itemId);
}

void TaskModel::Count(int type, const std::string& itemId) {
    for (const auto& [taskId, task] : taskStateDic)
        if (Rec<TaskInfo> row = RowOf(taskId); row && row->taskType == type && Matches(*row, itemId))
            Advance(task);
}

void TaskModel::Finish(int taskId) {
    Rec<TaskStateInfo> task = taskStateDic.Get(taskId);
    Rec<TaskInfo> row = RowOf(taskId);
    if (!task || !row)
        return;
    // Raises the count to what the row wants but never lowers one that is already higher. It is
    // saved before either event goes out.
    task->completeTime = std::max(task->completeTime, row->jindu);
    taskStateDic.Save();
    EventManager::dispatchEvent(EventType::UPDATETASKEVENT, task);
    EventManager::dispatchEvent(EventType::COMPLETETASK, taskId);
}

void TaskModel::LandOpened() {
    // Fits 7010, 7020 and so on to 7080; 7015 is passed over.
    for (const auto& [taskId, task] : taskStateDic)
        if (taskId >= 7010 && taskId <= 7080 && taskId % 10 == 0)
            Advance(task);
}

void TaskModel::Advance(const Rec<TaskStateInfo>& task) {
    // There is no upper limit here, so a count can go on past jindu. Listeners get the event
    // before the save but already see the new count.
    ++task->completeTime;
    EventManager::dispatchEvent(EventType::UPDATETASKEVENT, task);
    taskStateDic.Save();
}
