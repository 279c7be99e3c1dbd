#pragma once

#include "engine/data/Record.h"

// Stamina under a scratch card, with its weight for each band of player levels.
struct GuaGuaCaiInfo {
    int tili = 0;
    int weight8 = 0;
    int weight10 = 0;
    int weight12 = 0;
    int weight14 = 0;
    int weight16 = 0;
    int weight18 = 0;
    int weight20 = 0;
    int weight21 = 0;

    RECORD(GuaGuaCaiInfo, tili, weight8, weight10, weight12, weight14, weight16, weight18, weight20, weight21);
};
