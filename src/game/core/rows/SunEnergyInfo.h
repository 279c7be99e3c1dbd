#pragma once

#include "engine/data/Record.h"

// One step of the stamina suns: how likely they are and what each gives, for either kind of the boost.
struct SunEnergyInfo {
    int num = 0;
    float gailv1 = 0;
    std::string tilinum1;
    float gailv2 = 0;
    std::string tilinum2;
    int weight1 = 0;
    int weight2 = 0;
    int weight3 = 0;

    RECORD(SunEnergyInfo, num, gailv1, tilinum1, gailv2, tilinum2, weight1, weight2, weight3);
};
