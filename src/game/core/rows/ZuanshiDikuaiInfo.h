#pragma once

#include "engine/data/Record.h"

// A plot of land that gems buy.
struct ZuanshiDikuaiInfo {
    int index = 0;
    std::string post;
    int needZs = 0;

    // The last one opens at a tap.
    bool IsFree() const { return index == 24; }

    RECORD(ZuanshiDikuaiInfo, index, post, needZs);
};
