#pragma once

#include "engine/data/Record.h"

// Stars for a chest that is opened, and for one that is made by a merge.
struct BoxActStarInfo {
    int boxId = 0;
    int starNum1 = 0;
    int starNum2 = 0;

    RECORD(BoxActStarInfo, boxId, starNum1, starNum2);
};
