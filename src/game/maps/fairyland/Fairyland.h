#pragma once

#include "game/core/Saved.h"
#include "game/maps/fairyland/FairylandInfo.h"

// The fairyland behind the clouds sleeps until all fourteen friends are there. From then on each fairy treasure that
// comes onto the land wakes a part of it.
class Fairyland {
public:
    static Fairyland& Instance();
    Fairyland();

    Saved<Rec<FairylandInfo>> fairylandInfo{"fairylandInfo", WhenMissing::CreateEmpty, {74, "fairylandInfo"}};

    // The last friend has come.
    static bool IsAwake();
    // An item stands on the land: it wakes the level that waits for it, once. The bus tells.
    void ActivityLevel(int itemId);
    // What a level gives for good, besides its gifts. It is saved; true when it was taken just now.
    bool TakeReward(int level);

    // Fairy points pay for other looks. False when there aren't enough.
    bool Buy(int decorationId);
    void Wear(int decorationId);

    // Popups: the player hears of it, a level has woken, a part has
    static constexpr int introduction = 7001, woken = 7002, partWoken = 7003;
    static constexpr const char* points = "fairylandscoreicon";
};
