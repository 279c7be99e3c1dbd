#pragma once

#include <string>

#include "game/core/Hook.h"
#include "game/core/ItemReawrdInfo.h"

// A reward that is no thing, such as some minutes of something, says in its own words how much it is and what it brings.
struct RewardWords {
    static inline Hook<std::string(const ItemReawrdInfo& reward)> amount, meaning;
    // The item that comes in place of a thing that is of no more use
    static inline Hook<std::string(const ItemReawrdInfo& reward)> comes;
};
