#pragma once

#include "engine/data/Record.h"

// A task of the day, as the table has it and as the player's record keeps it.
struct DailyTaskInfo {
    int taskId = 0;
    int taskType = 0;
    int level = 0;
    std::string icon;
    std::string desc;
    int needNum = 0;
    std::string rewards;
    int completeNum = 0;
    int isReward = 1;  // 1 running, 0 done, 2 reward taken

    RECORD(DailyTaskInfo, taskId, taskType, level, icon, desc, needNum, rewards, completeNum, isReward);
};
