#pragma once

#include <string>

#include "game/core/Deliveries.h"

// Things that this version doesn't know, out of chests, trees, letters or planes, wait in a plane of the main map that isn't shown.
// When a version knows them, it comes.
class HiddenPlane {
public:
    static bool IsIt(const FeiJiInfo& plane);
    static void Load(const std::string& itemId);
    // Before a map's planes are shown: what nobody knows leaves them.
    static void Sort(Deliveries& planes);
};
