#pragma once

#include <map>
#include <string>
#include <vector>

#include "game/core/Tables.h"
#include "game/core/rows/LandPlace.h"
#include "game/core/rows/MapTileInfo.h"
#include "game/core/rows/MapUnLockInfo.h"
#include "game/core/rows/ZuanshiDikuaiInfo.h"

struct LandInfo;

// The main map: its cells, the areas that open one after another, and the plots that are sold.
class LandRows : public Lookups {
public:
    using Tiles = std::map<int, List<MapTileInfo>>;  // by land area

    static const Tiles& MainMapTypeTileDic();
    static Rec<MapTileInfo> GetMapTileInfoByTypePos(int maptype, const std::string& tilepos);
    static int GetItemMapConfigPos(const std::string& itemid);  // the first area that holds the item, or -1
    static const Dict<int, Rec<MapUnLockInfo>>& mainUnLockDic();
    static List<MapUnLockInfo>& mainUnLockList();
    static Rec<MapUnLockInfo> GetMainUnLock(int mapType);
    static Rec<LandPlace> PlaceOf(int mapType);
    static bool AllMapIsOpen();
    static List<LandInfo>& landInfoList();
    static List<ZuanshiDikuaiInfo>& zsDikuaiList();
    static List<ZuanshiDikuaiInfo>& GetZsDikuaiList();  // puts the list in order
    static Rec<ZuanshiDikuaiInfo> GetCurOpenZsDikuai();
};
