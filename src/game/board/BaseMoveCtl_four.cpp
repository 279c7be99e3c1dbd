/*
 * Settles a dragged item that covers two by two cells: it moves to the new square or goes back
 * home. dragFourType checks the square with FitsSquare, plans a cell for each smaller item in the
 * way, and then rewrites the map's records through Change. A refusal can therefore return at any
 * point of the planning with no record to restore.
 */
#include <algorithm>

#include "engine/core/Lists.h"
#include "game/board/BaseMoveCtl.h"

// The anchor is the corner with the highest x and y: anchor (3, 5) covers (3, 5), (3, 4), (2, 4)
// and (2, 5).
std::array<Cell, 4> BaseMoveCtl::Square(Cell anchor) {
    return {anchor, anchor + Cell{0, -1}, anchor + Cell{-1, -1}, anchor + Cell{-1, 0}};
}

// Its own cells count as free.
bool BaseMoveCtl::FitsSquare(Cell anchor) const {
    auto own = Square(Cell::Of(m_tileInfo->localPos));
    auto square = Square(anchor);
    return std::all_of(square.begin(), square.end(), [&](Cell cell) {
        BaseMoveCtl* occupant = ItemAt(cell);
        return Holds(own, cell) || (occupant ? MakesWay(*occupant) : Map().IsInIdleList(cell.Key()) >= 0);
    });
}

// Smaller items that stand in the way go to the nearest free cells, also to those that the large one leaves. All is
// decided before anything changes.
void BaseMoveCtl::dragFourType() {
    EndPreview();
    Cell anchor = Cell::Of(m_tileInfo->localPos);
    if (lastVec3Int == anchor || !FitsSquare(lastVec3Int))
        return MoveToEndPos(true);
    // The squares may overlap: from anchor (3, 5) to (4, 5), only (2, 4) and (2, 5) are left.
    auto before = Square(anchor), after = Square(lastVec3Int);
    std::vector<Cell> leaving;
    std::copy_if(before.begin(), before.end(), std::back_inserter(leaving), [&](Cell cell) { return !Holds(after, cell); });
    // Starts with the whole new square, so that no small item is sent to a cell about to be
    // covered.
    std::vector<std::string> taken;
    for (Cell cell : after)
        taken.push_back(cell.Key());
    std::vector<std::pair<BaseMoveCtl*, Cell>> ways;
    for (Cell cell : after) {
        BaseMoveCtl* occupant = ItemAt(cell);
        if (!occupant || occupant == this)
            continue;
        Cell way = Map().GetNearTileInfo(cell, leaving, taken);
        bool free = Map().IsInIdleList(way.Key()) >= 0 || Holds(leaving, way);
        if (!free || Holds(taken, way.Key()))
            return MoveToEndPos(true);
        taken.push_back(way.Key());
        ways.emplace_back(occupant, way);
    }

    // A copy, because clearing the old square empties the item's own record too.
    const MapTileInfo own = *m_tileInfo;
    // Must come before the small items are placed, as some of them may move into these cells.
    for (Cell cell : before)
        Change(cell, {});
    for (const auto& [occupant, way] : ways) {
        const MapTileInfo small = *occupant->m_tileInfo;
        Change(Cell::Of(small.localPos), {});
        Change(way, small);
        occupant->ChangePosition(Map().GetMapTileInfoByLocal(way.Key()));
    }
    MapTileInfo covered;
    covered.flagItemId = own.flagItemId;
    // Only the anchor carries the item's id; the other three cells hold just its flagItemId.
    for (Cell cell : after)
        Change(cell, cell == lastVec3Int ? own : covered);
    Map().UpdateOpenMapDic(Map().GetMapTileInfoByLocal(lastVec3Int.Key()));
    ChangePosition(Map().GetMapTileInfoByLocal(lastVec3Int.Key()));
}

// The cell keeps its record and gets what stood on another.
void BaseMoveCtl::Change(Cell cell, const MapTileInfo& content) {
    Rec<MapTileInfo> tile = Map().GetMapTileInfoByLocal(cell.Key());
    tile->itemId = content.itemId;
    tile->flagItemId = content.flagItemId;
    tile->exchangtime = content.exchangtime;
    Map().UpdateMapInfo(tile);
}
