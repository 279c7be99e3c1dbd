#pragma once

#include "engine/core/Object.h"

class LandSellPacks {
public:
    // Puts the pack of a star level on sale and shows it. None while another one stands, or when the level has none.
    static Object* LevelReached(int level);
};
