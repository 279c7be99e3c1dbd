/*
 * Serves the rows of the map tables: tiles, areas, land and gem plots. Tiles are grouped by type
 * at the first request, and the lookups by position and by item walk those groups. What is open is
 * asked of the player's view at each call, so those answers follow the player's progress.
 */
#include <algorithm>
#include <set>

#include "engine/core/Lists.h"
#include "game/core/GameModelManager.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/LandInfo.h"

static Table<MapTileInfo> s_tiles("mapTileList");
static KeyedTable s_areas("mapUnLockList", &MapUnLockInfo::mapType);
static Table<LandInfo> s_land("landList");
static Table<ZuanshiDikuaiInfo> s_gemPlots("zsDikuaiList");

const GameModelManager::Tiles& GameModelManager::MainMapTypeTileDic() {
    // Built once and then kept, so rows that change later don't show up in groups that are already
    // filled.
    if (m_tiles.empty()) {
        auto& rows = s_tiles.Rows();
        // This reorders the table's own rows. Being stable, it keeps the tiles of one type in
        // table order, and the lookups below return the first match in that order.
        std::stable_sort(rows.begin(), rows.end(),
                         [](const auto& a, const auto& b) { return a->tileType < b->tileType; });
        for (const auto& tile : rows)
            m_tiles[tile->tileType].push_back(tile);
    }
    return m_tiles;
}

Rec<MapTileInfo> GameModelManager::GetMapTileInfoByTypePos(int maptype, const std::string& tilepos) {
    auto area = MainMapTypeTileDic().find(maptype);
    if (area != MainMapTypeTileDic().end())
        for (const auto& tile : area->second)
            if (tile->localPos == tilepos)
                return tile;
    return nullptr;
}

int GameModelManager::GetItemMapConfigPos(const std::string& itemid) {
    for (const auto& [type, tiles] : MainMapTypeTileDic())
        for (const auto& tile : tiles)
            if (tile->itemId == itemid)
                return type;
    // No tile carries the item; otherwise the answer is the type of the first tile that does.
    return -1;
}

const Dict<int, Rec<MapUnLockInfo>>& GameModelManager::mainUnLockDic() { return s_areas.ByKey(); }
Rec<MapUnLockInfo> GameModelManager::GetMainUnLock(int mapType) { return mainUnLockDic().Get(mapType); }
GameModelManager::List<MapUnLockInfo>& GameModelManager::mainUnLockList() { return s_areas.Rows(); }

// The areas that are sold don't count.
bool GameModelManager::AllMapIsOpen() {
    static const std::set<int> kSold{25, 26, 27, 99};
    std::vector<int> open = PlayerView::Now().openMapTypes();
    // Without this, a table that holds only sold areas, or none, would count as all open, since
    // all_of is true when nothing fails.
    if (open.empty())
        return false;
    return std::all_of(mainUnLockDic().begin(), mainUnLockDic().end(), [&](const auto& area) {
        // With areas 1, 2 and 25, open {1, 2} gives true and open {1} gives false, because 2 is
        // missing.
        return kSold.contains(area.first) || Holds(open, area.first);
    });
}

GameModelManager::List<LandInfo>& GameModelManager::landInfoList() { return s_land.Rows(); }
GameModelManager::List<ZuanshiDikuaiInfo>& GameModelManager::zsDikuaiList() { return s_gemPlots.Rows(); }

GameModelManager::List<ZuanshiDikuaiInfo>& GameModelManager::GetZsDikuaiList() {
    auto& plots = zsDikuaiList();
    // Sorts the shared list in place, so whoever uses zsDikuaiList afterwards sees this order,
    // too.
    std::stable_sort(plots.begin(), plots.end(), [](const auto& a, const auto& b) { return a->index < b->index; });
    return plots;
}

Rec<ZuanshiDikuaiInfo> GameModelManager::GetCurOpenZsDikuai() {
    // The sorted list makes this the plot with the lowest index whose post isn't open yet; null
    // means that all are open.
    for (const auto& plot : GetZsDikuaiList())
        if (!PlayerView::Now().cellOpen(plot->post))
            return plot;
    return nullptr;
}
