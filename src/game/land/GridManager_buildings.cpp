/*
 * Puts statues, workshops and fields on open land where they are missing. BringBuildings runs on
 * INITMAINITEMCOMPLETE and looks for rows whose building stands nowhere on the board. For each it
 * gathers the cells that belong together and lets Clear move away what lies there, before it opens
 * them. Where Clear refuses, the building is left out, and the next such event tries again.
 */
#include <algorithm>
#include <iterator>
#include <set>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/GridManager.h"
#include "game/land/ItemCreateManager.h"

// There is one of each.
static bool IsBuilding(const std::string& itemId) {
    Rec<ItemInfo> info = ItemRows::GetItemInfoById(itemId);
    return info && (info->kindType == ItemInfo::Statue || info->kindType == ItemInfo::Workshop || info->kindType == ItemInfo::Field);
}

// A field withers: whoever has cleared theirs away gets no other.
static bool HadField(const std::string& itemId) {
    // The id must be in the item table, as the row is used unchecked. BringBuildings asks
    // IsBuilding first, which is false for an unknown id.
    return ItemRows::GetItemInfoById(itemId)->kindType == ItemInfo::Field && ItemCreateManager::Instance()->HasMet(itemId);
}

// Land that was opened before a building belonged to it gets it as soon as its place can be cleared.
void GridManager::BringBuildings(const EventData&) {
    std::set<std::string> standing;
    // The ids are gathered once, so that a row needs a lookup and not a walk over the board.
    for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
        standing.insert(tile->itemId);
    bool any = false;
    for (const auto& [type, cells] : Land())
        for (const auto& row : cells) {
            if (!IsOpen(type) || standing.contains(row->itemId) || !IsBuilding(row->itemId) || HadField(row->itemId))
                continue;
            Cells square;
            std::ranges::copy_if(cells, std::back_inserter(square), [&](const auto& other) {
                // Cells with the same flagItemId form one building: four that share it give a
                // square of four. An empty one must not count, or all cells without a flag would
                // be taken together.
                return other == row || (!row->flagItemId.empty() && other->flagItemId == row->flagItemId);
            });
            if (!Clear(square))
                continue;
            for (const auto& cell : square)
                Open(cell);
            any = true;
        }
    if (any)
        GlobalManager::mainMapCtl().SaveOpenMapDic();
}

// What lies there moves to the nearest free cells. Trees, rocks and other buildings don't; then nothing changes.
bool GridManager::Clear(const Cells& square) {
    auto& map = GlobalManager::mainMapCtl();
    std::vector<std::string> taken;
    // The square's own cells are taken from the start, so nothing is moved from one of them to
    // another. Each target joins them: four cells with two items on them end with six taken.
    for (const auto& row : square)
        taken.push_back(row->localPos);
    std::vector<std::pair<BaseMoveCtl*, Rec<MapTileInfo>>> ways;
    for (const auto& row : square) {
        Rec<MapTileInfo> tile = map.GetMapTileInfoByLocal(row->localPos);
        // A cell that isn't open, is limited or is already part of a flagged item can't be
        // cleared.
        if (!tile || tile->limit || !tile->flagItemId.empty())
            return false;
        if (tile->Empty())
            continue;
        Object* item = ItemCreateManager::Instance()->GetItemByLocal(row->localPos);
        auto occupant = PartOf<BaseMoveCtl>(item);
        Rec<MapTileInfo> way = map.GetMapTileInfoByLocal(map.GetNearTileInfo(Cell::Of(row->localPos), {}, taken).Key());
        // The cell found is checked again, since it may be closed, occupied or promised to an
        // earlier item.
        if (!occupant || occupant->Info()->IsObstacle() || IsBuilding(tile->itemId) || !way || !way->Empty() || Holds(taken, way->localPos))
            return false;
        taken.push_back(way->localPos);
        ways.emplace_back(occupant, way);
    }
    // Nothing has moved until here, so a refusal at the last cell leaves the earlier items in
    // their places.
    for (const auto& [occupant, way] : ways)
        occupant->moveToEmpty(way);
    return true;
}
