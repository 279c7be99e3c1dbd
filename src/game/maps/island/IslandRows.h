#pragma once

#include <string>

#include "game/maps/island/IsolaExcelData.h"

// What designers have written of each island; where it has no rows of its own, those of its kind.
class IslandRows : public Lookups {
public:
    static Rec<LandActivityConfig> GetLandActivityConfig(int island);
    // What stands on an island's pedestal, or 0: its last level gives it.
    static int PedestalOf(int island);
    static Rec<LandStarLevelInfo> GetLandStarLevelInfo(int level, int island);
    static List<LandStarLevelInfo> GetLandStarLevelList(int island);
    static int GetTotalsScore(int island);
    static Rec<LandActivitySellInfo> GetLandActivitySellInfo(int island, int level);
    // A thing that is found and used on islands alone
    static bool IsOfIslands(const std::string& itemId);
    // A tree or a rock, after its last step
    static bool MayGrowBack(const std::string& itemId);
    static Rec<LandFixInfo> GetFixInfo(const std::string& itemId);
    static Rec<LandFixInfo> GetFixOf(int mapType);  // what opens that part of the island when it is mended
    static List<LandFixInfo> GetFixItems(const std::string& needId);
    static Rec<ExchangNpcInfo> GetNpcDExchangInfo(int itemId);
    static Rec<ExchangNpcInfo> GetNpcDInfoByType(const std::string& itemType);
    static List<ExchangNpcInfo> GetNpcFixItems(const std::string& needId);
    static Rec<IsolaMapUnLockInfo> GetUnIsolaUnLockInfo(int mapType);
};
