#pragma once

#include "engine/data/Record.h"

// A page of the picture book.
struct TuJianInfo {
    int bigType = 0;
    int type = 0;
    int paixu = 0;
    std::string itemId;
    std::string name;
    int dressId = 0;

    RECORD(TuJianInfo, bigType, type, paixu, itemId, name, dressId);
};
