/*
 * Draws the tasks of a calendar week, counts progress on them through a hook, and opens five gifts
 * as the points of claimed tasks add up. A new day leads to BeginWeek, which settles the old week,
 * empties the list and calls InitWeeklyList. That one draws only into an empty list, so the
 * emptying has to come first. What lasts is kept in the saved weeklyStateInfo, whose lastFreshTime
 * tells which week the list belongs to.
 */
#include "game/life/tasks/WeeklyTaskModel.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/Seasons.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/TaskRows.h"
#include "game/land/RedworkerTip.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Rewards.h"

static const bool s_model = Models::Add<WeeklyTaskModel>();

// Brings a loaded record to five gifts, since the code below indexes these lists by gift. Marks
// that are missing become 0, not taken. Ids and amounts are replaced together even if just one
// list has the wrong length, so that no id is paired with an amount from another set.
void WeeklyStateInfo::AfterLoad() {
    WeeklyStateInfo usual;
    rewards.resize(gifts);
    if (weeklyRewards.size() != gifts || weeklyRewardNum.size() != gifts) {
        weeklyRewards = usual.weeklyRewards;
        weeklyRewardNum = usual.weeklyRewardNum;
    }
}

// The hooks keep a bare this. That holds because the constructor is private and the one object is
// the static in Instance().
WeeklyTaskModel::WeeklyTaskModel() : Goals(EventType::UpDateWeeklyTaskEvent) {
    Hooks::weeklyTask.Add([this](int id, int num) { Count(id, num); });
    Hooks::newDay.Add([this] { BeginWeek(); });
}

WeeklyTaskModel& WeeklyTaskModel::Instance() {
    static WeeklyTaskModel model;
    return model;
}

// It compares with its own last draw: a week may have passed since the player was here. What was earned in the last one and not
// claimed comes by itself.
void WeeklyTaskModel::BeginWeek() {
    constexpr int64_t kWeek = 7 * 86400;
    int64_t drawn = weeklyStateInfo->lastFreshTime;
    if (TimeUtil::IsSameWeek(Clock::Now(), drawn) || CommonUtils::IsPutBack(drawn, kWeek))
        return;
    // Both have to come before the list is cleared: Points() adds up the claimed tasks in it, and
    // with an empty list no gift could be reached.
    std::vector<ItemReawrdInfo> rest = TakeRest();
    for (int gift = 0; gift < WeeklyStateInfo::gifts; ++gift)
        if (TakeGift(gift))
            rest.push_back(GiftOf(gift));
    weeklyStateInfo->m_weeklyTaskList.clear();
    Save();
    if (!rest.empty())
        Rewards::Give(rest);
    // While the tasks aren't open yet this draws nothing and leaves lastFreshTime as it was, so a
    // later call can still draw.
    InitWeeklyList();
}

// Today is one of them.
static int DaysLeft() {
    // With weeks that begin on Monday, a Saturday gives 2: one day on is still the same week, two
    // days on is not.
    int days = 1;
    while (TimeUtil::IsSameWeek(Clock::Now(), Clock::Now() + days * Clock::kDay))
        ++days;
    return days;
}

// Who comes in the middle of a week isn't asked for more days than it still has.
static void FitIntoWeek(WeeklyTaskInfo& task) {
    constexpr int kWholeDays = 3;
    // On a Saturday a task that asks for 5 days asks for 2. One that asks for fewer than are left
    // stays as it is.
    if (task.taskId == kWholeDays)
        task.needNum = std::min(task.needNum, DaysLeft());
}

void WeeklyTaskModel::InitWeeklyList() {
    // A list that has tasks is never drawn over, so this can be called again at any time within
    // the week.
    if (!Open() || !Tasks().empty())
        return;
    WeeklyStateInfo& week = *weeklyStateInfo;
    week.m_weeklyTaskList =
        Draw(TaskRows::weeklyTaskList(), GameData::Instance().playInfo->playerLevel);
    for (const auto& task : week.m_weeklyTaskList)
        FitIntoWeek(*task);
    week.pointNum = 0;
    // The marks of the last week go here, after BeginWeek has looked at them.
    week.rewards.assign(WeeklyStateInfo::gifts, 0);
    ChooseGifts();
    week.lastFreshTime = Clock::Now();
    if (!Tasks().empty())
        Announce();
}

// The last two belong to the season.
void WeeklyTaskModel::ChooseGifts() {
    // Only the ids change; the amounts stay those in weeklyRewardNum. As this runs with the draw,
    // the two gifts stay the same until the next one, even if the season changes in between.
    weeklyStateInfo->weeklyRewards[3] = ToText(Seasons::Chest());
    weeklyStateInfo->weeklyRewards[4] = PlayerView::Now().seasonStage() == 0 ? ItemIds::redWorker : "3180";
}

int WeeklyTaskModel::PointsOf(const Goal& goal) { return static_cast<const WeeklyTaskInfo&>(goal).rewardPoint; }

// Added up anew from the list each time, not read from pointNum. A task that is done but not
// claimed counts nothing. Two claimed tasks of 20 points make 40, enough for gift 0; gift 4 needs
// 200.
int WeeklyTaskModel::Points() const {
    int points = 0;
    for (const auto& task : weeklyStateInfo->m_weeklyTaskList)
        if (task->isReward == Goal::Claimed)
            points += task->rewardPoint;
    return points;
}

ItemReawrdInfo WeeklyTaskModel::GiftOf(int gift) const {
    constexpr int kTrack = 999;
    const WeeklyStateInfo& week = *weeklyStateInfo;
    // The gifts are counted from 0 here but asked for from 1, so gift 0 goes as 1.
    return Replaced::Or({{ToInt(week.weeklyRewards[size_t(gift)]), week.weeklyRewardNum[size_t(gift)]}}, kTrack, gift + 1).front();
}

bool WeeklyTaskModel::TakeGift(int gift) {
    int& taken = weeklyStateInfo->rewards.at(size_t(gift));
    if (taken || Points() < WeeklyStateInfo::pointsOf(gift))
        return false;
    // Marked before the caller hands anything over, so a second call gets false and the gift can't
    // come twice.
    taken = 1;
    Save();
    return true;
}

Goals::List WeeklyTaskModel::Tasks() const {
    return {weeklyStateInfo->m_weeklyTaskList.begin(), weeklyStateInfo->m_weeklyTaskList.end()};
}

bool WeeklyTaskModel::Open() const { return GameData::Instance().playInfo->FunIsOpen(PlayInfo::Tasks); }

int WeeklyTaskModel::ActionOf(const Goal& goal) const { return static_cast<const WeeklyTaskInfo&>(goal).taskId; }

int WeeklyTaskModel::TextOf(const Goal& goal) const { return ToInt(static_cast<const WeeklyTaskInfo&>(goal).desc); }

// To him, after the page that tells what he does
static Way ToRedWorker() {
    Way worker = Way::RedWorker();
    // The worker is captured by copy, because these functions live on in the table of Places()
    // long after this one has returned.
    return {worker.exists, [=] { DialogManager::Open<RedworkerTip>("redworkerTip")->closed = worker.lead; }};
}

// It stands on a page that the shop doesn't open by itself.
static Way ToGemChest() {
    constexpr int kSpecials = 3;
    return {Way::Shop().exists, [=] { DialogManager::Call("OpenShopDialg", kSpecials); }};
}

const std::map<int, Ways>& WeeklyTaskModel::Places() const {
    // Built once, at the first call, while the functions inside each way are asked anew whenever
    // somebody needs one. The order within an entry counts, as the first open way is taken: 20
    // tries something to pick up, then a merge, then felling.
    static const std::map<int, Ways> kPlaces{
        {1, {Way::LuckyCards()}},
        {2, {ToGemChest()}},
        {3, {Way::Button("goals/dailyTask")}},
        {4, {Way::Kind(ItemInfo::Workshop)}},
        {5, {Way::Statue()}},
        {7, {Way::Shop()}},
        {8, {Way::ZooGifts()}},
        {9, {Way::Sun()}},
        {10, {Way::Zoo()}},
        {11, {Way::Customer(), Way::Orders()}},
        {12, {Way::Shop()}},
        {13, {Way::Dialog("MergeDialog")}},
        {14, {Way::Mergeable(), Way::Kind(ItemInfo::Felling)}},
        {15, {Way::Work()}},
        {16, {Way::Harvest()}},
        {17, {ToRedWorker()}},
        {18, {Way::Shop()}},
        {19, {Way::Work()}},
        {20, {Way::Pickup(FamilyIds::coins), Way::Mergeable(), Way::Kind(ItemInfo::Felling)}},
        {21, Way::ToChests()},
        {22, Way::ToMore(ItemRows::GetComposeChain(ItemIds::coinChip))},
        {23, Way::ToMore(ItemRows::GetComposeChain(ItemIds::smallestOrb))},
    };
    return kPlaces;
}
