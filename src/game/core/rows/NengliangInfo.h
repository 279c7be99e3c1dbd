#pragma once

#include "engine/data/Record.h"

// A pack of the energy shop, and how many of it were bought.
struct NengliangInfo {
    std::string id;
    int nengliang = 0;
    std::vector<std::string> costList;  // item and amount
    int limitNum = 0;
    int buyNum = 0;

    RECORD(NengliangInfo, id, nengliang, costList, limitNum, buyNum);
};
