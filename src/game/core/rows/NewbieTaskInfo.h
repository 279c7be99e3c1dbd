#pragma once

#include "engine/data/Record.h"

// A task of the first days, as the table has it and as the player's record keeps it.
struct NewbieTaskInfo {
    int level = 0;
    int taskType = 0;
    std::string desc1;
    std::string desc2;
    int needNum = 0;
    std::string icon;
    std::string rewards;
    int completeNum = 0;
    int isReward = 1;  // 1 running, 0 done, 2 reward taken

    RECORD(NewbieTaskInfo, level, taskType, desc1, desc2, needNum, icon, rewards, completeNum, isReward);
};
