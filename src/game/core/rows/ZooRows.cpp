/*
 * Looks up everything the zoo and its league read from tables. Keyed tables answer by id, plain
 * ones are searched row by row for other fields. The handbook and the shop are also sorted into
 * groups, so that a type's rows can be reached by position. Most methods only pass on a table's
 * rows or a single record; finding an animal's highest level takes a scan of its own.
 */
#include <algorithm>

#include "game/core/rows/ArenaRankInfo.h"
#include "game/core/rows/ArenaRewardInfo.h"
#include "game/core/rows/MapTileInfo.h"
#include "game/core/rows/RandomPlayerInfo.h"
#include "game/core/rows/ZooBoxInfo.h"
#include "game/core/rows/ZooDecorateInfo.h"
#include "game/core/rows/ZooDropInfo.h"
#include "game/core/rows/ZooFarmInfo.h"
#include "game/core/rows/ZooHandbook.h"
#include "game/core/rows/ZooItemOpenInfo.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooMapUnLockInfo.h"
#include "game/core/rows/ZooRoomConfig.h"
#include "game/core/rows/ZooRows.h"
#include "game/core/rows/ZooShopInfo.h"
#include "game/core/rows/ZooZooInfo.h"

// Given to every table here except s_rivals, which is read without it.
constexpr const char* kZoo = "ZoomExcel";

static Table<ZooHandbook> s_handbook("zooHandbookList", kZoo);
static Table<ZooShopInfo> s_shop("zooShopList", kZoo);
static KeyedTable s_boxes("zooBoxList", &ZooBoxInfo::itemId, kZoo);
static KeyedTable s_animals("zooZooList", &ZooZooInfo::itemId, kZoo);
static Table<ZooLevelInfo> s_levels("zooLevelList", kZoo);
static Table<MapTileInfo> s_tiles("zoomMapList", kZoo);
static KeyedTable s_areas("zooMapUnLockList", &ZooMapUnLockInfo::maptype, kZoo);
static KeyedTable s_drops("zooDropList", &ZooDropInfo::zooDropId, kZoo);
static Table<ZooItemOpenInfo> s_magicItems("zooItemOpenList", kZoo);
static Table<ZooRoomConfig> s_rooms("zooRoomList", kZoo);
static KeyedTable s_farms("zooFarmList", &ZooFarmInfo::itemId, kZoo);
static KeyedTable s_decorations("zooDecorate", &ZooDecorateInfo::itemId, kZoo);
static Table<ArenaRewardInfo> s_leagueRewards("arenaRewardList", kZoo);
static Table<RandomPlayerInfo> s_rivals("randomPlayerList");
static Table<ArenaRankInfo> s_leagueRanks("arenaRankList", kZoo);

// The group of a number that counts from 1. Numbers come in rising order, so a new one opens the next group.
template <class Group>
static Group& GroupOf(std::vector<Group>& groups, int number) {
    if (number > int(groups.size()))
        return groups.emplace_back();
    return groups[size_t(std::max(number, 1) - 1)];
}

// Groups twice: first by bigType, then by type within it. A row with bigType 2 and type 3 lands in
// families[1][2]. The types within each bigType must therefore start at 1 again.
static FromTables<std::vector<Lookups::Groups<ZooHandbook>>> s_families([] {
    std::vector<Lookups::Groups<ZooHandbook>> families;
    for (const auto& row : s_handbook.Rows())
        GroupOf(GroupOf(families, row->bigType), row->type).push_back(row);
    return families;
});

const std::vector<ZooRows::Groups<ZooHandbook>>& ZooRows::ZooHandbook() { return s_families(); }

ZooRows::List<ZooHandbook>& ZooRows::GetzooHandBookList() { return s_handbook.Rows(); }

Rec<ZooHandbook> ZooRows::GetZooHandBookByItemId(const std::string& itemId) {
    // The leading colons are needed because, inside the class, ZooHandbook is the method and hides
    // the struct.
    return s_handbook.First([&](const ::ZooHandbook& row) { return row.itemId == itemId; });
}

// Takes the numbers as the table has them, from 1, and not the positions of the groups. It filters
// the whole list and keeps the table's order.
ZooRows::List<ZooHandbook> ZooRows::GetZooHandBookByTypes(int bigType, int type) {
    return s_handbook.All([=](const ::ZooHandbook& row) { return row.bigType == bigType && row.type == type; });
}

// One level of groups is enough here: a ware of type 1 goes into wares[0], in the order of the
// table.
static FromTables<Lookups::Groups<ZooShopInfo>> s_wares([] {
    Lookups::Groups<ZooShopInfo> wares;
    for (const auto& row : s_shop.Rows())
        GroupOf(wares, row->type).push_back(row);
    return wares;
});

const ZooRows::Groups<ZooShopInfo>& ZooRows::ZooShopInfo() { return s_wares(); }

const Dict<int, Rec<ZooBoxInfo>>& ZooRows::ZooBoxInfo() { return s_boxes.ByKey(); }
const Dict<int, Rec<ZooZooInfo>>& ZooRows::ZooZooInfo() { return s_animals.ByKey(); }
ZooRows::List<ZooZooInfo>& ZooRows::GetZooInfoList() { return s_animals.Rows(); }

Rec<ZooZooInfo> ZooRows::GetZooZooInfoByType(int type, int level, int quality) {
    return s_animals.First([=](const ::ZooZooInfo& row) {
        return row.type == type && row.level == level && row.quality == quality;
    });
}

// The same search as GetZooZooInfoByType with the arguments in another order. All are ints, so the
// compiler won't notice a swap: 3, 2, 7 here asks for type 7, level 3, quality 2.
Rec<ZooZooInfo> ZooRows::GetZooZooInfoByQuality(int level, int quality, int animalType) {
    return GetZooZooInfoByType(animalType, level, quality);
}

// Finds the highest level among the animals of the same type, whatever their quality. An unknown
// itemId gives an empty record.
Rec<ZooZooInfo> ZooRows::GetMaxLevelZooInfo(int itemId) {
    Rec<::ZooZooInfo> grown = s_animals.Find(itemId);
    if (grown)
        for (const auto& row : s_animals.Rows())
            if (row->type == grown->type && row->level > grown->level)
                grown = row;
    return grown;
}

ZooRows::List<ZooLevelInfo>& ZooRows::ZooLevelInfo() { return s_levels.Rows(); }
const Dict<int, Rec<ZooDecorateInfo>>& ZooRows::ZooDecorateList() { return s_decorations.ByKey(); }
ZooRows::List<MapTileInfo>& ZooRows::GetZoomMapTileList() { return s_tiles.Rows(); }
ZooRows::List<ZooMapUnLockInfo>& ZooRows::GetZooMapUnLockList() { return s_areas.Rows(); }
Rec<ZooMapUnLockInfo> ZooRows::GetZooMapUnLockInfo(int type) { return s_areas.Find(type); }

// Searches the areas by the animal instead of by their key. The field is 0 by default, so 0 can
// match an area that names no animal.
Rec<ZooMapUnLockInfo> ZooRows::GetZooUnLockInfoByAnimal(int itemId) {
    return s_areas.First([=](const ZooMapUnLockInfo& row) { return row.unLocalAnimal == itemId; });
}

Rec<ZooDropInfo> ZooRows::GetZooDropInfo(int dropId) { return s_drops.Find(dropId); }

// The level must match exactly; there is no fallback to a lower one.
Rec<ZooItemOpenInfo> ZooRows::GetZooItemOpenInfo(int level) {
    return s_magicItems.First([=](const ZooItemOpenInfo& row) { return row.level == level; });
}

Rec<ZooRoomConfig> ZooRows::GetZooRoomConfig(const std::string& itemId) {
    // The id is compared with activeId, not with the row's own itemId.
    return s_rooms.First([&](const ZooRoomConfig& row) { return row.activeId == itemId; });
}

Rec<ZooFarmInfo> ZooRows::GetZooFarmInfo(const std::string& itemId) { return s_farms.Find(itemId); }
ZooRows::List<ArenaRankInfo>& ZooRows::GetArenaRankList() { return s_leagueRanks.Rows(); }
ZooRows::List<ArenaRewardInfo>& ZooRows::GetArenaRewardList() { return s_leagueRewards.Rows(); }
ZooRows::List<RandomPlayerInfo>& ZooRows::randomPlayerList() { return s_rivals.Rows(); }
