#pragma once

#include "game/core/Hook.h"

// The phone's back key closes the dialog on top, if a finger could: by its cross, or beside it.
class BackKey {
public:
    static void Press();
    // On the free map: whoever had something open there, and has closed it, says so.
    static inline Hook<bool()> onMap;
};
