#pragma once

#include "engine/core/Math.h"
#include "game/core/Hook.h"

// What the zoo offers for money when something has gone well
class ZooOffers {
public:
    // A new family has been met.
    static void LevelReached();
    // More animals of a kind could have been bought, and weren't. They wait over this place.
    static inline Hook<void(int animal, Vec3 place)> declined;
};
