#pragma once

#include "engine/core/Math.h"
#include "game/core/Hook.h"

// Packs of pet cards that the player opens, by their items. The album tells of them.
struct CardPacks {
    // Its cards are drawn, and saved with whatever others make of it.
    static inline Hook<void(int pack)> opened;
    // The player sees it open.
    static inline Hook<void(int pack, Vec3 place)> shown;
};
