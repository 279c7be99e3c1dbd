#pragma once

#include <string>

#include "game/core/rows/MapTileInfo.h"
#include "game/maps/island/IsolaStateInfo.h"

// The land of the island that is open: which parts of it, what stands there, and what is remembered of a cell.
class IslandCells : public Lookups {
public:
    // What is remembered of a cell, each kept once
    static Rec<IsolaFelledStateInfo> GetFelledStateInfo(const std::string& cell);
    static void AddFelledStateInfo(const Rec<IsolaFelledStateInfo>& info);
    static void RemoveFelledStateInfo(const Rec<IsolaFelledStateInfo>& info);
    static Rec<TiLiItemInfo> GetTiliItemInfoByLocal(const std::string& cell);
    static void CreateTiLiItemInfo(const std::string& cell);
    static void RemoveTiliItemInfo(const Rec<TiLiItemInfo>& info);
    static Rec<IsolaDropInfo> GetDropInfoByLocal(const std::string& cell);
    static void AddDropInToList(const Rec<IsolaDropInfo>& info);
    static void RemoveDropInfo(const Rec<IsolaDropInfo>& info);
    // Parts of the island; the first is always open.
    static bool MaptypeIsOpen(int mapType);
    static void AddMaptypeOpen(int mapType);
    static bool ItemIsInOpenMap(int itemId);
    // Where one of its kind stands under clouds that are still to be cleared
    static Rec<MapTileInfo> UnderClouds(const std::string& itemId);
    static bool WaitsUnderClouds(const std::string& itemId) { return UnderClouds(itemId) != nullptr; }
    // The part whose clouds can be cleared first on the way to another
    static int FirstOnTheWayTo(int part);
    // Whether some clouds would stay for ever when the last tree or rock of a kind on open land is gone: what else grows back there, and
    // on each part that opens, can't bring what they ask for.
    static bool CloudsNeed(const std::string& itemId);
    // The cells of what has to be felled before something broken can be reached: its row names them, or else it is what stands
    // nearest to it on its part of a wide island.
    static std::vector<std::string> BlocksOf(const MapTileInfo& broken);
    static void AddPlotId(int id);
    static void AddHeadPieceNum();
    // What the player can give away on the island that is shown
    static int HowMany(const std::string& itemId);
    static bool CheckIsOpenExtraTips(const std::string& itemId);
};
