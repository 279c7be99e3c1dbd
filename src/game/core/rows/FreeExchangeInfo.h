#pragma once

#include "engine/data/Record.h"

// An offer for coins that come from videos.
struct FreeExchangeInfo {
    int id = 0;
    int itemID = 0;
    int itemNum = 0;
    std::string appearLevelSection;  // least and greatest player level
    int weight = 0;
    int needHuobi = 0;
    int isBuy = 0;

    RECORD(FreeExchangeInfo, id, itemID, itemNum, appearLevelSection, weight, needHuobi, isBuy);
};
