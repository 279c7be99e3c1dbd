#pragma once

#include "engine/data/Record.h"

// What opens an area of the main map.
struct MapUnLockInfo {
    int mapType = 0;
    int needRole = 0;
    int needLevel = 0;
    int needMagic = -1;  // also where it can't be read: that one stays shut
    int needGem = 0;
    float needMoney = 0;
    int show = 0;
    int totalnum = 0;
    int addExp = 0;

    RECORD(MapUnLockInfo, mapType, needRole, needLevel, needMagic, needGem, needMoney, show, totalnum, addExp);
};
