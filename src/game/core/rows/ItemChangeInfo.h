#pragma once

#include "engine/data/Record.h"

// What takes the place of an item whose purpose is over.
struct ItemChangeInfo {
    std::string oItemId;
    std::string nItemId;
    std::string nItemId2;

    RECORD(ItemChangeInfo, oItemId, nItemId, nItemId2);
};
