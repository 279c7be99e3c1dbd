#pragma once

#include "Picture.h"

// Smaller, each pixel the mean of what it takes the place of. Only the part between top and bottom, in pixels.
Raster Shrunk(const Raster& picture, int width, int height, float top = 0, float bottom = 0);

// The same picture before anybody has painted it: pencil lines on cream paper.
Raster Sketched(const Raster& picture);
