#pragma once

#include <string>

#include "game/core/Hook.h"

// The island to which one can travel now, as the islands tell other maps.
struct OpenIsland {
    int name = 0;  // a text; 0 when there is none
    std::string picture;

    static inline Hook<void(OpenIsland& open)> tell;
};
