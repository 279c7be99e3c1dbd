#pragma once

#include "engine/data/Record.h"

// What may fall out of a farm or a box of the zoo.
struct ZooDropInfo {
    int zooDropId = 0;
    std::string desc;
    std::string fixedDrop;
    std::string randomDropNum;
    std::string randomDrop;
    std::string greenDrop;
    std::string blueDrop;
    std::string redDrop;

    RECORD(ZooDropInfo, zooDropId, desc, fixedDrop, randomDropNum, randomDrop, greenDrop, blueDrop, redDrop);
};
