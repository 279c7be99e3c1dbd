/*
 * Answers questions about an island from the designers' tables and leaves those tables as they
 * are. Star levels take the longest path: StarLevelsOf picks the rows, with a shared owner to fall
 * back on, and WithGiftsOf makes a copy of each whose gifts fit the island. The other lookups in
 * IsolaExcelData filter one table and have no such fallback. Where a lookup depends on an island
 * but takes none as a parameter, it asks Data() for the id, so its answer changes with the visit.
 */
#include "game/maps/island/IslandRows.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/OwnItems.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

namespace {
// What an island gives with its last level
struct IslandTreasure {
    int activityId = 0;
    int itemId = 0;
    int pedestal = 0;  // 1: players see it there from the start
    RECORD(IslandTreasure, activityId, itemId, pedestal);
};
}
static KeyedTable s_treasures("islandTreasureList", &IslandTreasure::activityId, "acitivtyExcel");

Rec<LandActivityConfig> IslandRows::GetLandActivityConfig(int island) {
    return IsolaExcelData::landConfigList.First([=](const auto& row) { return row.activityId == island; });
}

// Whose rows stand in when an island has none: 310 takes those of Stars, 505 and 605 those of
// Costumes, 710 those of Wide. This grouping is for levels alone; KindOf in IslandRuns.cpp puts
// 605 under Trades.
static int OwnerOfLevels(int island) {
    constexpr int kStays = 1;
    if (island == LandActivityInfo::kPermanent)
        return kStays;
    if (island < 500)
        return LandActivityInfo::Stars;
    return island < 700 ? LandActivityInfo::Costumes : LandActivityInfo::Wide;
}

// Its own levels, or else those of its kind. The one that stays has all the time in the world.
static Lookups::List<LandStarLevelInfo> StarLevelsOf(int island) {
    auto rowsOf = [](int owner) { return IsolaExcelData::starLevelList.All([=](const auto& row) { return row.activityId == owner; }); };
    auto rows = island ? rowsOf(island) : Lookups::List<LandStarLevelInfo>();
    // Island 0 means no island and gets an empty list. Without this check it would fall through to
    // the rows of Stars, as 0 is below 500.
    if (!rows.empty() || !island)
        return rows;
    return rowsOf(OwnerOfLevels(island));
}

int IslandRows::PedestalOf(int island) {
    Rec<IslandTreasure> treasure = s_treasures.Find(island);
    return treasure && treasure->pedestal ? treasure->itemId : 0;
}

// Works on a copy, because the row is shared with the table and the same row may serve several
// islands of a kind.
static Rec<LandStarLevelInfo> WithGiftsOf(int island, const Rec<LandStarLevelInfo>& row) {
    auto own = std::make_shared<LandStarLevelInfo>(*row);
    if (Rec<IslandTreasure> treasure = row->level == IsolaStateInfo::kLastLevel ? s_treasures.Find(island) : nullptr) {
        // The treasure takes every slot of the first list, one piece in each. The lists keep their
        // lengths, so a row without slots here gets no treasure.
        own->rewardList1.assign(own->rewardList1.size(), ToText(treasure->itemId));
        own->rewardListNum1.assign(own->rewardListNum1.size(), "1");
    }
    // Runs after the treasure is put in, so its id goes through Moved like the other gifts. The
    // counts stay as they are.
    for (auto* gifts : {&own->rewardList1, &own->rewardList2})
        for (std::string& gift : *gifts)
            gift = ToText(OwnItems::Moved(ToInt(gift), OwnItems::home, island));
    return own;
}

Rec<LandStarLevelInfo> IslandRows::GetLandStarLevelInfo(int level, int island) {
    auto row = First(StarLevelsOf(island), [=](const auto& info) { return info->level == level; });
    return row ? WithGiftsOf(island, row) : nullptr;
}

Lookups::List<LandStarLevelInfo> IslandRows::GetLandStarLevelList(int island) {
    auto rows = StarLevelsOf(island);
    // Writes over the pointers in the local list only; the rows they pointed to stay unchanged.
    std::ranges::transform(rows, rows.begin(), [=](const auto& row) { return WithGiftsOf(island, row); });
    return rows;
}

int IslandRows::GetTotalsScore(int island) {
    int total = 0;
    for (const auto& row : GetLandStarLevelList(island))
        total += row->monthlyscore;
    return total;
}

Rec<LandActivitySellInfo> IslandRows::GetLandActivitySellInfo(int island, int level) {
    return IsolaExcelData::landSellList.First(
        [=](const auto& row) { return row.activityId == island && row.conditionLevel == level; });
}

bool IslandRows::MayGrowBack(const std::string& itemId) {
    return IsolaExcelData::isolaFelledList.First([id = ToInt(itemId)](const auto& step) { return step.itemId == id && step.kid == 1; }) != nullptr;
}

Rec<LandFixInfo> IslandRows::GetFixInfo(const std::string& itemId) {
    return IsolaExcelData::landFixInfos.First([id = ToInt(itemId)](const auto& row) { return row.itemId == id; });
}

Rec<LandFixInfo> IslandRows::GetFixOf(int mapType) {
    // The island's id is read once, when the lambda is made, and not again for each row.
    return IsolaExcelData::landFixInfos.First(
        [=, island = Data().IslandId()](const auto& row) { return row.activityid == island && row.openyun == mapType; });
}

Lookups::List<LandFixInfo> IslandRows::GetFixItems(const std::string& needId) {
    return IsolaExcelData::landFixInfos.All([id = ToInt(needId)](const auto& row) { return row.needId == id; });
}

Rec<ExchangNpcInfo> IslandRows::GetNpcDExchangInfo(int itemId) {
    return IsolaExcelData::exchangNpcInfos.First([=](const auto& row) { return row.itemId == itemId; });
}

Rec<ExchangNpcInfo> IslandRows::GetNpcDInfoByType(const std::string& itemType) {
    // Any other family searches for type -1 instead of returning early.
    int type = itemType == FamilyIds::firstWishes ? 1 : itemType == FamilyIds::secondWishes ? 2 : -1;
    return IsolaExcelData::exchangNpcInfos.First(
        [=, island = Data().IslandId()](const auto& row) { return row.activityid == island && row.type == type; });
}

Lookups::List<ExchangNpcInfo> IslandRows::GetNpcFixItems(const std::string& needId) {
    return IsolaExcelData::exchangNpcInfos.All([&](const auto& row) { return row.needItemId == needId; });
}

Rec<IsolaMapUnLockInfo> IslandRows::GetUnIsolaUnLockInfo(int mapType) {
    return IsolaExcelData::isolaMapUnlockList.First(
        [=, island = Data().IslandId()](const auto& row) { return row.activityId == island && row.mapType == mapType; });
}

bool IslandRows::IsOfIslands(const std::string& itemId) {
    constexpr int kFirst = 2001, kLast = 2025;  // families
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(itemId);
    // An unknown item counts as family 0, which is out of range, so the answer is false. Both ends
    // belong to the range: 2001 and 2025 pass, 2026 doesn't.
    int family = item ? ToInt(item->itemType) : 0;
    return family >= kFirst && family <= kLast;
}
