#pragma once

#include <string>

#include "engine/core/Math.h"
#include "game/maps/island/IsolaExcelData.h"

// The islands' book: what was ever found there. An item's state: 0 not met, 1 its reward waits, 2 taken.
class IslandFinds : public Lookups {
public:
    static void AddItemActivity(int itemId, Vec3 place);
    static int GetHasReward(int itemId);
    static bool ItemIsActivity(int itemId);
    static bool ItemIsGetReward(int itemId);
    static bool LandHaseReward(int itemId) { return ItemIsActivity(itemId) && !ItemIsGetReward(itemId); }
    static void AddItemGetReward(int itemId);
    static bool LandItemAllGet();
    static bool AllItemIsComplete();
    static List<TuJianInfo> GetTuJianList(int island);
    static Rec<TuJianInfo> GetTuJianInfo(const std::string& itemId);
    static bool IsInTuJianList(int itemId);
    static int GetTuJianComplete(const List<TuJianInfo>& rows);
};
