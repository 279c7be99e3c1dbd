#pragma once

#include "engine/data/Record.h"

// A cloud of the season over a cell of the main map.
struct SeasonUnLockInfo {
    int index = 0;
    std::string positionStr;
    int needPoint = 0;

    RECORD(SeasonUnLockInfo, index, positionStr, needPoint);
};
