#pragma once

#include "engine/data/Record.h"
#include "game/core/rows/Goal.h"

// A task of the day, as the table has it and as the player's record keeps it.
struct DailyTaskInfo : Goal {
    int taskId = 0;
    int taskType = 0;
    int level = 0;
    std::string desc;

    RECORD(DailyTaskInfo, taskId, taskType, level, icon, desc, needNum, rewards, completeNum, isReward);
};
