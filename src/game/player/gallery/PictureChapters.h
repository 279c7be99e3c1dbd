#pragma once

#include <string>

#include "game/player/gallery/FindFaultRows.h"

// What opens the chapters of the picture games, and which of them have something new.
struct PictureChapters {
    static constexpr int kJigsawLevel = 8;  // of the player

    // Some are only shown once the one before them can be reached.
    static bool IsListed(int type, int chapter);
    static LevelState StateOf(int type, int chapter);
    // How many friends have to be awake, or the player's level
    static int NeedOf(int type, int chapter);
    // Open since lately, and nobody has looked at its pictures yet.
    static bool IsNew(int type, int chapter);

    // Something in a game is new, or a chest waits.
    static bool Calls(int type);
    static bool AnyCalls();
};
