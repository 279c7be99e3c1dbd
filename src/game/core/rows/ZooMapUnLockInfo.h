#pragma once

#include "engine/data/Record.h"

// What opens an area of the zoo.
struct ZooMapUnLockInfo {
    int maptype = 0;
    int zooLevel = 0;
    int unLocalAnimal = 0;
    int needGam = 0;
    float needMoney = 0;
    std::string position;

    RECORD(ZooMapUnLockInfo, maptype, zooLevel, unLocalAnimal, needGam, needMoney, position);
};
