#pragma once

#include <string_view>

#include "Picture.h"

// The places in which scenes are set: rooms, meadows, the sea and what lies below it. The same name always gives the same
// place, in any size.
bool IsPlace(std::string_view name);
Raster DrawPlace(std::string_view name, int width, int height);
// What lies over all that stands there: dusk, rays of light, falling snow.
void DrawWeather(Raster& scene, std::string_view name);
