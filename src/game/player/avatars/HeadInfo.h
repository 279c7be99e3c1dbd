#pragma once

#include "engine/data/Record.h"

// An avatar and whether the player has it. The saved ones are copies of the table's rows.
struct HeadInfo {
    int id = 0;
    int type = 0;
    std::string canshu;
    std::string icon;
    int name = 0;
    int desc = 0;
    int state = 0;
    int watchTvTime = 0;
    int isRed = 0;

    RECORD(HeadInfo, id, type, canshu, icon, name, desc, state, watchTvTime, isRed);
};
