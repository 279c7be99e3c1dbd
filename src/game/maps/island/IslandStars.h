#pragma once

#include <string>

#include "game/core/ItemReawrdInfo.h"
#include "game/maps/island/IsolaExcelData.h"

// The stars of a visit, the levels that they reach, and what these give.
class IslandStars : public Lookups {
public:
    static void AddStarNum(int num);
    static void UpdateLevel();
    // When time is up, whoever has the stars for more levels has reached them, whether they were there to see it or not.
    static void ReachLastLevels();
    static void AddGetNormalReward(int level);
    static void AddGetBuyReward(int level);
    // A level's gift. Once time is up, one that would be of use on the island alone is paid in coins, however many things it holds.
    static ItemReawrdInfo StarGift(const LandStarLevelInfo& row, bool paid);
    static bool StarGiftWaits(int level, bool paid);
    // Of the next level: the part that is done, and "3/12"
    static float LevelPart();
    static std::string StarsText();
    static void InitLandSellInfo();
    static void AddStatueRewardId();
    static inline bool inLevelState = false;  // a new level waits until the player has seen the last one
};
