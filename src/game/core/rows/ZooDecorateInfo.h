#pragma once

#include "engine/data/Record.h"

// A decoration of the zoo.
struct ZooDecorateInfo {
    int itemId = 0;
    int type = 0;
    int getType = 0;
    int getDesc = 0;
    int desc = 0;

    RECORD(ZooDecorateInfo, itemId, type, getType, getDesc, desc);
};
