#pragma once

#include "engine/data/Record.h"

// A crop or animal farm: its harvests, then its clearing.
struct FarmInfo {
    int type = 0;
    std::string itemId;
    int addExp1 = 0;
    int dropId1 = 0;
    int num = 0;
    int needTime1 = 0;
    int addExp2 = 0;
    int dropId2 = 0;
    int needTime2 = 0;
    int needTiLi = 0;
    std::string icon1;
    std::string icon2;
    std::string chanChuId;

    RECORD(FarmInfo, type, itemId, addExp1, dropId1, num, needTime1, addExp2, dropId2, needTime2, needTiLi, icon1,
           icon2, chanChuId);
};
