#pragma once
#include "Recipe.h"

// Renders one note of an instrument as it sounds in a dry room, until it has died away.
std::vector<float> PlayNote(const Instrument& instrument, const Note& note, int rate);
