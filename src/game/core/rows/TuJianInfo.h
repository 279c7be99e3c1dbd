#pragma once

#include "engine/data/Record.h"

// An entry of the picture book.
struct TuJianInfo {
    int bigType = 0;  // the book's tab
    int type = 0;     // the row within the tab
    int paixu = 0;    // the place within the row
    int coinReward = 0;
    std::string itemId;
    int addShow = 0;
    std::string bigName;
    std::string name;
    std::string desc;
    int activityId = 0;
    int dressId = 0;
    int starNum = 0;

    RECORD(TuJianInfo, bigType, type, paixu, coinReward, itemId, addShow, bigName, name, desc, activityId, dressId,
           starNum);
};
