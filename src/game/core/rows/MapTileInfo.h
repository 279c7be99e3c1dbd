#pragma once

#include "engine/data/Record.h"
#include "engine/world/Grid.h"

// One cell of a board: where it lies, what stands on it, and whether it is open. The same record is a row of the map
// tables and the saved state of an opened cell; boards share it, so a change is seen by all who hold it.
struct MapTileInfo {
    std::string localPos;    // the cell's key
    std::string itemId;
    std::string flagItemId;  // a large item that stands on a neighbouring cell and covers this one
    std::string wordpPos;
    std::string openIcon;
    std::string limitIcon;
    int tileType = 0;        // the land area
    int isMove = 0;          // 1: starts locked when its area opens
    bool limit = false;      // locked
    int paixu = 0;           // a distance of no meaning
    int tileSubType = 0;     // of ground that nobody plays on: the area among whose cells it lies, under the same clouds
    int openType = 0;        // see IsOpen
    int exchangtime = 0;

    // Whether its land is the player's: 0 on the main map, 4 on all others. With other values it is only seen, in the ways
    // that each map knows.
    bool IsOpen() const { return openType == 0 || openType == 4; }
    bool Empty() const { return itemId.empty() && flagItemId.empty(); }
    void ResetToEmpty();
    Cell GetLocalVector3Int() const;
    Vec3 GetWorldVec3() const;
    // Where an item stands.
    Vec3 Stand() const { return GetWorldVec3() + Grid::stand; }
    // Where its picture sits.
    Vec3 GetworldPosVec() const { return GetWorldVec3() + Vec3(0, 0.5f); }
    // A record of its own; exchanges start anew.
    Rec<MapTileInfo> Clone() const;

    RECORD(MapTileInfo, localPos, itemId, flagItemId, wordpPos, openIcon, limitIcon, tileType, isMove, limit, paixu,
           tileSubType, openType, exchangtime);
};
