#pragma once

#include <string>

#include "engine/data/Record.h"

// Stars for building: a table's row by the seconds that the work takes, and what a site of the player has promised.
struct BuildActStarInfo {
    int time = 0;
    int starNum = 0;
    std::string position;
    RECORD(BuildActStarInfo, time, starNum, position);
};
