#pragma once

#include "engine/data/Record.h"

// A tip for those who wait.
struct LoadTipsInfo {
    int id = 0;
    std::string level;
    int scene = 0;
    int type = 0;
    std::string value;

    RECORD(LoadTipsInfo, id, level, scene, type, value);
};
