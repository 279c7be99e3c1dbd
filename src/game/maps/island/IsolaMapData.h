#pragma once

#include <string>
#include <vector>

#include "engine/world/Grid.h"
#include "game/board/LandAreas.h"

// An island's land as a designer draws it: content/islands/701.txt. It begins with its theme and with what is different
// there; then comes the map itself, a sign of two characters for each cell: its part of the island, and what stands on it.
// What the letters stand for is the same everywhere (signs.txt). A capital letter stands on a locked cell, "#" locks an
// empty one, ".." is the sea. Part 0 is ground that nobody plays on, for the sights of the island: a letter with a picture
// of content/pictures/land.csv and its height. They may also swim in the sea, and one of them may be the harbour that takes
// cargo. One may shine, have a part that turns (land/mill_turning), or name what rises from it: "smoke" is the layout
// sight_smoke, a hundred units of which are the sight's height. They lie under the clouds of the part beside them, on its ground. A letter may lay another ground, for a path.
//     theme snow
//     ground 3 ice
//     a 5601
//     ^ volcano 230
//     @ whale 80
//     ! lighthouse 200 harbour
//     | lamp 84 shines
//     & mill 220 turns
//     - lays path
//     map
//     .@ .. 0^ 1a 1. 2A 2#
// A sight that looks like what this island's people want gives way to another (lookalikes.txt).
// A theme (content/islands/themes) says the same for all islands of its look, and what the sea, the air and the music are
// like there; tools/isles reads in it how things look and what is told on arrival, and makes the land of those islands that
// nobody has drawn.
class IsolaMapData {
public:
    struct Sight {
        Cell cell;
        std::string picture;
        float height;
        bool swims = false, isHarbour = false, shines = false, turns = false;
        std::string around;  // a layout
    };

    struct Look {
        std::string sea = "world/water", weather, tune = "bgm_island";  // a picture, a layout, a sound
        std::string clouds = "#FFFFFF";  // the colour of the light on them
        int talks = 0;  // the first of its stories: on arrival, then one after each of the first tasks
    };

    // Its parts, by their number; none when there is no such island.
    static const LandAreas::Areas& Of(int island) { return Read(island).parts; }
    static const std::vector<Sight>& SightsOf(int island) { return Read(island).sights; }
    static const Look& LookOf(int island) { return Read(island).look; }
    // The name of its theme, without reading all of its land
    static std::string ThemeOf(int island);
    // The island in small
    static std::string PictureOf(int island);

private:
    struct Land {
        LandAreas::Areas parts;
        std::vector<Sight> sights;
        Look look;
    };
    static const Land& Read(int island);
    static Land ReadLand(int island);
};
