#pragma once

#include <string>
#include <utility>

#include "game/core/Saved.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IslandTasks.h"

extern template class Saved<Rec<IsolaStateInfo>>;  // compiled once, in IsolaDataCtl.cpp

// The islands' data, without a screen: which of them is open, and the record of all that the player has there. What can
// happen on them stands in the classes named here, each to be had by itself. What changes the record saves it in the same
// step.
class IsolaDataCtl : public IslandCells, public IslandFinds, public IslandRows, public IslandStars, public IslandTasks {
public:
    static IsolaDataCtl& Instance();

    Saved<Rec<IsolaStateInfo>> isolaStateInfo{"isolaStateInfo", WhenMissing::CreateEmpty, {34, "isolaStateInfo"}};
    void SaveIsolaStateInfo() { isolaStateInfo.Save(); }
    // None when the player has no island; its number is 0 then.
    Rec<LandActivityInfo> Island() const { return isolaStateInfo->GetLandActivityInfo(); }
    int IslandId() const;

    // Runs
    void UpdateLandIsOpen();
    void InitFixLandInfo();
    bool IsolaIsOpen() const;
    static std::string SceneOf(const LandActivityInfo& run) { return "LandActivity" + std::to_string(run.activityId) + "Scene"; }
    // The visit is over: what waited on the star track and what is left on the board is paid, and the next island starts
    // afresh. What was found on any of them stays. Gives the coins and gems for the board, which its dialog shows.
    std::pair<int, int> EndRun();
    // Coins and gems for what is left on the board when a visit ends
    std::pair<int, int> CountEndReward() const;

    // Stamina and shop
    void UpdateRecoverTime();
    void AddMaterialBuyTime(const std::string& key);
    // A new day brings new videos to its stamina shop.
    void FreshVideoTiLiTimes();
    List<ShopInfo> GetActivityShopList(int island) const;

private:
    void CloseRun();
    static void ClearBoard();
    bool OpenFromCalendar(int event);
    void BeginRun(int event, int64_t start);
};
