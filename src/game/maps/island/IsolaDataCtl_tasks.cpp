/*
 * Runs the main tasks and the two traders of an island. Designers' rows are chosen for the island,
 * copied and given its own item ids, while progress lives in the island's record as task states.
 * UpdateMainTaskInfo hands out the tasks that follow a given one, the update methods raise their
 * counts, and RemoveMainTask closes them and finally releases the gift for all. Traders move along
 * a chain through UpdateNpcTask, and UpdateNpcTaskComplete announces when a wish can be met.
 */
#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/EventManager.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/OwnItems.h"
#include "game/ui/Rewards.h"

using MainTask = Rec<LandMainTaskState>;

// Rows
// Those of an island, or else of all islands of its kind.
template <class Row>
static std::vector<Rec<Row>> RowsOf(Table<Row>& table, int Row::*belongsTo, const Rec<LandActivityInfo>& island) {
    // Callers lean on this: an empty result also covers the case of no island.
    if (!island)
        return {};
    auto rows = table.All([&](const Row& row) { return row.*belongsTo == island->activityId; });
    int kind = island->typindex == LandActivityInfo::Trades ? LandActivityInfo::Costumes : island->typindex;
    // The island's own rows replace those of its kind as a whole, so a single row of its own hides
    // all the shared ones. Islands of kind Trades look under Costumes.
    return rows.empty() ? table.All([&](const Row& row) { return row.*belongsTo == kind; }) : rows;
}

// Items of the first island become those that stand in their place on this one.
static std::string Here(const std::string& text, int island) {
    std::string named;
    for (size_t at = 0; at < text.size();) {
        // For "2312,3;2322,1" the pieces are 2312, 3, 2322 and 1, and the separators are copied
        // back between them. Counts go through Moved() like ids, so its mapping has to leave such
        // small numbers unchanged. After the last piece find_first_of finds nothing, and min()
        // turns that into the end of the text.
        size_t end = std::min(text.find_first_of(",;", at), text.size());
        named += ToText(OwnItems::Moved(ToInt(text.substr(at, end - at)), OwnItems::home, island));
        if (end < text.size())
            named += text[end];
        at = end + 1;
    }
    return named;
}

void IsolaDataCtl::AddPlotId(int id) {
    auto island = Island();
    // A plot that was already completed is neither stored nor announced again.
    if (!island || Holds(island->completeplots, id))
        return;
    island->completeplots.push_back(id);
    SaveIsolaStateInfo();
    EventManager::dispatchEvent(EventType::LANDCOMPLETEPLOTEVENT, id);
}

void IsolaDataCtl::AddHeadPieceNum() {
    auto island = Island();
    if (!island || island->headPieceNum >= LandActivityInfo::kStatueParts)
        return;
    ++island->headPieceNum;
    SaveIsolaStateInfo();
}

// Main tasks

IsolaDataCtl::List<LandMainTaskInfo> IsolaDataCtl::GetCurLandMainTaskInfos() const {
    auto rows = RowsOf(IsolaExcelData::mainTaskInfos, &LandMainTaskInfo::landId, Island());
    for (auto& row : rows) {
        // Works on a copy, since the rows belong to the table. Changing them in place would move
        // ids that were already moved on the next call, and would carry one island's items over to
        // another.
        row = std::make_shared<LandMainTaskInfo>(*row);
        row->canshu = Here(row->canshu, IslandId());
        row->descstr = Here(row->descstr, IslandId());
        row->icon = OwnItems::Moved(row->icon, OwnItems::home, IslandId());
    }
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->taskid; });
    return rows;
}

Rec<LandMainTaskInfo> IsolaDataCtl::GetMainTaskInfo(int taskId) const {
    return First(GetCurLandMainTaskInfos(), [=](const auto& row) { return row->taskid == taskId; });
}

// What was there before anybody asked for it counts too.
static MainTask Begin(const LandMainTaskInfo& row, const IsolaDataCtl& data) {
    auto task = std::make_shared<LandMainTaskState>();
    task->taskId = row.taskid;
    task->taskType = row.taskType;
    // "2312,3" gives item 2312 and a total of 3. A trade has a count alone, so "5" is a total of 5
    // and the item is left unset.
    auto parts = Split(row.canshu, ',');
    task->totalNnum = ToInt(parts.back());
    if (row.taskType != LandMainTaskState::Trade)
        task->taskItemId = ToInt(parts.front());
    // A repair is looked up among the island's fixed things, other tasks among the items met. If
    // it is done already, the count starts at the total and the task is complete at once.
    bool isDone = row.taskType == LandMainTaskState::Repair ? data.Island()->FixItemIsFixed(parts.front())
                                                            : task->taskItemId && data.ItemIsInOpenMap(task->taskItemId);
    task->curnum = isDone ? task->totalNnum : 0;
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
        // A task that is already in the list is handed back as it is, so asking twice neither
        // resets its progress nor adds it again.
        auto known = First(island->mainTaskIds, [&](const MainTask& task) { return task->taskId == row->taskid; });
        if (!known)
            island->mainTaskIds.push_back(known = Begin(*row, *this));
        given.push_back(known);
    }
    SaveIsolaStateInfo();
    return given;
}

void IsolaDataCtl::UpdateMainTaskOneComplete(int itemId) {
    auto island = Island();
    if (!island)
        return;
    // Walks over a copy of the list, because a listener may call RemoveMainTask during the event
    // and that erases from the original. The copy also keeps the task alive meanwhile. Tasks with
    // a count are skipped, so each is announced here at most once.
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
    // A trade has no item to compare, so every trade task in the list moves by one. The copy is
    // needed for the same reason as in UpdateMainTaskOneComplete.
    for (const MainTask& task : List<LandMainTaskState>(island->mainTaskIds))
        if (task->taskType == LandMainTaskState::Trade) {
            ++task->curnum;
            SaveIsolaStateInfo();
            EventManager::dispatchEvent(EventType::UPDATELANDMAINTASKEVENT, task);
        }
}

void IsolaDataCtl::UpdateFixItemTask(int itemId) {
    // Only a task that was handed out is marked here. If the repair comes earlier, Begin() finds
    // it when the task is given. No event is sent.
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
    // Compares pointers, so it takes the very object from the list and not another with the same
    // id. When nothing was erased the method stops, and a second call can't count the task twice.
    if (!island || !std::erase(island->mainTaskIds, task))
        return;
    ++island->completetasknum;
    // With 8 rows the eighth removal sets 1, the value that TaskRewardsLeft reads as a gift still
    // waiting. Only 0 may become 1, or a state set by UpdateMainTaskCompleReward would be lost.
    if (!island->freeCompleteState && island->completetasknum >= int(GetCurLandMainTaskInfos().size()))
        island->freeCompleteState = 1;
    SaveIsolaStateInfo();
    EventManager::dispatchEvent(EventType::LANDMAINTASKREMOVEEVENT, task);
}

void IsolaDataCtl::UpdateMainTaskCompleReward(bool isFree, int state) {
    if (auto island = Island()) {
        (isFree ? island->freeCompleteState : island->buyCompleteState) = state;
        SaveIsolaStateInfo();
    }
}

const std::vector<ItemReawrdInfo>& IsolaDataCtl::TaskGift() {
    static const std::vector<ItemReawrdInfo> rewards{{1711, 2}, {2015, 350}, {3220, 1}, {3230, 1}, {3243, 1}};
    return rewards;
}

std::vector<ItemReawrdInfo> IsolaDataCtl::TaskRewardsLeft() const {
    constexpr int kStamina = 2071;
    std::vector<ItemReawrdInfo> left;
    auto island = Island();
    if (island && island->freeCompleteState == 1)
        left = TaskGift();
    // Done tasks that are still in the list have not been removed through RemoveMainTask, so their
    // rewards are added, all but stamina. A task whose row can't be found adds nothing.
    for (const MainTask& task : island ? island->mainTaskIds : List<LandMainTaskState>())
        if (auto row = task->Done() ? GetMainTaskInfo(task->taskId) : nullptr)
            std::ranges::copy_if(Rewards::Read(row->rewardnum), std::back_inserter(left),
                                 [](const auto& reward) { return reward.itemId != kStamina; });
    return left;
}

// The two traders

Rec<LandExChangeTaskInfo> IsolaDataCtl::GetLandExchangTaskInfo(int taskId) const {
    auto rows = RowsOf(IsolaExcelData::exChangeTaskInfos, &LandExChangeTaskInfo::activityId, Island());
    auto row = First(rows, [=](const auto& info) { return info->taskId == taskId; });
    if (!row)
        return nullptr;
    // Copied before its ids are changed, as in GetCurLandMainTaskInfos.
    row = std::make_shared<LandExChangeTaskInfo>(*row);
    row->needitems = Here(row->needitems, IslandId());
    row->rewarditems = Here(row->rewarditems, IslandId());
    return row;
}

// One of the next step of their chain, by chance; after the last step they stay with its wishes.
void IsolaDataCtl::UpdateNpcTask(int trader) {
    auto island = Island();
    auto rows = RowsOf(IsolaExcelData::exChangeTaskInfos, &LandExChangeTaskInfo::activityId, island);
    std::erase_if(rows, [=](const auto& row) { return row->taskType != trader; });
    // Also the guard for a missing island, for which RowsOf gives no rows; below this the pointer
    // is followed unchecked.
    if (rows.empty())
        return;
    Rec<NpcExchangTask>& task = island->TaskOf(trader);
    if (!task)
        task = std::make_shared<NpcExchangTask>();
    int last = (*std::ranges::max_element(rows, {}, [](const auto& row) { return row->taskIndex; }))->taskIndex;
    // With a last step of 4, a trader at 1 goes to 2, and one at 4 stays there because min(5, 4)
    // is 4. If no row has the next index, the trader keeps the present wish.
    int next = std::min(task->sortindex + 1, last);
    std::erase_if(rows, [=](const auto& row) { return row->taskIndex != next; });
    if (rows.empty())
        return;
    task->sortindex = next;
    // A new wish may be announced again; UpdateNpcTaskComplete passes over tasks that are opened.
    task->isOpened = false;
    task->taskid = rows[size_t(Random::Range(0, int(rows.size())))]->taskId;
    SaveIsolaStateInfo();
    EventManager::dispatchEvent(EventType::UPDATEFRESHNPCTASKEVENT);
}

bool IsolaDataCtl::ItemIsNeedInExchangTask(int taskId, const std::string& itemId) const {
    // A task id of 0 means that the trader has no wish.
    auto row = taskId ? GetLandExchangTaskInfo(taskId) : nullptr;
    return row && std::ranges::any_of(row->GetNeedItems(), [id = ToInt(itemId)](const auto& need) { return need.itemId == id; });
}

bool IsolaDataCtl::IsShowCanExhange(const std::string& itemId) const {
    auto island = Island();
    return island && std::ranges::any_of(std::initializer_list<int>{1, 2}, [&](int trader) {
        const auto& task = island->TaskOf(trader);
        return task && ItemIsNeedInExchangTask(task->taskid, itemId);
    });
}

// Who still owes something takes nothing new.
bool IsolaDataCtl::UpdateNpcTaskByType(int trader) const {
    auto island = Island();
    auto task = island ? island->TaskOf(trader) : nullptr;
    auto row = task && task->dropList.empty() ? GetLandExchangTaskInfo(task->taskid) : nullptr;
    // Each need must be met in full: for "2312,3;2322,1" three of the first and none of the second
    // is not enough.
    return row && std::ranges::all_of(row->GetNeedItems(), [this](const auto& need) { return HowMany(ToText(need.itemId)) >= need.itemNum; });
}

void IsolaDataCtl::UpdateNpcTaskComplete() {
    auto island = Island();
    // At most one trader is announced in a call, the first before the second. A true answer from
    // UpdateNpcTaskByType proves that the task exists, so isOpened can be read.
    for (int trader : {1, 2})
        if (island && UpdateNpcTaskByType(trader) && !island->TaskOf(trader)->isOpened) {
            EventManager::dispatchEvent(EventType::OPENNPCEXCHANGEEVENT, trader);
            return;
        }
}
