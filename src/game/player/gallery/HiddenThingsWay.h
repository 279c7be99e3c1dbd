#pragma once

#include "engine/core/Object.h"

// After the first differences somebody leads to the first hidden thing: through the gallery's halls, and once to the gallery. Who has
// had enough of it, or has turned away from it twice, is led no more.
class HiddenThingsWay {
public:
    // The player comes into the gallery.
    static void Enter();
    static bool Leads();
    // They have begun a picture.
    static void End();
    // All but this is dark in a hall or a chapter, as long as it leads. The arrow stands above it or below it (GuideBase).
    static void Point(const Object& hall, const Sought<Object>& target, int side, int text);
};
