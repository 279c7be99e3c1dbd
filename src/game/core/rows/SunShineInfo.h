#pragma once

#include "engine/data/Record.h"

// What a drifting sun may give.
struct SunShineInfo {
    int sortIndex = 0;
    int type = 0;  // 1 for a tap, 2 for a video
    std::string itemIds;
    int weight = 0;
    int level = 0;
    int num = 0;
    int sceneType = 0;

    RECORD(SunShineInfo, sortIndex, type, itemIds, weight, level, num, sceneType);
};
