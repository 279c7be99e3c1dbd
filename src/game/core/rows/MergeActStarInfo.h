#pragma once

#include "engine/data/Record.h"

// Stars for making an item by a merge.
struct MergeActStarInfo {
    int mergeId = 0;
    int starNum = 0;
    int starNum1 = 0;

    RECORD(MergeActStarInfo, mergeId, starNum, starNum1);
};
