/*
 * Starts, closes and pays out the visits to islands, and keeps the saved state, the board's cells
 * and some Store entries in step while doing so. UpdateLandIsOpen tries the calendar's events in
 * order; the first that fits goes through OpenFromCalendar to BeginRun, which swaps in a fresh
 * state. EndRun counts what is owed, lets CloseRun wipe state and board, and pays last. The island
 * that stays is made apart from these, by InitFixLandInfo, and has to be closed before one from
 * the calendar can open.
 */
#include "game/maps/island/IslandRuns.h"

#include <algorithm>
#include <array>
#include <map>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/data/Store.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/Calendar.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandPrize.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/net/NetManager.h"
#include "game/shop/passes/MonthlyPass.h"
#include "game/ui/Rewards.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }
// BeginRun and CloseRun replace the whole object, so a reference taken before them still means the
// old state. Take a new one afterwards.
static IsolaStateInfo& Info() { return *Data().isolaStateInfo; }

namespace {
constexpr int kRotation = 500;

// In the calendar, in the order in which they are looked at.
constexpr int kIslands[] = {300, 291, 301, 302, 303, 305, 306, 307, 308, 309, 310, 311, 401, 402, 403, 404, 405, 406, 407, 500,
                            601, 602, 603, 604, 605, 606, 607, 608, 609, 610, 611, 612, 613, 614, 701, 702, 703, 704, 705, 706,
                            707, 708, 709, 710, 711, 712, 713, 714, 715, 716, 717, 718, 719, 720, 721, 722, 723, 724, 725, 726,
                            728, 741, 742, 743, 744};
// Event 500 is no island itself: BeginRun puts one of these in its place.
const std::vector<int> kTakeTurns = {501, 502, 503, 504, 505, 506, 507, 508, 509, 510, 511, 512, 513, 514};

bool IsWide(int event) { return event >= 700 && event < 800; }

int KindOf(int event) {
    if (event == kRotation)
        return LandActivityInfo::Costumes;
    if (IsWide(event))
        return LandActivityInfo::Wide;
    return event >= 600 ? LandActivityInfo::Trades : LandActivityInfo::Stars;
}
}

// What outlives a visit
static Rec<IsolaStateInfo> Fresh(const IsolaStateInfo& old) {
    // What isn't copied below starts at its default, among it landActivityInfo, tiLiNum and
    // boughtTili. A new field that has to survive a visit must be added here.
    auto fresh = std::make_shared<IsolaStateInfo>();
    fresh->activityItemList = old.activityItemList;
    fresh->getRewardItemList = old.getRewardItemList;
    fresh->openActivityIds = old.openActivityIds;
    fresh->fixedLandInfo = old.fixedLandInfo;
    fresh->openTimeInfos = old.openTimeInfos;
    fresh->extendTili = old.extendTili;
    return fresh;
}

static void ClearBoard() {
    GameMapInfoManager& board = GlobalManager::isolaMapCtl();
    board.ClearIdleList();
    board.m_openDic.Dict::Clear();
    board.m_openDic.Save();
}

static void BeginRun(int event, int64_t start) {
    Data().isolaStateInfo = Fresh(Info());
    IsolaStateInfo& info = Info();
    auto run = std::make_shared<LandActivityInfo>();
    // The kind and the length below go by the event, not by this id. Event 500 may become island
    // 501, and KindOf(501) would say Stars instead of Costumes.
    run->activityId = event == kRotation ? info.GetOpenIdByOpenTime(kTakeTurns) : event;
    run->typindex = KindOf(event);
    run->gameTime = IsWide(event) ? 4 * Clock::kDay : 3 * Clock::kDay;
    run->openTime = start;
    const IslandPrize prize(run->activityId);
    // Noted at the start of the run, for the island just chosen. A prize without a picture doesn't
    // count as had.
    run->hadPrize = prize.isOwned && !prize.picture.empty();
    info.landActivityInfo = run;
    info.tiLiShopIsOpen = run->activityId != LandActivityInfo::kPermanent;
    AddOnce(info.openActivityIds, run->activityId);
    Data().SaveIsolaStateInfo();
    ClearBoard();
    Store::SetInt("landTiliBagTime", 0);
    Store::SetText("landTiliBagType", "");
    // Sent last, so that listeners find the new run saved and the board empty.
    EventManager::dispatchEvent(EventType::LANDACTIVITYOPEN);
}

// One that begins within a day is made ahead; one that has less than a day left no longer comes.
static bool OpenFromCalendar(int event) {
    auto entry = Calendar::Find(event);
    if (!entry)
        return false;
    // Has to agree with the gameTime that BeginRun sets.
    int64_t length = IsWide(event) ? 4 * Clock::kDay : 3 * Clock::kDay;
    for (int64_t start : Calendar::Starts(*entry)) {
        // Positive before the start, negative after it. With a length of three days, a start 20
        // hours ahead or 47 hours ago will do, but one 49 hours ago won't, as only 23 hours are
        // left.
        int64_t ahead = start - Clock::Now();
        if (ahead && ahead < Clock::kDay && -ahead < length - Clock::kDay) {
            BeginRun(event, start);
            return true;
        }
    }
    return false;
}

// One that is further off was made while the device's clock was ahead. It holds up nobody, unless the player takes part.
static bool IsOn(const LandActivityInfo& run) {
    // The run's gameTime isn't looked at here: a run that is over but not yet closed still keeps
    // the next one from coming.
    return run.IsIsland() && !run.isColse && (Info().IsJoined(run) || run.openTime - Clock::Now() <= Clock::kDay);
}

// The first islands come when the player has left the one that stays.
void IslandRuns::UpdateLandIsOpen() {
    const IsolaStateInfo& info = Info();
    if (GameData::Instance().playInfo->playerLevel <= 8 || !info.fixedLandInfo || !info.fixedLandInfo->isColse)
        return;
    if (info.landActivityInfo && IsOn(*info.landActivityInfo))
        return;
    // Stops at the first that opens, so there is one run at a time. It also has to stop because
    // BeginRun has replaced the state that info refers to.
    for (int event : kIslands)
        if (OpenFromCalendar(event))
            return;
}

void IslandRuns::InitFixLandInfo() {
    // Makes further calls harmless: an island that exists keeps its openTime and its closed mark.
    if (Info().fixedLandInfo && Info().fixedLandInfo->activityId)
        return;
    auto run = std::make_shared<LandActivityInfo>();
    run->activityId = LandActivityInfo::kPermanent;
    run->typindex = LandActivityInfo::Wide;
    run->openTime = Clock::Now();
    Info().fixedLandInfo = run;
    AddOnce(Info().openActivityIds, run->activityId);
    Data().SaveIsolaStateInfo();
    NetManager::UpGameDataToServer({}, true);
}

// All that is left there, by item: what lies on the cells, and what found no room on them.
static std::map<std::string, int> AllLeft(const IsolaStateInfo& info) {
    std::map<std::string, int> left;
    auto count = [&left](const std::vector<std::string>& items) {
        for (const std::string& item : items)
            ++left[item];
    };
    // Takes the list to count as a pointer to member, so that one loop serves records of different
    // types. Empty records are skipped.
    auto owed = [&](const auto& records, auto items) {
        for (const auto& record : records)
            if (record)
                count((*record).*items);
    };
    for (const auto& [place, cell] : GlobalManager::isolaMapCtl().m_openDic)
        ++left[cell->itemId];
    owed(info.felledStateList, &IsolaFelledStateInfo::dropList);
    owed(info.boxList, &BoxStateInfo::dropList);
    owed(info.tiLiItemInfos, &TiLiItemInfo::dropList);
    owed(info.dropInfoList, &IsolaDropInfo::dropItemList);
    owed(info.feijiList, &FeiJiInfo::itemList);
    if (auto island = info.GetLandActivityInfo()) {
        owed(std::array{island->npconetask, island->npctwotask}, &NpcExchangTask::dropList);
        owed(island->landnpcinfos, &LandNpcInfo::dropList);
        count(island->basedrops);
    }
    return left;
}

static void CloseRun() {
    IslandPrize::Give(Data().IslandId());
    MonthlyPass::Instance().ForgetIsland();
    // UpdateLandIsOpen lets islands from the calendar come only once fixedLandInfo bears this
    // mark.
    Data().Island()->isColse = true;
    auto fresh = Fresh(Info());
    // Info() is still the old state here. With 50 in tiLiNum, 20 of them bought, 50 are carried
    // over if all items were found, else 20.
    fresh->extendTili += IslandFinds::AllItemIsComplete() ? Info().tiLiNum : Info().boughtTili;
    Data().isolaStateInfo = fresh;
    Data().SaveIsolaStateInfo();
    ClearBoard();
    Store::Delete("landmainfrontid");
}

std::pair<int, int> IslandRuns::EndRun() {
    if (Data().State() != LandActivityState::END)
        return {};
    // This and the gifts below are gathered before CloseRun, which empties the board and the state
    // they are counted from.
    auto [coins, gems] = CountEndReward();
    std::vector<ItemReawrdInfo> rest = IslandTasks::TaskRewardsLeft();
    for (const auto& row : IslandRows::GetLandStarLevelList(Data().IslandId()))
        for (bool paid : {false, true})
            if (IslandStars::StarGiftWaits(row->level, paid))
                rest.push_back(IslandStars::StarGift(*row, paid));
    if (int wildcards = AllLeft(Info())[ItemIds::wildcard])  // they help on every map, and are worth too much to end with an island
        rest.push_back({ItemIds::kWildcard, wildcards});
    CloseRun();
    Rewards::Grant({{ItemIds::kCoins, coins}, {ItemIds::kGems, gems}});
    Rewards::Give(rest);
    EventManager::dispatchEvent(EventType::LANDACTIVITYISEND);
    return {coins, gems};
}

std::pair<int, int> IslandRuns::CountEndReward() {
    struct Worth {
        const char* itemId;
        float each;
    };
    static constexpr Worth kCoins[] = {{"1959", 0.34f}, {"1960", 1}, {"1970", 3}, {"1980", 10}, {"1990", 30}, {"2000", 90}, {"2010", 120}};
    static constexpr Worth kGems[] = {{"2019", 0.34f}, {"2020", 1}, {"2030", 3}, {"2040", 10}, {"2050", 30}, {"2060", 90}, {"2070", 180}};
    // After ClearBoard there is nothing to pay, not even for opened land.
    if (GlobalManager::isolaMapCtl().m_openDic.Empty())
        return {0, 0};
    auto worth = [left = AllLeft(Info())](const auto& table) mutable {
        int sum = 0;
        for (const Worth& item : table)
            sum += int(item.each * float(left[item.itemId]));
        return sum;
    };
    // The first part doesn't count. The size becomes an int before the subtraction, since an
    // unsigned 0 - 1 would wrap round to a huge number.
    int moreLand = std::max(0, int(Info().openMapTypeList.size()) - 1);
    // With four parts open, tiLiNum 57 and 20 of them bought, this adds 6 + 3 coins and 3 gems to
    // the worth of the items.
    return {worth(kCoins) + 2 * moreLand + (Info().tiLiNum - Info().boughtTili) / 10, worth(kGems) + moreLand};
}
