/*
 * Groups the main map's cells by land area and tells which areas and sold plots the player has
 * opened. Searches for a cell or an item run over the grouped cells, while the rows of areas and
 * places are found by their map type. Questions of what is open hold the tables against the
 * player's state, taken from PlayerView at each call.
 */
#include <algorithm>
#include <set>

#include "engine/core/Lists.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/LandInfo.h"
#include "game/core/rows/LandRows.h"

static Table<MapTileInfo> s_tiles("mapTileList");
static KeyedTable s_areas("mapUnLockList", &MapUnLockInfo::mapType);
static KeyedTable s_places("landPlaceList", &LandPlace::mapType);
static Table<LandInfo> s_land("landList");
static Table<ZuanshiDikuaiInfo> s_gemPlots("zsDikuaiList");

static FromTables<LandRows::Tiles> s_byArea([] {
    auto& rows = s_tiles.Rows();
    // This reorders the table's own rows. Being stable, it keeps the cells of one area in the
    // order they had, and so does each group. The groups hold the same records as the table, so a
    // change to a cell is seen through both.
    std::stable_sort(rows.begin(), rows.end(), [](const auto& a, const auto& b) { return a->tileType < b->tileType; });
    LandRows::Tiles tiles;
    for (const auto& tile : rows)
        tiles[tile->tileType].push_back(tile);
    return tiles;
});

const LandRows::Tiles& LandRows::MainMapTypeTileDic() { return s_byArea(); }

Rec<MapTileInfo> LandRows::GetMapTileInfoByTypePos(int maptype, const std::string& tilepos) {
    auto area = MainMapTypeTileDic().find(maptype);
    if (area != MainMapTypeTileDic().end())
        for (const auto& tile : area->second)
            if (tile->localPos == tilepos)
                return tile;
    return nullptr;
}

int LandRows::GetItemMapConfigPos(const std::string& itemid) {
    // The map is ordered by area number, so an item that lies in areas 7 and 3 gives 3.
    for (const auto& [type, tiles] : MainMapTypeTileDic())
        for (const auto& tile : tiles)
            if (tile->itemId == itemid)
                return type;
    return -1;
}

const Dict<int, Rec<MapUnLockInfo>>& LandRows::mainUnLockDic() { return s_areas.ByKey(); }
Rec<MapUnLockInfo> LandRows::GetMainUnLock(int mapType) { return mainUnLockDic().Get(mapType); }
LandRows::List<MapUnLockInfo>& LandRows::mainUnLockList() { return s_areas.Rows(); }
Rec<LandPlace> LandRows::PlaceOf(int mapType) { return s_places.ByKey().Get(mapType); }

// The areas that are sold don't count.
bool LandRows::AllMapIsOpen() {
    static const std::set<int> kSold{25, 26, 27, 99};
    std::vector<int> open = PlayerView::Now().openMapTypes();
    // all_of is true for an empty range and sold areas pass unasked, so without this check a
    // player with no open area could count as having them all.
    if (open.empty())
        return false;
    return std::all_of(mainUnLockDic().begin(), mainUnLockDic().end(), [&](const auto& area) {
        return kSold.contains(area.first) || Holds(open, area.first);
    });
}

LandRows::List<LandInfo>& LandRows::landInfoList() { return s_land.Rows(); }
LandRows::List<ZuanshiDikuaiInfo>& LandRows::zsDikuaiList() { return s_gemPlots.Rows(); }

LandRows::List<ZuanshiDikuaiInfo>& LandRows::GetZsDikuaiList() {
    auto& plots = zsDikuaiList();
    // Sorts the table itself, so whoever holds the list from zsDikuaiList sees the new order too.
    std::stable_sort(plots.begin(), plots.end(), [](const auto& a, const auto& b) { return a->index < b->index; });
    return plots;
}

Rec<ZuanshiDikuaiInfo> LandRows::GetCurOpenZsDikuai() {
    // The order by index decides which plot is next: with 1 open and 2 and 3 closed it is 2. None
    // is left once all are open.
    for (const auto& plot : GetZsDikuaiList())
        if (!PlayerView::Now().cellOpen(plot->post))
            return plot;
    return nullptr;
}
