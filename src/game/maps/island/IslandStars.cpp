/*
 * Keeps the stars of a visit and turns them into levels. starNum holds only what is left beyond
 * the current level, since a level's price is taken off when it is reached. During play AddStarNum
 * feeds UpdateLevel, which climbs at most one level a call and is held back by inLevelState; when
 * time is up, ReachLastLevels climbs the rest in one go. StarGift and StarGiftWaits then tell what
 * a level gives and whether it is still to be fetched.
 */
#include "game/maps/island/IslandStars.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/OwnItems.h"
#include "game/net/AdManager.h"
#include "game/ui/Rewards.h"
#include "game/shop/passes/MonthlyPass.h"

// They count for the monthly pass.
static const bool s_pass = MonthlyPass::islandNow.Add([](MonthlyPass::Island& island) {
    auto& islands = IsolaDataCtl::Instance();
    if (Rec<LandActivityInfo> run = islands.IsolaIsOpen() ? islands.Island() : nullptr)
        island = {run->activityId, IslandRows::GetTotalsScore(run->activityId), IsolaDataCtl::SceneOf(*run)};
});

using enum LandActivityState;

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

// The stars are added first so that UpdateLevel can spend them. The save here is needed as well,
// because UpdateLevel returns without saving when no level is reached.
void IslandStars::AddStarNum(int num) {
    Data().isolaStateInfo->starNum += num;
    UpdateLevel();
    Data().SaveIsolaStateInfo();
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
}

void IslandStars::UpdateLevel() {
    IsolaStateInfo& info = *Data().isolaStateInfo;
    auto row = IslandRows::GetLandStarLevelInfo(info.starLevel + 1, Data().IslandId());
    if (Scene::Name() == "MainScene" || Scene::Name() == "ZoomScene" || !row || info.starNum < row->needStar || inLevelState)
        return;
    ++info.starLevel;
    // With 15 stars at level 3 and a price of 12, level 4 begins with 3 stars.
    info.starNum -= row->needStar;
    MonthlyPass::Instance().AddIslandPoints(row->monthlyscore);
    info.enertyispen |= info.starLevel > 6;
    Data().SaveIsolaStateInfo();
    // Set before the event goes out, so that a listener that adds stars can't start another level
    // from inside it.
    inLevelState = true;
    EventManager::dispatchEvent(EventType::LANDLEVELUP, info.starLevel);
    if (Data().IslandId() == 291 && info.starLevel <= 10)
        AdManager::GameBuryingPoint(ToText(200 + info.starLevel));
}

// What an island's stars have won there counts as found, also for whoever never fetched or unloaded it.
static void FindGifts() {
    const IsolaStateInfo& info = *Data().isolaStateInfo;
    for (const auto& row : IslandRows::GetLandStarLevelList(Data().IslandId()))
        for (bool paid : {false, true}) {
            bool won = row->level <= info.starLevel && (!paid || info.isBuy);
            int gift = won ? ToInt(GiftTrack::ForSeason(paid ? row->rewardList2 : row->rewardList1)) : 0;
            if (IslandFinds::IsInTuJianList(gift) && !Holds(info.tempActivityItemList, gift))
                IslandFinds::AddItemActivity(gift, {});
        }
}

// Unlike UpdateLevel this looks at neither the scene nor inLevelState, and sends no LANDLEVELUP.
// With 30 stars and prices of 12 and 15 it climbs two levels and leaves 3.
void IslandStars::ReachLastLevels() {
    IsolaStateInfo& info = *Data().isolaStateInfo;
    for (auto row = IslandRows::GetLandStarLevelInfo(info.starLevel + 1, Data().IslandId()); row && info.starNum >= row->needStar;
         row = IslandRows::GetLandStarLevelInfo(info.starLevel + 1, Data().IslandId())) {
        ++info.starLevel;
        info.starNum -= row->needStar;
        MonthlyPass::Instance().AddIslandPoints(row->monthlyscore);
        // Saved before the gems are given, so that a later call goes on from here and doesn't pay
        // for this level again.
        Data().SaveIsolaStateInfo();
        if (info.starLevel == IsolaStateInfo::kLastLevel)
            Rewards::Give({{ItemIds::kGems, row->addTiLit}});
    }
    FindGifts();
}

// Neither of these two saves; unlike AddStatueRewardId they leave that to the caller.
void IslandStars::AddGetNormalReward(int level) { AddOnce(Data().isolaStateInfo->getStarNoramlReward, level); }
void IslandStars::AddGetBuyReward(int level) { AddOnce(Data().isolaStateInfo->getStarBuyReward, level); }

ItemReawrdInfo IslandStars::StarGift(const LandStarLevelInfo& row, bool paid) {
    constexpr int kWorth = 100, kAnyIsland = 300;
    std::string itemId = GiftTrack::ForSeason(paid ? row.rewardList2 : row.rewardList1);
    int count = ToInt(GiftTrack::ForSeason(paid ? row.rewadListNum2 : row.rewardListNum1));
    // Needed for the test below alone; the gift keeps the id from its row.
    const int like = OwnItems::Moved(ToInt(itemId), Data().IslandId(), OwnItems::home);  // also of an island that only a newer game knows
    bool isLate = IslandRows::IsOfIslands(ToText(like)) && Data().IsLeaving();
    ItemReawrdInfo own = isLate ? ItemReawrdInfo{ItemIds::kCoins, kWorth} : ItemReawrdInfo{ToInt(itemId), count};
    return Replaced::Or({own}, kAnyIsland, row.level, paid).front();
}

bool IslandStars::StarGiftWaits(int level, bool paid) {
    const IsolaStateInfo& info = *Data().isolaStateInfo;
    return level <= info.starLevel && !Holds(paid ? info.getStarBuyReward : info.getStarNoramlReward, level) && (!paid || info.isBuy);
}

// Capped because there may be more stars than the price while a level waits: 15 of 12 would make
// 1.25, and count as a whole level more once it is added to the level. It is 0 after the last
// level, and also where the price is 0 and can't be divided by.
float IslandStars::LevelPart() {
    auto next = IslandRows::GetLandStarLevelInfo(Data().isolaStateInfo->starLevel + 1, Data().IslandId());
    return next && next->needStar ? std::min(float(Data().isolaStateInfo->starNum) / float(next->needStar), 0.99f) : 0;
}

std::string IslandStars::StarsText() {
    auto next = IslandRows::GetLandStarLevelInfo(Data().isolaStateInfo->starLevel + 1, Data().IslandId());
    return next ? ToText(Data().isolaStateInfo->starNum) + "/" + ToText(next->needStar) : Texts::Of(Texts::complete);
}

// A second call replaces the offer and starts its time again.
void IslandStars::InitLandSellInfo() {
    auto info = std::make_shared<LandSellInfo>();
    info->activityId = Data().IslandId();
    info->startTime = Clock::Now();
    info->sellInfo = IslandRows::GetLandActivitySellInfo(info->activityId, Data().isolaStateInfo->starLevel);
    Data().isolaStateInfo->landSellInfo = info;
    Data().SaveIsolaStateInfo();
}

void IslandStars::AddStatueRewardId() {
    AddOnce(Data().isolaStateInfo->statueRewardIdList, Data().IslandId());
    Data().SaveIsolaStateInfo();
}
