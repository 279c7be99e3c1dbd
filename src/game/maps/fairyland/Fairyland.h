#pragma once

#include "game/core/SaveSlot.h"
#include "game/maps/fairyland/FairylandInfo.h"

// The fairyland behind the clouds sleeps until all fourteen friends are there. From then on each fairy treasure that
// comes onto the land wakes a part of it.
class Fairyland {
public:
    static Fairyland& Instance();
    Fairyland();

    Saved<Rec<FairylandInfo>> fairylandInfo{"fairylandInfo", WhenMissing::CreateEmpty, {74, "fairylandInfo"}};

    // An item stands on the land: it wakes the level that waits for it, once. The bus tells.
    void ActivityLevel(int itemId);

    static const std::vector<Rec<ZuruvLandLevelInfo>>& Levels();
    // What a part wears at first, or 0.
    static int DefaultDecoration(int partsId);
};
