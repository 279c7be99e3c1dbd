#pragma once

#include "engine/data/Record.h"

// The texts of an area of the fairy town.
struct FairytownLanguage {
    int sortId = 0;
    int areaid = 0;
    int areaname = 0;
    int lan1 = 0;
    int lan2 = 0;
    std::string randomstr;

    RECORD(FairytownLanguage, sortId, areaid, areaname, lan1, lan2, randomstr);
};
