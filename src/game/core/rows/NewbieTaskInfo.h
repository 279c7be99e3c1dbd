#pragma once

#include "engine/data/Record.h"
#include "game/core/rows/Goal.h"

// A task of the first days, as the table has it and as the player's record keeps it.
struct NewbieTaskInfo : Goal {
    int level = 0;
    int taskType = 0;
    std::string desc1;
    std::string desc2;

    RECORD(NewbieTaskInfo, level, taskType, desc1, desc2, needNum, icon, rewards, completeNum, isReward);
};
