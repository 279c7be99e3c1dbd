#pragma once

#include "engine/data/Record.h"

// A box of the zoo and what its dialog tells of it.
struct ZooBoxInfo {
    int itemId = 0;
    int type = 0;
    int red = 0;
    int blue = 0;
    int green = 0;
    int qita = 0;
    int list = 0;
    std::string greenNum;
    std::string blueNum;
    std::string redNum;

    RECORD(ZooBoxInfo, itemId, type, red, blue, green, qita, list, greenNum, blueNum, redNum);
};
