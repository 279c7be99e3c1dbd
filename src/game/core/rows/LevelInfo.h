#pragma once

#include "engine/data/Record.h"

// A level of the player: what it takes to leave it, and what comes with the next.
struct LevelInfo {
    int level = 0;
    int needExp = 0;
    std::vector<std::string> rewardList;
    std::vector<std::string> rewardNumList;
    int maxTiLi = 0;
    std::vector<std::string> mapTypeList;

    RECORD(LevelInfo, level, needExp, rewardList, rewardNumList, maxTiLi, mapTypeList);
};
