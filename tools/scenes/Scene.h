#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Vec2.h"

// Something that stands, lies or hangs in a scene.
struct Thing {
    int find = -1;            // the difference, the hidden thing, or what moves in a jigsaw, to which it belongs
    int side = 0;             // 1 as it was painted, 2 as it is now, or when a jigsaw has moved; 0 both
    std::string kind, name;   // "friend" 10, "furniture" table, or "" and a layer of a picture's recipe
    Vec2 foot;                // the middle of the line on which it stands, from the upper left corner
    float size = 0;
    float turn = 0;
    bool flip = false, inAir = false;
    std::string look;         // options of colour
    std::string place;        // file and line

    bool IsLight() const { return kind == "furniture" && name == "glow"; }
};

struct Scene {
    std::string id;
    int game = 0, chapter = 0, level = 0;  // none for a wall or a table, before which games are played
    std::string place;
    std::vector<Thing> things;  // from back to front

    bool IsPair() const { return game == 1; }
    bool IsJigsaw() const { return game == 3; }
    int Width() const { return game == 0 ? 1640 : game == 1 ? 780 : game == 2 ? 1240 : 1004; }
    int Height() const { return game == 0 ? 750 : game == 1 ? 720 : game == 2 ? 880 : 574; }
    int Finds() const;  // how many
};

// All scenes of a folder. Throws with all that is wrong in its tables, by file and line.
std::vector<Scene> ReadScenes(const std::string& folder);
