/*
 * Keeps a record for each frog and snail: where it stands, when its wait began and which meal it
 * has ready. A meal is drawn once and stays until UpdateInfo clears it and starts the next day's
 * wait. The list is saved after each of these changes.
 */
#include "game/life/people/LastFrogModel.h"

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Weighted.h"
#include "game/life/people/OrderRewardModel.h"

static const bool s_model = Models::Add<LastFrogModel>();

int64_t LastFrogInfo::GetLeftTime() { return Clock::kDay - Clock::Since(startTime); }

const std::string& LastFrogInfo::GetChangeId() {
    if (!changeId.empty())
        return changeId;
    auto meals = LastFrogModel::MealsOf(itemId);
    // The weights are in the order of the meals, so the place picked fits both.
    std::vector<int> weights;
    for (const auto& meal : meals)
        weights.push_back(meal->weigth);
    if (!meals.empty())
        changeId = meals[size_t(Weighted::PickPlace(weights))]->itemId;
    LastFrogModel::Instance().lastFrogList.Save();
    return changeId;
}

void LastFrogInfo::UpdateInfo() {
    startTime = Clock::Now();
    ++changTimes;
    changeId.clear();
    LastFrogModel::Instance().lastFrogList.Save();
}

LastFrogModel& LastFrogModel::Instance() {
    static LastFrogModel model;
    return model;
}

Rec<LastFrogInfo> LastFrogModel::GetLastFrogInfo(const std::string& itemId, const std::string& localPos) {
    // A new record starts with its day already over: the time left is -3600, so the first meal is
    // ready at once.
    constexpr int kAnHourAgo = Clock::kDay + 3600;
    auto known = First(lastFrogList, [&](const auto& info) { return info->localPos == localPos && info->itemId == itemId; });
    if (known)
        return known;
    auto info = std::make_shared<LastFrogInfo>(
        LastFrogInfo{.itemId = itemId, .localPos = localPos, .startTime = Clock::Now() - kAnHourAgo});
    lastFrogList.push_back(info);
    lastFrogList.Save();
    return info;
}

void LastFrogModel::RemoveLastFrogInfo(const Rec<LastFrogInfo>& info) {
    std::erase(lastFrogList, info);
    lastFrogList.Save();
}

std::vector<Rec<SpecialOrderInfo>> LastFrogModel::MealsOf(const std::string& itemId) {
    auto meals = OrderRewardModel::SpecialOrders();
    // The snail goes without the first meal and others without the last. Of eight, it has 2 to 8
    // and a frog 1 to 7.
    if (!meals.empty())
        meals.erase(itemId == ItemIds::snail ? meals.begin() : meals.end() - 1);
    return meals;
}
