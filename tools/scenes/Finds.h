#pragma once

#include <string>
#include <vector>

#include "PackFile.h"
#include "Stage.h"

// Where a difference or a hidden thing can be tapped: a rounded outline around all of it that can be seen.
struct FindPlace {
    std::vector<Vec2> outline;  // from the picture's upper left corner
    Vec2 least, most;           // its box
    int seen = 0;               // pixels
};

// Of two pictures, where they differ; of one, what is hidden there. By the finds' numbers.
std::vector<FindPlace> FindPlaces(const Scene& scene, const std::vector<Painting>& paintings);

// The rows that the game reads, with lengths from each picture's middle, upwards.
std::string DifferencesRow(const Scene& scene, const std::vector<FindPlace>& places);
std::string ThingsRow(const Scene& scene, const std::vector<FindPlace>& places);
std::string PartsRow(const Scene& scene, const std::vector<FindPlace>& places);

// A hidden thing as far as it can be seen, with its shadow: laid over the picture without it, it gives the whole one.
// What it takes with it is taken out of `whole`. Light stays as thin as it is.
Raster CutOut(Painting& whole, const Raster& bare, const FindPlace& place, int find, bool isLight = false);
