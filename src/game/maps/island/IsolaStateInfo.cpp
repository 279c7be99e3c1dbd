/*
 * Holds the rules for what is saved about the islands: which run counts, how far its rewards are
 * taken, its stamina and its shop. Changes of stamina go through the Stamina that TiLi() makes,
 * which works on the saved fields themselves, and TellOfFull reports when the limit is crossed.
 * BeforeSave and AfterLoad belong together: one lays the data out for saving, the other rebuilds
 * it and brings odd values back into range.
 */
#include "game/maps/island/IsolaStateInfo.h"

#include <algorithm>
#include <tuple>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"

constexpr int kMostTili = 75;

// Zero or less once the rest is over.
int64_t TiLiItemInfo::GetLeftTime() { return kRest - Clock::Since(lastcollecttime); }

// A run that is an island goes before the one that stays. An activityId of 0 means that there is
// none, and the result may be null.
Rec<LandActivityInfo> IsolaStateInfo::GetLandActivityInfo() const {
    if (landActivityInfo && landActivityInfo->IsIsland())
        return landActivityInfo;
    return fixedLandInfo && fixedLandInfo->activityId ? fixedLandInfo : nullptr;
}

// The island that stays is open from the first moment until all that it has to give is taken.
LandActivityState IsolaStateInfo::StateOf(const LandActivityInfo& run) const {
    using enum LandActivityState;
    if (run.isColse)
        return CLOSE;
    // A gameTime of 0 means that the run has no end by the clock.
    if (!run.gameTime)
        return TrackIsDone() ? END : OPEN;
    // Opened at 1000 with a gameTime of 500, it is open at 1499 and has ended at 1500.
    int64_t since = Clock::Now() - run.openTime;
    if (since < 0)  // whoever takes part already has put the clock back
        return IsJoined(run) ? OPEN : NOOPEN;
    return since < run.gameTime ? OPEN : END;
}

// The bought rewards count only if isBuy is set. At level 0 there is nothing to take, so the
// answer is true.
bool IsolaStateInfo::AllRewardHasGet() const {
    for (int level = 1; level <= std::min(starLevel, kLastLevel); ++level)
        if (!Holds(getStarNoramlReward, level) || (isBuy && !Holds(getStarBuyReward, level)))
            return false;
    return true;
}

// Takes what isn't complete first, then what was opened least often, then the lowest number;
// openTime is a count here. Two new ids 701 and 702 come in turn: 701, 702, 701. There has to be
// at least one id or an earlier record.
int IsolaStateInfo::GetOpenIdByOpenTime(const std::vector<int>& ids) {
    for (int id : ids)
        if (!First(openTimeInfos, [=](const auto& info) { return info->openId == id; })) {
            openTimeInfos.push_back(std::make_shared<LandOpenTimeInfo>());
            openTimeInfos.back()->openId = id;
        }
    std::ranges::sort(openTimeInfos, {}, [](const auto& info) { return std::tuple(info->iscomplete, info->openTime, info->openId); });
    ++openTimeInfos.front()->openTime;
    return openTimeInfos.front()->openId;
}

// A pet of the islands makes room for more.
int IsolaStateInfo::GetIsolaMaxTili() const { return kMostTili + int(Hooks::petBuff(12028)); }

// Another makes it come faster.
Stamina IsolaStateInfo::TiLi() {
    // A buff of 0.25 would turn 100 seconds into 80. However large it is, a second remains.
    int seconds = std::max(1, int(float(GameData::kTiLiSeconds) / (1 + Hooks::petBuff(12023))));
    return {tiLiNum, recoverTiLiTime, GetIsolaMaxTili(), seconds};
}

// Tells of a crossing in either direction, not of each change: with room for 75, going from 74 to
// 76 or from 75 to 74 is told, from 76 to 80 is not.
void IsolaStateInfo::TellOfFull(bool wasFull) const {
    if (wasFull != (tiLiNum >= GetIsolaMaxTili()))
        EventManager::dispatchEvent(EventType::RECOVERTILIEVENT, tiLiNum);
}

void IsolaStateInfo::AddTili(int points) {
    Stamina stamina = TiLi();
    bool wasFull = stamina.IsFull();
    stamina.Add(points);
    // Bought points can't be more than there are. If 10 were bought and 5 are left, those 5 count
    // as bought: what has grown is used up first.
    boughtTili = std::min(boughtTili, tiLiNum);
    TellOfFull(wasFull);
}

void IsolaStateInfo::AddBoughtTili(int points) {
    AddTili(points);
    boughtTili += points;
}

int IsolaStateInfo::RecoverTili() {
    Stamina::EndHelp();
    return RecoverTili(Clock::Now());
}

// It grows as long as its island is there.
int IsolaStateInfo::RecoverTili(int64_t until) {
    // An island open from 1000 for 500 gives nothing after 1500, even if this is asked at 2000.
    if (auto island = GetLandActivityInfo(); island && island->gameTime)
        until = std::min(until, island->openTime + island->gameTime);
    Stamina stamina = TiLi();
    bool wasFull = stamina.IsFull();
    int points = stamina.Recover(until);
    TellOfFull(wasFull);
    return points;
}

bool IsolaStateInfo::CountTiLiEnough() {
    auto island = GetLandActivityInfo();
    return island && !island->isColse && UntilTiliIsFull() == 0;
}

bool IsolaStateInfo::IsCanPlayBuildVideo() { return Clock::Since(cdStartTime) >= playCdTime; }

// The first pack of the island that stays costs nothing.
std::vector<Rec<BuyTiLiInfo>>& IsolaStateInfo::GetBuyTiLiList() {
    // Filled on first use. The order has to match kCells in AfterLoad, which otherwise empties the
    // list after each load.
    if (buyTiLiList.empty()) {
        auto island = GetLandActivityInfo();
        bool stays = !island || island->activityId == LandActivityInfo::kPermanent;
        auto add = [&](BuyTiLiInfo cell) {
            cell.getState = BuyTiLiInfo::Ready;
            buyTiLiList.push_back(std::make_shared<BuyTiLiInfo>(cell));
        };
        add({.type = BuyTiLiInfo::Pack, .isOpen = true, .buyTime = stays ? 0 : 1});
        add({.type = BuyTiLiInfo::LeftCoins});
        add({.type = BuyTiLiInfo::Video, .isOpen = true, .isfreeTime = true});
    }
    return buyTiLiList;
}

void IsolaStateInfo::BeforeSave() {
    // A count below 0 is a sign to AfterLoad that it has to be worked out, so none may be saved.
    boughtTili = std::max(0, boughtTili);
    buyShopTimeKeys.clear();
    buyShopTimeValues.clear();
    for (const auto& [key, count] : materialShopBuyTimeDic) {
        buyShopTimeKeys.push_back(key);
        buyShopTimeValues.push_back(count);
    }
}

void IsolaStateInfo::AfterLoad() {
    starLevel = std::clamp(starLevel, 0, kLastLevel);
    starNum = std::max(0, starNum);
    // Without a count, what lies above the usual limit is taken as bought: 90 points give 15. With
    // 40 points this gives -35, which the next step raises to 0.
    if (boughtTili < 0)
        boughtTili = tiLiNum - kMostTili;  // so much doesn't grow by itself
    boughtTili = std::clamp(boughtTili, 0, std::max(0, tiLiNum));
    for (const auto& run : {fixedLandInfo, landActivityInfo})
        if (run && (run->activityId < 0 || run->activityId > LandActivityInfo::kNone))
            run->activityId = 0;  // no island has such a number
    // Comes after the numbers were checked, so that one that was set to 0 stays without an island.
    if (fixedLandInfo && fixedLandInfo->activityId)
        fixedLandInfo->activityId = LandActivityInfo::kPermanent;
    // With a gameTime of 0, StateOf would take this run for one without an end.
    if (landActivityInfo && landActivityInfo->IsIsland() && landActivityInfo->gameTime < 1)
        landActivityInfo->gameTime = 3 * Clock::kDay;  // only the one that stays has no end
    static constexpr int kCells[] = {BuyTiLiInfo::Pack, BuyTiLiInfo::LeftCoins, BuyTiLiInfo::Video};
    if (!std::ranges::equal(buyTiLiList, kCells, {}, [](const auto& cell) { return cell->type; }))
        buyTiLiList.clear();  // it is filled when it is asked for
    // The lists are read in pairs up to the end of the shorter one, and of equal keys the first
    // counts.
    materialShopBuyTimeDic.Clear();
    for (size_t i = 0; i < std::min(buyShopTimeKeys.size(), buyShopTimeValues.size()); ++i)
        if (!materialShopBuyTimeDic.Has(buyShopTimeKeys[i]))
            materialShopBuyTimeDic[buyShopTimeKeys[i]] = buyShopTimeValues[i];
}
