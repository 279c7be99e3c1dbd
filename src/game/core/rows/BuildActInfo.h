#pragma once

#include "engine/data/Record.h"

// One level of a star-collection event, as the table has it and as the event's record keeps it.
struct BuildActInfo {
    int level = 0;
    int needStar = 0;
    int rewardTili = 0;
    std::string rewardItem1;  // free row, an entry for each season stage
    std::string rewardNum1;
    std::string rewardItem2;  // paid row
    std::string rewardNum2;
    int state1 = 0;
    int state2 = 0;

    RECORD(BuildActInfo, level, needStar, rewardTili, rewardItem1, rewardNum1, rewardItem2, rewardNum2, state1, state2);
};
