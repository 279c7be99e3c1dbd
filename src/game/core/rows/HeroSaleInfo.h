#pragma once

#include "engine/data/Record.h"

// A day's offer for the character that a new main task asks for.
struct HeroSaleInfo {
    int sortId = 0;
    int taskId = 0;
    std::string roleId;
    std::string rewardstr;
    float needdollar = 0;

    RECORD(HeroSaleInfo, sortId, taskId, roleId, rewardstr, needdollar);
};
