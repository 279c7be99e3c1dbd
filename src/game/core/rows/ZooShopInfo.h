#pragma once

#include "engine/data/Record.h"

// An article of the zoo's shop.
struct ZooShopInfo {
    int type = 0;
    int sort = 0;
    std::vector<std::string> forSell;
    int limitNum = 0;
    std::vector<std::string> cost;  // item and amount
    float price = 0;
    int isFree = 0;
    int gridType = 0;
    int language = 0;
    int goods = 0;
    int level = 0;

    RECORD(ZooShopInfo, type, sort, forSell, limitNum, cost, price, isFree, gridType, language, goods, level);
};
