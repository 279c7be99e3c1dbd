#pragma once

#include "engine/data/Record.h"

// A look that a sight of the main map can wear. `type` is the sight's number, `img` the look's name: the number, "_", and
// which of them it is; 0 is what everybody has.
struct AoxianInfo {
    int id = 0;
    std::string name;
    std::string des;
    std::string type;
    std::string img;

    RECORD(AoxianInfo, id, name, des, type, img);
};
