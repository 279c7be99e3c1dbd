#pragma once

#include "engine/data/Record.h"

// A level of the zoo: what it takes to leave it, and what comes with it.
struct ZooLevelInfo {
    int experience = 0;
    std::vector<std::string> rewardIdList;
    std::vector<std::string> rewardNumList;
    int unlock = 0;

    RECORD(ZooLevelInfo, experience, rewardIdList, rewardNumList, unlock);
};
