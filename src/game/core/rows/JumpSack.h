#pragma once

#include "engine/data/Record.h"

// A parcel that comes by parachute. Those of the first island (5600 to 5699) come on all of them.
struct JumpSack {
    int itemID = 0;
    int isCd = 0;
    int needDiamond = 0;
    float appearProbability = 0;
    int landtype = 0;

    RECORD(JumpSack, itemID, isCd, needDiamond, appearProbability, landtype);
};
