/*
 * Runs the tasks of the day and the row of chests on top of Goals, with both kept in the saved
 * dailyStateInfo. A new day pays what was earned, empties the list and draws another. Actions
 * arrive through the dailyTask hook and move the tasks on; when none is running any more, Changed
 * unlocks a chest. TakeChest merely marks a chest as taken, so its caller has to hand over the
 * item.
 */
#include "game/life/tasks/DailyTaskModel.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/TaskRows.h"
#include "game/net/AdManager.h"
#include "game/ui/Rewards.h"

static const bool s_model = Models::Add<DailyTaskModel>();

// Brings a loaded save back into the ranges that the code indexes by: rewardDay from 0 to 7, seven
// chest states with added ones Locked, and a full set of gifts. A gift list of another length is
// replaced as a whole.
void DailyStateInfo::AfterLoad() {
    rewardDay = std::clamp(rewardDay, 0, chests);
    rewards.resize(chests);
    std::vector<std::string> usual = DailyStateInfo().dailyRewards;
    if (dailyRewards.size() != usual.size())
        dailyRewards = usual;
}

DailyTaskModel::DailyTaskModel() : Goals(EventType::UpDateDailyTaskEvent) {
    Hooks::dailyTask.Add([this](int id, int num) { Count(id, num); });
    Hooks::newDay.Add(Heard::Late, [this] { BeginDay(); });  // what yesterday still gives counts for the new week
}

DailyTaskModel& DailyTaskModel::Instance() {
    static DailyTaskModel model;
    return model;
}

// After the seventh chest the row starts again. What hasn't been claimed by then comes by itself.
void DailyTaskModel::BeginDay() {
    // Has to come before the list is cleared, because it reads the finished tasks from it.
    std::vector<ItemReawrdInfo> rest = TakeRest();
    dailyStateInfo->m_dailyTaskList.clear();
    // Only a full row is reset. With four chests unlocked, an unclaimed one simply stays for
    // another day.
    if (dailyStateInfo->rewardDay >= DailyStateInfo::chests) {
        for (int day = 0; day < DailyStateInfo::chests; ++day)
            if (dailyStateInfo->rewards[size_t(day)] == DailyStateInfo::Claimable)
                rest.push_back(GiftOf(day));
        dailyStateInfo->rewardDay = 0;
        dailyStateInfo->rewards.assign(DailyStateInfo::chests, DailyStateInfo::Locked);
    }
    Save();
    if (!rest.empty())
        Rewards::Give(rest);
    // Draws only because the list was cleared above; while it holds tasks, this call does nothing.
    InitDailyList();
}

void DailyTaskModel::InitDailyList() {
    if (!Open() || !Tasks().empty())
        return;
    dailyStateInfo->_taskAllComplete = false;
    dailyStateInfo->m_dailyTaskList =
        Draw(TaskRows::dailyTaskList(), GameData::Instance().playInfo->playerLevel);
    // An empty draw must not be announced: with no task running, Changed would take the day for
    // complete and unlock a chest. The next call tries again.
    isNew = !Tasks().empty();
    if (isNew)
        Announce();
}

// The day's last task brings the next chest, and counts for the week.
void DailyTaskModel::Changed() {
    DailyStateInfo& state = *dailyStateInfo;
    if (state._taskAllComplete || !DailyTaskAllComplete())
        return;
    // Later announcements of the same day, such as those from claims, stop at this flag, so a day
    // brings one chest and counts once for the week.
    state._taskAllComplete = true;
    // With two chests unlocked, index 2 becomes Claimable and rewardDay goes to 3.
    if (state.rewardDay < DailyStateInfo::chests)
        state.rewards[size_t(state.rewardDay++)] = DailyStateInfo::Claimable;
    AdManager::GameBuryingPoint("954");
    Hooks::weeklyTask(3, 1);
    Hooks::monthlyPassTask(6, 1);
}

void DailyTaskModel::Claimed(const Goal& goal) {
    AdManager::Report("dailyTask_receive_award", {{"id", ToText(ActionOf(goal))}});
}

// Finishing the day has already moved rewardDay on, so one is taken off: index 2 is current before
// the last task, and still is when rewardDay has become 3.
int DailyTaskModel::CurrentChest() const {
    return dailyStateInfo->rewardDay - (dailyStateInfo->_taskAllComplete ? 1 : 0);
}

// Chests count from 0 and the track's days from 1, so chest 0 asks for day 1.
ItemReawrdInfo DailyTaskModel::GiftOf(int day) const {
    constexpr int kTrack = 998;
    return Replaced::Or({{ToInt(dailyStateInfo->dailyRewards[size_t(day)]), 1}}, kTrack, day + 1).front();
}

// A day outside the row throws at at(). The state changes before the news goes out, so listeners
// no longer count this chest.
std::string DailyTaskModel::TakeChest(int day) {
    int& chest = dailyStateInfo->rewards.at(size_t(day));
    if (chest != DailyStateInfo::Claimable)
        return "";
    chest = DailyStateInfo::Taken;
    AdManager::GameBuryingPoint("955");
    Announce();
    return ToText(GiftOf(day).itemId);
}

int DailyTaskModel::GetRewardNum() const {
    return Goals::GetRewardNum() + int(std::ranges::count(dailyStateInfo->rewards, int(DailyStateInfo::Claimable)));
}

// Goals writes progress and states through these handles, so they must refer to the saved rows and
// not to clones.
Goals::List DailyTaskModel::Tasks() const {
    return {dailyStateInfo->m_dailyTaskList.begin(), dailyStateInfo->m_dailyTaskList.end()};
}

bool DailyTaskModel::Open() const { return GameData::Instance().playInfo->FunIsOpen(PlayInfo::Tasks); }

// The cast holds only for goals from this list, whose rows are DailyTaskInfo.
int DailyTaskModel::ActionOf(const Goal& goal) const { return static_cast<const DailyTaskInfo&>(goal).taskId; }

int DailyTaskModel::TextOf(const Goal& goal) const { return ToInt(static_cast<const DailyTaskInfo&>(goal).desc); }

// Keyed by taskId. A task without an entry here can't be drawn, as CanBeDone rejects it. The map
// is static because callers compare iterators from separate calls, which must belong to one map.
const std::map<int, Ways>& DailyTaskModel::Places() const {
    static const std::map<int, Ways> kPlaces{
        {1, {Way::Mergeable(), Way::Kind(ItemInfo::Felling)}},
        {2, {Way::Dialog("MergeDialog")}},
        {3, {Way::Shop()}},
        {4, Way::ToChests()},
        {5, {Way::Pickup(FamilyIds::coins), Way::Mergeable(), Way::Kind(ItemInfo::Felling)}},
        {6, {Way::Customer(), Way::Orders()}},
        {7, {Way::Harvest()}},
        {8, {Way::Work()}},
        {9, {Way::Work()}},
        {10, {Way::Shop()}},
        {11, {Way::Shop()}},
        {12, Way::ToMore(ItemRows::GetComposeChain(ItemIds::smallestOrb))},
        {13, {Way::Kind(ItemInfo::Workshop)}},
        {14, {Way::Work(), Way::Kind(ItemInfo::Workshop)}},
        {15, {Way::Sun()}},
        {16, {Way::Statue()}},
        {17, {Way::Zoo()}},
        {18, {Way::ZooGifts()}},
    };
    return kPlaces;
}
