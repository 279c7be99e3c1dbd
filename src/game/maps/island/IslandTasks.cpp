/*
 * Works out which main tasks an island has, follows their progress and handles the wishes of its
 * two traders. Table rows say what can be asked, with the items rewritten for this island; the
 * island's mainTaskIds hold what has been given and not yet paid for. RemoveMainTask takes a paid
 * one out and leaves nothing but the count in completetasknum, from which CatchUp has to work out
 * what was done. Changes are saved before their events go out.
 */
#include "game/maps/island/IslandTasks.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/OwnItems.h"
#include "game/ui/Rewards.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

using MainTask = Rec<LandMainTaskState>;

// Rows
// Those of an island, or else of all islands of its kind.
template <class Row>
static std::vector<Rec<Row>> RowsOf(Table<Row>& table, int Row::*belongsTo, const Rec<LandActivityInfo>& island) {
    if (!island)
        return {};
    auto rows = table.All([&](const Row& row) { return row.*belongsTo == island->activityId; });
    int kind = island->typindex == LandActivityInfo::Trades ? LandActivityInfo::Costumes : island->typindex;
    return rows.empty() ? table.All([&](const Row& row) { return row.*belongsTo == kind; }) : rows;
}

// Items of the first island become those that stand in their place on this one.
static std::string Here(const std::string& text, int island) {
    // "12,3;45,6" is taken apart into 12, 3, 45 and 6 and put together again with the same
    // separators. Each piece goes through ToInt, counts as well as ids, so the text should hold
    // nothing but numbers.
    std::string named;
    for (size_t at = 0; at < text.size();) {
        size_t end = std::min(text.find_first_of(",;", at), text.size());
        named += ToText(OwnItems::Moved(ToInt(text.substr(at, end - at)), OwnItems::home, island));
        if (end < text.size())
            named += text[end];
        at = end + 1;
    }
    return named;
}

// Main tasks

Lookups::List<LandMainTaskInfo> IslandTasks::GetCurLandMainTaskInfos() {
    auto rows = RowsOf(IsolaExcelData::mainTaskInfos, &LandMainTaskInfo::landId, Data().Island());
    for (auto& row : rows) {
        // A copy, because the row belongs to the table: rewriting it in place would leave this
        // island's items there for the next one.
        row = std::make_shared<LandMainTaskInfo>(*row);
        row->canshu = Here(row->canshu, Data().IslandId());
        row->descstr = Here(row->descstr, Data().IslandId());
        row->icon = OwnItems::Moved(row->icon, OwnItems::home, Data().IslandId());
    }
    // CountAll, CatchUp and TaskRewardsLeft go through the rows once and need a task to come after
    // the one it follows, so a frontId has to be lower than the taskid.
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->taskid; });
    return rows;
}

Rec<LandMainTaskInfo> IslandTasks::GetMainTaskInfo(int taskId) {
    return First(GetCurLandMainTaskInfos(), [=](const auto& row) { return row->taskid == taskId; });
}

// On a visit that began before an update the land that was open then stays as it was: what has come there since isn't to be
// found, and mended with nothing.
static bool CanBeDone(const LandMainTaskInfo& row) {
    if (row.taskType == LandMainTaskState::Trade || row.taskType == LandMainTaskState::Make)
        return true;
    // Here has already put this island's item into canshu. It is enough that the item lies open,
    // waits under clouds or is listed in m_openDic.
    const std::string wanted = Split(row.canshu, ',').front();
    return IslandCells::ItemIsInOpenMap(ToInt(wanted)) || IslandCells::WaitsUnderClouds(wanted) ||
           std::ranges::any_of(GlobalManager::isolaMapCtl().m_openDic, [&](const auto& cell) { return cell.second->itemId == wanted; });
}

int IslandTasks::CountAll() {
    // 0 is the frontId of the tasks that begin a chain, and is taken off again at the end. A task
    // whose forerunner can't be done isn't counted either: if 2 follows 1 and can't be done, 3
    // after 2 is left out too, and the answer is 1.
    std::vector<int> ways{0};
    for (const auto& row : GetCurLandMainTaskInfos())
        if (Holds(ways, row->frontId) && CanBeDone(*row))
            ways.push_back(row->taskid);
    return int(ways.size()) - 1;
}

// What was there before anybody asked for it counts too.
static MainTask Begin(const LandMainTaskInfo& row) {
    auto task = std::make_shared<LandMainTaskState>();
    task->taskId = row.taskid;
    task->taskType = row.taskType;
    auto parts = Split(row.canshu, ',');
    task->totalNnum = ToInt(parts.back());
    if (row.taskType != LandMainTaskState::Trade)
        task->taskItemId = ToInt(parts.front());
    bool isDone = row.taskType == LandMainTaskState::Repair ? Data().Island()->FixItemIsFixed(parts.front())
                                                            : task->taskItemId && IslandCells::ItemIsInOpenMap(task->taskItemId);
    // Starts at the full total, so that what is there already needn't be made again.
    task->curnum = isDone ? task->totalNnum : 0;
    return task;
}

// None where the player hasn't been given it, or has been paid for it
static MainTask UnderWay(const LandMainTaskInfo& row) {
    return First(Data().Island()->mainTaskIds, [&](const MainTask& task) { return task->taskId == row.taskid; });
}

Lookups::List<LandMainTaskState> IslandTasks::UpdateMainTaskInfo(int frontId) {
    List<LandMainTaskState> given;
    auto island = Data().Island();
    if (!island)
        return given;
    for (const auto& row : GetCurLandMainTaskInfos()) {
        if (row->frontId != frontId)
            continue;
        auto known = UnderWay(*row);
        // One that has been given is answered even if it can't be done now; the test is for new
        // ones.
        if (!known && !CanBeDone(*row))
            continue;
        if (!known)
            island->mainTaskIds.push_back(known = Begin(*row));
        given.push_back(known);
    }
    Data().SaveIsolaStateInfo();
    return given;
}

// Nobody notes which ones are done, only how many. Each has handed out what follows it, so they are the first ones that aren't
// under way: new tasks come last. One that can't be done may have been given before an update.
void IslandTasks::CatchUp() {
    auto island = Data().Island();
    if (!island || !island->completetasknum)
        return;
    std::erase_if(island->mainTaskIds, [](const MainTask& task) {
        const auto row = task->Done() ? nullptr : GetMainTaskInfo(task->taskId);
        return row && !CanBeDone(*row);
    });
    std::vector<int> done;
    for (const auto& row : GetCurLandMainTaskInfos()) {
        // Say 2 and 3 follow 1, 4 follows 2, two tasks are complete and 3 is under way: 1 and 2
        // are taken as done, 3 is passed over, and 4 is begun.
        const bool follows = !row->frontId || Holds(done, row->frontId);
        if (!follows || UnderWay(*row) || !CanBeDone(*row))
            continue;
        if (int(done.size()) < island->completetasknum)
            done.push_back(row->taskid);
        else
            island->mainTaskIds.push_back(Begin(*row));
    }
    RewardAll();
    Data().SaveIsolaStateInfo();
}

// Needs an island, which both callers have checked. Only 0 turns into 1, the state in which the
// gift waits, so a state that was set later isn't reset.
void IslandTasks::RewardAll() {
    auto island = Data().Island();
    if (!island->freeCompleteState && island->completetasknum >= CountAll())
        island->freeCompleteState = 1;
}

void IslandTasks::UpdateMainTaskOneComplete(int itemId) {
    auto island = Data().Island();
    if (!island)
        return;
    // Goes through a copy, because a listener may take the task off the island's list while the
    // loop runs.
    for (const MainTask& task : List<LandMainTaskState>(island->mainTaskIds))
        if (task->taskType != LandMainTaskState::Trade && task->taskType != LandMainTaskState::Repair && task->taskItemId == itemId
            && !task->curnum) {
            task->curnum = 1;
            Data().SaveIsolaStateInfo();
            EventManager::dispatchEvent(EventType::UPDATELANDMAINTASKEVENT, task);
        }
}

void IslandTasks::UpdateMainTaskNpcExchange() {
    auto island = Data().Island();
    if (!island)
        return;
    for (const MainTask& task : List<LandMainTaskState>(island->mainTaskIds))
        if (task->taskType == LandMainTaskState::Trade) {
            ++task->curnum;
            Data().SaveIsolaStateInfo();
            EventManager::dispatchEvent(EventType::UPDATELANDMAINTASKEVENT, task);
        }
}

// Works on the first Repair task for this item and does nothing if there is none. No event is sent
// from here.
void IslandTasks::UpdateFixItemTask(int itemId) {
    if (auto task = GetTaskState(itemId)) {
        task->curnum = 1;
        Data().SaveIsolaStateInfo();
    }
}

MainTask IslandTasks::GetTaskState(int repairedItem) {
    auto island = Data().Island();
    return !island ? nullptr : First(island->mainTaskIds, [=](const MainTask& task) {
        return task->taskType == LandMainTaskState::Repair && task->taskItemId == repairedItem;
    });
}

// The task is compared by pointer, so it must be the very object from the island's list. If it
// isn't there any more nothing is counted, and a second call for the same task has no effect.
void IslandTasks::RemoveMainTask(const MainTask& task) {
    auto island = Data().Island();
    if (!island || !std::erase(island->mainTaskIds, task))
        return;
    ++island->completetasknum;
    RewardAll();
    Data().SaveIsolaStateInfo();
    EventManager::dispatchEvent(EventType::LANDMAINTASKREMOVEEVENT, task);
}

void IslandTasks::UpdateMainTaskCompleReward(bool isFree, int state) {
    if (auto island = Data().Island()) {
        (isFree ? island->freeCompleteState : island->buyCompleteState) = state;
        Data().SaveIsolaStateInfo();
    }
}

std::string IslandTasks::PictureOf(const LandMainTaskInfo& row) {
    return row.taskType == LandMainTaskState::Trade ? PictureOf(1) : ItemRows::IconOf(ToText(row.icon));
}

std::string IslandTasks::NameOf(const LandMainTaskInfo& row) { return Texts::WithSprites(row.taskname); }

const std::vector<ItemReawrdInfo>& IslandTasks::TaskGift() {
    static const std::vector<ItemReawrdInfo> rewards{{1711, 2}, {ItemIds::kCoins, 350}, {3220, 1}, {3230, 1}, {3243, 1}};
    return rewards;
}

std::vector<ItemReawrdInfo> IslandTasks::TaskRewardsLeft() {
    static const int kStamina = ToInt(ItemIds::islandSpark);
    std::vector<ItemReawrdInfo> left;
    auto island = Data().Island();
    if (!island)
        return left;
    std::vector<int> done;
    for (const auto& row : GetCurLandMainTaskInfos()) {
        auto task = UnderWay(*row);
        // Begun just for this look: it isn't put on the island's list, so asking changes nothing.
        // If its item is there already it counts as done, and what follows it is looked at in
        // turn.
        if (!task && Holds(done, row->frontId) && CanBeDone(*row))  // it would have been given next, and may be done already
            task = Begin(*row);
        if (!task || !task->Done())
            continue;
        done.push_back(row->taskid);
        std::ranges::copy_if(Rewards::Read(row->rewardnum), std::back_inserter(left), [](const auto& reward) { return reward.itemId != kStamina; });
    }
    const int all = island->completetasknum + int(done.size());
    // With 8 paid and 2 done but unpaid out of 10, the gift is due although freeCompleteState is
    // still 0. State 1 says the same; with any other state the gift is left out.
    bool justDone = !island->freeCompleteState && all > 0 && all >= CountAll();
    if (justDone || island->freeCompleteState == 1)
        left.insert(left.end(), TaskGift().begin(), TaskGift().end());
    return left;
}

// The two traders

Rec<LandExChangeTaskInfo> IslandTasks::GetLandExchangTaskInfo(int taskId) {
    auto rows = RowsOf(IsolaExcelData::exChangeTaskInfos, &LandExChangeTaskInfo::activityId, Data().Island());
    auto row = First(rows, [=](const auto& info) { return info->taskId == taskId; });
    if (!row)
        return nullptr;
    row = std::make_shared<LandExChangeTaskInfo>(*row);
    row->needitems = Here(row->needitems, Data().IslandId());
    row->rewarditems = Here(row->rewarditems, Data().IslandId());
    return row;
}

static Rec<ItemInfo> ItemOf(int trader) {
    auto row = IslandRows::GetLandActivityConfig(Data().IslandId());
    return row ? ItemRows::GetItemInfoById(ToText(trader == 1 ? row->npc1id : row->npc2id)) : nullptr;
}

std::string IslandTasks::PictureOf(int trader) {
    auto item = ItemOf(trader);
    return item ? "itemIcon/" + item->pic : "";
}

std::string IslandTasks::NameOf(int trader) {
    auto item = ItemOf(trader);
    return item ? Texts::Of(ToInt(item->itemName)) : "";
}

// One of the next step of their chain, by chance; after the last step they stay with its wishes.
void IslandTasks::UpdateNpcTask(int trader) {
    auto island = Data().Island();
    auto rows = RowsOf(IsolaExcelData::exChangeTaskInfos, &LandExChangeTaskInfo::activityId, island);
    std::erase_if(rows, [=](const auto& row) { return row->taskType != trader; });
    // A null island has no rows either, so TaskOf below is never reached without one.
    if (rows.empty())
        return;
    Rec<NpcExchangTask>& task = island->TaskOf(trader);
    if (!task)
        task = std::make_shared<NpcExchangTask>();
    int last = (*std::ranges::max_element(rows, {}, [](const auto& row) { return row->taskIndex; }))->taskIndex;
    // With steps up to 4, step 4 leads to min(5, 4), so another wish of step 4 is drawn.
    int next = std::min(task->sortindex + 1, last);
    std::erase_if(rows, [=](const auto& row) { return row->taskIndex != next; });
    if (rows.empty())
        return;
    task->sortindex = next;
    // Cleared so that UpdateNpcTaskComplete can announce the new wish.
    task->isOpened = false;
    task->taskid = rows[size_t(Random::Range(0, int(rows.size())))]->taskId;
    Data().SaveIsolaStateInfo();
    EventManager::dispatchEvent(EventType::UPDATEFRESHNPCTASKEVENT);
}

// Who still owes something takes nothing new.
bool IslandTasks::UpdateNpcTaskByType(int trader) {
    // Changes nothing, whatever the name says: it is true when the trader's wish can be met with
    // what is there now. Without an island, a task or a row it is false.
    auto island = Data().Island();
    auto task = island ? island->TaskOf(trader) : nullptr;
    auto row = task && task->dropList.empty() ? GetLandExchangTaskInfo(task->taskid) : nullptr;
    return row && std::ranges::all_of(row->GetNeedItems(), [](const auto& need) { return IslandCells::HowMany(ToText(need.itemId)) >= need.itemNum; });
}

void IslandTasks::UpdateNpcTaskComplete() {
    auto island = Data().Island();
    // Trader 1 goes first, and at most one is announced in a call. UpdateNpcTaskByType has to be
    // asked before isOpened is read, since it also rules out a missing task.
    for (int trader : {1, 2})
        if (island && UpdateNpcTaskByType(trader) && !island->TaskOf(trader)->isOpened) {
            EventManager::dispatchEvent(EventType::OPENNPCEXCHANGEEVENT, trader);
            return;
        }
}
