#pragma once

// Darkens the main map behind what is to stand out from it, and takes the display away where it would be in the way.
struct MapVeil {
    static constexpr int onTheGround = -500, overAll = 1050;  // its order there: below all signs, or also over planes
    static void Show(bool shown, int order = onTheGround);
    static void ShowDisplay(bool shown);
};
