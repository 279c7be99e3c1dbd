#pragma once

#include <string>

#include "engine/core/Object.h"

// An animal among the gifts, on the colour of its rarity: green, blue or red. The cell is a picture with "icon" and "num",
// and "lock" for one that is still to come.
class AnimalCell {
public:
    static void Show(Object& cell, int animalId, int count);
    // The picture behind an animal
    static std::string Back(int animalId);
};
