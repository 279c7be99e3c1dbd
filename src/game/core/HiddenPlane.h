#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/core/Deliveries.h"

// Things that this version doesn't know, out of chests, trees, letters or planes, wait in a plane of the main map that isn't shown.
// When a version knows them, it comes.
class HiddenPlane {
public:
    static bool IsIt(const FeiJiInfo& plane);
    static void Load(const std::string& itemId);
    // What players see of another plane's cargo. The rest changes planes when it is unloaded.
    static std::vector<std::pair<std::string, int>> SeenIn(const FeiJiInfo& plane);
};
