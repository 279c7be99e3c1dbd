#pragma once

#include "engine/data/Record.h"

// One part of an area of the fairy town.
struct FairytownConfig {
    int sortid = 0;
    int areaid = 0;
    int partid = 0;
    int parttype = 0;
    int needid = 0;
    std::string drops;  // what the town's drops give while it is being built

    RECORD(FairytownConfig, sortid, areaid, partid, parttype, needid, drops);
};
