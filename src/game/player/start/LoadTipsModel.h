#pragma once

#include "game/core/Hook.h"
#include "game/core/Saved.h"
#include "game/player/start/LoadTipsInfo.h"

// The tips shown since each kind of scene last began its round.
struct LoadTipsData {
    std::vector<int> list1;  // main map
    std::vector<int> list2;  // zoo
    std::vector<int> list3;  // islands
    std::vector<int> list4;  // exploration
    std::vector<int> list5;  // fairy town
    RECORD(LoadTipsData, list1, list2, list3, list4, list5);
};

// Draws the tip that a loading screen shows: one that suits the scene and the player's level, none twice before all
// have been shown.
class LoadTipsModel {
public:
    static LoadTipsModel& Instance();

    Saved<Rec<LoadTipsData>> loadTipsData{
        "loadtipsdata", WhenMissing::CreateEmpty, {105, "loadTipsData", "", WhenAbsent::Clear}};

    // None when no tip suits.
    Rec<LoadTipsInfo> GetInfo();
    // Whether the player has done all that the tips for this scene speak of.
    static inline Hook<bool(const std::string& scene)> allDone;

    // The text that was begun on the way to a map: there the player reads on.
    int begun = 0;

private:
    std::vector<int>& Shown(int sceneKind);
};
