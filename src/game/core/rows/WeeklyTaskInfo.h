#pragma once

#include "engine/data/Record.h"
#include "game/core/rows/Goal.h"

// A task of the week, as the table has it and as the player's record keeps it.
struct WeeklyTaskInfo : Goal {
    int taskId = 0;
    int taskType = 0;
    int level = 0;
    std::string desc;
    int rewardPoint = 0;

    RECORD(WeeklyTaskInfo, taskId, taskType, level, icon, desc, needNum, rewards, rewardPoint, completeNum, isReward);
};
