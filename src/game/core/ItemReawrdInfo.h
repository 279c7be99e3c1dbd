#pragma once

#include "engine/data/Record.h"

// So many of an item, as a reward.
struct ItemReawrdInfo {
    int itemId = 0;
    int itemNum = 0;
    RECORD(ItemReawrdInfo, itemId, itemNum);
};
