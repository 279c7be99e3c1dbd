#pragma once

#include "game/core/Hook.h"
#include "game/core/rows/ItemInfo.h"

// What nobody can use one more of isn't offered for gems or coins. Whoever knows of such things says so.
struct Demand {
    static inline Hook<bool(const ItemInfo& item)> isMet;
};
