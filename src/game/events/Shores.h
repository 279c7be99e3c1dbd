#pragma once

#include <functional>

#include "game/core/Hook.h"

// Shores that an event gives away as plans, one part after another. Whoever has the coast answers.
struct Shores {
    // It can be built here, and the player doesn't have it.
    static inline Hook<bool(int shore)> canBeWon;
    static constexpr int kParts = 4;
    // How many of its parts the player has
    static inline Hook<int(int shore)> partsWon;
    // Shows it on the player's own coast, with so many of its parts, then calls back. False away from the main map.
    static inline Hook<bool(int shore, int parts, const std::function<void()>& then)> looksAt;
    // The player has the plan of a part, counted from 1. With the last one the shore is theirs.
    static inline Hook<void(int shore, int part)> planWon;
};
