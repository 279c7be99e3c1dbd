#pragma once

#include "engine/data/Record.h"

// What goes with a statue: its role, its factory, and its items and boxes by level.
struct StatueAssisedInfo {
    int statueId = 0;
    int roleId = 0;
    int factoryId = 0;
    std::vector<std::string> items;
    std::vector<std::string> boxs;

    RECORD(StatueAssisedInfo, statueId, roleId, factoryId, items, boxs);
};
