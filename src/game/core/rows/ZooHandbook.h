#pragma once

#include "engine/data/Record.h"

// A page of the zoo's handbook.
struct ZooHandbook {
    int bigType = 0;
    int type = 0;
    int paixu = 0;
    int coinReward = 0;
    std::string itemId;
    int descId = 0;

    RECORD(ZooHandbook, bigType, type, paixu, coinReward, itemId, descId);
};
