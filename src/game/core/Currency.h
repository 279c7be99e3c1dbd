#pragma once

#include "game/core/PlayInfoCtl.h"

// What the profile counts and a map's counters show.
struct Currency {
    int itemId;
    int PlayInfo::*amount;
    void (PlayInfoCtl::*show)(int count);  // moves the number that the screen shows
    const char* sound;                     // of icons that arrive; or none

    static const std::vector<Currency>& All();
    // None when it is something else.
    static const Currency* Of(int itemId);
};
