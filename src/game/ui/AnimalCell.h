#pragma once

#include "engine/core/Object.h"

// An animal among the gifts, on the colour of its rarity: green, blue or red, which one to three dots tell, too. The cell is a
// picture with "icon" and "num", and "lock" for one that is still to come.
class AnimalCell {
public:
    static void Show(Object& cell, int animalId, int count);
    // Only the plate behind an animal; that of one to come for 0
    static void ShowPlate(Object& cell, int animalId);
};
