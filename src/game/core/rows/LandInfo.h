#pragma once

#include "engine/data/Record.h"

// What a special plot of land offers, section by section.
struct LandInfo {
    int mapType = 0;
    std::vector<std::string> nameList;
    std::vector<std::string> itemList;

    RECORD(LandInfo, mapType, nameList, itemList);
};
