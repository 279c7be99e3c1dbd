#pragma once

#include "engine/data/Record.h"

// An offer of the shops.
struct ShopInfo {
    // The pages of the shop
    enum Type { Coins = 1, Gems = 2, Materials = 4, Statues = 5, Others = 6, Magic = 7 };

    int type = 0;
    int sortIndex = 0;
    std::vector<std::string> forSell;  // item and count, with gems also coins
    int limitNum = 0;
    std::vector<std::string> costList;  // item and amount
    float dollar = 0;
    int isfree = 0;
    int levelLimit = 0;
    std::string openStatueId;
    int showType = 0;
    std::string desc;
    int seasonType = 0;
    int tili = 0;

    RECORD(ShopInfo, type, sortIndex, forSell, limitNum, costList, dollar, isfree, levelLimit, openStatueId, showType,
           desc, seasonType, tili);
};
