#pragma once

#include "game/board/LandAreas.h"

// An island's land as a designer draws it: content/islands/701.txt. It begins with the ground and with what each letter
// stands for, then comes the map itself, a sign of two characters for each cell: its part of the island, and what stands
// on it. A capital letter stands on a locked cell, "#" locks an empty one, ".." is the sea.
//     ground snow
//     ground 3 ice
//     a 5601
//     map
//     .. 1a 1. 2A 2#
class IsolaMapData {
public:
    // Its parts, by their number; none when nobody has drawn it.
    static const LandAreas::Areas& Of(int island);
    static std::string File(int island);
};
