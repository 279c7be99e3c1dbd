/*
 * Holds one farm as plain data; ZooRows looks it up by itemId, which is text here.
 */
#pragma once

#include "engine/data/Record.h"

// A farm of the zoo.
struct ZooFarmInfo {
    int type = 0;
    std::string itemId;
    int dropId = 0;
    int dropTimes = 0;
    int growTime = 0;
    std::string growIcon;
    std::string yuandiId;

    RECORD(ZooFarmInfo, type, itemId, dropId, dropTimes, growTime, growIcon, yuandiId);
};
