#pragma once

#include "engine/data/Record.h"

// A meal that magic has made of something else. It pays what it lists ("item,count;item,count"), and nobody has ordered it.
struct SpecialOrderInfo {
    std::string itemId;
    std::string drop;
    int type = 0;
    int weigth = 0;
    int orderJifen = 0;

    RECORD(SpecialOrderInfo, itemId, drop, type, weigth, orderJifen);
};
