#pragma once

#include "engine/data/Record.h"

// The cells that a magic item of the zoo opens. It stands on the first.
struct ZooItemOpenInfo {
    int level = 0;
    std::vector<std::string> openList;
    std::string positon;

    RECORD(ZooItemOpenInfo, level, openList, positon);
};
