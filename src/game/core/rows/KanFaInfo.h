#pragma once

#include "engine/data/Record.h"

// One step of felling a tree, a rock or an event's object.
struct KanFaInfo {
    int paixu = 0;
    std::string itemId;
    int step = 0;
    std::string desc;
    int needTiLi = 0;
    int needTime = 0;
    int addExp = 0;
    int dropId = 0;
    std::string lastDropId;  // takes the object's place after the last step
    int roleType = 0;

    RECORD(KanFaInfo, paixu, itemId, step, desc, needTiLi, needTime, addExp, dropId, lastDropId, roleType);
};
