#pragma once

#include <string>

#include "game/core/Hook.h"

// The island that is open now, or else the last one, as the islands tell other maps.
struct LastIsland {
    int name = 0;  // a text; 0 when there has been none
    std::string picture;

    static inline Hook<void(LastIsland& island)> tell;
};
