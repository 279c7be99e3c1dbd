#pragma once

#include <string>

#include "engine/core/Math.h"
#include "game/core/Saved.h"
#include "game/maps/island/IsolaStateInfo.h"

extern template class Saved<Rec<IsolaStateInfo>>;  // compiled once, in IsolaDataCtl.cpp

// The islands' record, without a screen: which of them is open, and all that the player has there. What can happen on them
// stands in IslandCells, IslandFinds, IslandStars, IslandTasks and IslandRuns. What changes the record saves it in the same step.
class IsolaDataCtl {
public:
    static IsolaDataCtl& Instance();

    Saved<Rec<IsolaStateInfo>> isolaStateInfo{"isolaStateInfo", WhenMissing::CreateEmpty, {34, "isolaStateInfo"}};
    void SaveIsolaStateInfo() { isolaStateInfo.Save(); }
    // None when the player has no island; its number is 0 then.
    Rec<LandActivityInfo> Island() const { return isolaStateInfo->GetLandActivityInfo(); }
    int IslandId() const;
    // CLOSE without one
    LandActivityState State() const;
    bool IsolaIsOpen() const;
    // One can go there: when its time is up, only those who have been there.
    bool Invites() const;
    // There is time left: what is of use there alone is worth its price.
    bool GoesOn() const { return State() == LandActivityState::OPEN; }
    // Its time is up, or it is the one that stays and has given its last star: it goes when its track has been looked at, and
    // the player has done all there or gone home.
    bool IsLeaving() const;
    // It is the one that stays and has given its last star, and there is something left to do: at home it says farewell.
    bool EndsAtHome() const;
    static bool IsThere();  // the player, on whichever island
    static std::string SceneOf(const LandActivityInfo& run) { return "LandActivity" + std::to_string(run.activityId) + "Scene"; }

    // Stamina of its own, and its shop
    static constexpr const char* staminaIcon = "UIIcon/activityTiLi";
    // Stamina that was won or spent, and saved. Events hear what is spent.
    void AddTiLiNum(int amount, Vec3 from);
    // What has come back since it was last looked at. The seconds to the next point; 0 when it is full.
    int UpdateRecoverTiLi();
    void AddMaterialBuyTime(const std::string& key);
    // A new day brings new videos to its stamina shop.
    void FreshVideoTiLiTimes();

private:
    IsolaDataCtl();
};
