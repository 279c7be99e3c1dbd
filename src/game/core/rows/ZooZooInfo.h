#pragma once

#include "engine/data/Record.h"

// An animal. Those of one type merge from level to level.
struct ZooZooInfo {
    int itemId = 0;
    int quality = 0;  // 1 green, 2 blue, 3 red
    int variety = 0;
    int level = 0;
    int type = 0;
    int AnimalId = 0;
    int Habitat = 0;

    RECORD(ZooZooInfo, itemId, quality, variety, level, type, AnimalId, Habitat);
};
