#pragma once

#include <string>
#include <vector>

#include "engine/world/Grid.h"
#include "game/board/LandAreas.h"

// An island's land as a designer draws it: content/islands/701.txt. It begins with the ground and with what each letter
// stands for, then comes the map itself, a sign of two characters for each cell: its part of the island, and what stands
// on it. A capital letter stands on a locked cell, "#" locks an empty one, ".." is the sea. Part 0 is ground that nobody
// plays on, for the sights of the island: a letter with a picture of content/pictures/land.csv and its height. They may also
// swim in the sea, and one of them may be the harbour that takes cargo.
//     ground snow
//     ground 3 ice
//     a 5601
//     v volcano 230
//     w whale 80
//     l lighthouse 200 harbour
//     map
//     .w .. 0v 1a 1. 2A 2#
class IsolaMapData {
public:
    struct Sight {
        Cell cell;
        std::string picture;
        float height;
        bool swims, isHarbour;
    };

    // Its parts, by their number; none when nobody has drawn it.
    static const LandAreas::Areas& Of(int island) { return Read(island).parts; }
    static const std::vector<Sight>& SightsOf(int island) { return Read(island).sights; }
    static std::string File(int island);

private:
    struct Land {
        LandAreas::Areas parts;
        std::vector<Sight> sights;
    };
    static const Land& Read(int island);
    static Land ReadFile(int island);
};
