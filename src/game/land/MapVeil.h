#pragma once

// Darkens the main map behind what is to stand out from it, and takes the display away where it would be in the way.
struct MapVeil {
    static void Show(bool shown);
    static void ShowDisplay(bool shown);
};
