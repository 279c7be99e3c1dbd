#pragma once

#include <string>

#include "engine/data/Record.h"

// What one sees first where the fog over an area lifts: this stands for the area wherever it is spoken of.
struct LandPlace {
    int mapType = 0;
    std::string picture, beside;
    RECORD(LandPlace, mapType, picture, beside);
};
