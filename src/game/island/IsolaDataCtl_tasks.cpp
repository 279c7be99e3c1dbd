/*
 * Keeps the progress of an island's main tasks and of its two traders in the island's state. Main
 * tasks form chains through frontId: UpdateMainTaskInfo begins those that follow a given one, the
 * update methods count towards them, and RemoveMainTask takes a finished one out. The traders walk
 * through numbered steps of wishes, which are compared with what the player has. Changes are saved
 * before their events go out, so a listener finds the new state stored. Without a current island
 * these methods change nothing.
 */
#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/EventManager.h"
#include "game/island/IsolaDataCtl.h"

using MainTask = Rec<LandMainTaskState>;

// A plot counts once: an id that is already in the list causes neither a save nor an event.
void IsolaDataCtl::AddPlotId(int id) {
    auto island = Island();
    if (!island || Holds(island->completeplots, id))
        return;
    island->completeplots.push_back(id);
    SaveIsolaStateInfo();
    EventManager::dispatchEvent(EventType::LANDCOMPLETEPLOTEVENT, id);
}

// Stops at kStatueParts, so further calls leave the number as it is.
void IsolaDataCtl::AddHeadPieceNum() {
    auto island = Island();
    if (!island || island->headPieceNum >= LandActivityInfo::kStatueParts)
        return;
    ++island->headPieceNum;
    SaveIsolaStateInfo();
}

// Main tasks

IsolaDataCtl::List<LandMainTaskInfo> IsolaDataCtl::GetCurLandMainTaskInfos() const {
    auto rows = IsolaExcelData::mainTaskInfos.All([island = IslandId()](const auto& row) { return row.landId == island; });
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->taskid; });
    return rows;
}

Rec<LandMainTaskInfo> IsolaDataCtl::GetMainTaskInfo(int taskId) const {
    return First(GetCurLandMainTaskInfos(), [=](const auto& row) { return row->taskid == taskId; });
}

// The text canshu holds the item first and the total last: "12,3" asks for 3 of item 12. A single
// "5" serves as both. A trade has no item, so only its total is read.
static MainTask Begin(const LandMainTaskInfo& row) {
    auto task = std::make_shared<LandMainTaskState>();
    task->taskId = row.taskid;
    task->taskType = row.taskType;
    auto parts = Split(row.canshu, ',');
    task->totalNnum = ToInt(parts.back());
    if (row.taskType != LandMainTaskState::Trade)
        task->taskItemId = ToInt(parts.front());
    return task;
}

IsolaDataCtl::List<LandMainTaskState> IsolaDataCtl::UpdateMainTaskInfo(int frontId) {
    List<LandMainTaskState> given;
    auto island = Island();
    if (!island)
        return given;
    for (const auto& row : GetCurLandMainTaskInfos()) {
        if (row->frontId != frontId)
            continue;
        // A task that is already in the list is handed back with its progress, so repeating the
        // call doesn't reset it. One that RemoveMainTask has taken out is no longer known here and
        // would begin anew.
        auto known = First(island->mainTaskIds, [&](const MainTask& task) { return task->taskId == row->taskid; });
        if (!known)
            island->mainTaskIds.push_back(known = Begin(*row));
        given.push_back(known);
    }
    SaveIsolaStateInfo();
    return given;
}

void IsolaDataCtl::UpdateMainTaskOneComplete(int itemId) {
    auto island = Island();
    if (!island)
        return;
    // The loop runs over a copy, because a listener may call RemoveMainTask and change the
    // island's list meanwhile. The copy shares the task objects, so the progress still reaches the
    // island. A task whose curnum isn't 0 is passed over and sends no second event.
    for (const MainTask& task : List<LandMainTaskState>(island->mainTaskIds))
        if (task->taskType != LandMainTaskState::Trade && task->taskType != LandMainTaskState::Repair && task->taskItemId == itemId
            && !task->curnum) {
            task->curnum = 1;
            SaveIsolaStateInfo();
            EventManager::dispatchEvent(EventType::UPDATELANDMAINTASKEVENT, task);
        }
}

void IsolaDataCtl::UpdateMainTaskNpcExchange() {
    auto island = Island();
    if (!island)
        return;
    // Every trade task counts the same exchange, whichever trader it was with. This is a copy for
    // the same reason as in UpdateMainTaskOneComplete.
    for (const MainTask& task : List<LandMainTaskState>(island->mainTaskIds))
        if (task->taskType == LandMainTaskState::Trade) {
            ++task->curnum;
            SaveIsolaStateInfo();
            EventManager::dispatchEvent(EventType::UPDATELANDMAINTASKEVENT, task);
        }
}

// Unlike the other two updates this one sends no event, and calling it again leaves curnum at 1.
void IsolaDataCtl::UpdateFixItemTask(int itemId) {
    if (auto task = GetTaskState(itemId)) {
        task->curnum = 1;
        SaveIsolaStateInfo();
    }
}

MainTask IsolaDataCtl::GetTaskState(int repairedItem) const {
    auto island = Island();
    return !island ? nullptr : First(island->mainTaskIds, [=](const MainTask& task) {
        return task->taskType == LandMainTaskState::Repair && task->taskItemId == repairedItem;
    });
}

void IsolaDataCtl::RemoveMainTask(const MainTask& task) {
    auto island = Island();
    // Tasks are compared as pointers, so it has to be the very object from the island's list, not
    // an equal one. A second call erases nothing and therefore doesn't raise completetasknum
    // again.
    if (!island || !std::erase(island->mainTaskIds, task))
        return;
    ++island->completetasknum;
    SaveIsolaStateInfo();
    EventManager::dispatchEvent(EventType::LANDMAINTASKREMOVEEVENT, task);
}

void IsolaDataCtl::UpdateMainTaskCompleReward(bool isFree, int state) {
    if (auto island = Island()) {
        (isFree ? island->freeCompleteState : island->buyCompleteState) = state;
        SaveIsolaStateInfo();
    }
}

// The two traders

Rec<LandExChangeTaskInfo> IsolaDataCtl::GetLandExchangTaskInfo(int taskId) const {
    return IsolaExcelData::exChangeTaskInfos.First(
        [=, island = IslandId()](const auto& row) { return row.activityId == island && row.taskId == taskId; });
}

// One of the next step of their chain, by chance; after the last step they stay with its wishes.
void IsolaDataCtl::UpdateNpcTask(int trader) {
    auto island = Island();
    auto rows = IsolaExcelData::exChangeTaskInfos.All(
        [&](const auto& row) { return island && row.activityId == island->activityId && row.taskType == trader; });
    if (rows.empty())
        return;
    // A reference, so that a task made here is put into the island's state itself.
    Rec<NpcExchangTask>& task = island->TaskOf(trader);
    if (!task)
        task = std::make_shared<NpcExchangTask>();
    int last = (*std::ranges::max_element(rows, {}, [](const auto& row) { return row->taskIndex; }))->taskIndex;
    // With a last step of 5, a sortindex of 2 leads to 3, and 5 stays 5, where one of the rows of
    // that step is drawn again.
    int next = std::min(task->sortindex + 1, last);
    std::erase_if(rows, [=](const auto& row) { return row->taskIndex != next; });
    // The numbers may have a gap. Then the trader keeps the task and the step they had.
    if (rows.empty())
        return;
    task->sortindex = next;
    // Without this UpdateNpcTaskComplete would pass over the new wishes once they can be met.
    task->isOpened = false;
    task->taskid = rows[size_t(Random::Range(0, int(rows.size())))]->taskId;
    SaveIsolaStateInfo();
    EventManager::dispatchEvent(EventType::UPDATEFRESHNPCTASKEVENT);
}

bool IsolaDataCtl::ItemIsNeedInExchangTask(int taskId, const std::string& itemId) const {
    auto row = taskId ? GetLandExchangTaskInfo(taskId) : nullptr;
    // A need reads like "104,2", the item and then the amount. Only the item matters here, however
    // many the player has. A taskId of 0 means no task and needs nothing.
    return row && std::ranges::any_of(row->GetNeedItems(), [&](const std::string& need) { return Split(need, ',').front() == itemId; });
}

bool IsolaDataCtl::IsShowCanExhange(const std::string& itemId) const {
    auto island = Island();
    return island && std::ranges::any_of(std::initializer_list<int>{1, 2}, [&](int trader) {
        const auto& task = island->TaskOf(trader);
        return task && ItemIsNeedInExchangTask(task->taskid, itemId);
    });
}

bool IsolaDataCtl::UpdateNpcTaskByType(int trader) const {
    auto island = Island();
    auto task = island ? island->TaskOf(trader) : nullptr;
    auto row = task ? GetLandExchangTaskInfo(task->taskid) : nullptr;
    // Every need must be covered at once: "104,2" takes at least 2 of item 104.
    return row && std::ranges::all_of(row->GetNeedItems(), [&](const std::string& need) {
        auto parts = Split(need, ',');
        return HowMany(parts.front()) >= ToInt(parts.back());
    });
}

// Announces one trader at a time, and 1 goes before 2 when both are ready. The mark isOpened is
// only read here, so the event comes again with each call until it is set elsewhere.
void IsolaDataCtl::UpdateNpcTaskComplete() {
    auto island = Island();
    for (int trader : {1, 2})
        if (island && UpdateNpcTaskByType(trader) && !island->TaskOf(trader)->isOpened) {
            EventManager::dispatchEvent(EventType::OPENNPCEXCHANGEEVENT, trader);
            return;
        }
}
