#pragma once

#include <string>

#include "Picture.h"

// Writes a picture without transparent parts as FILE, and makes its folder. Throws where that fails.
void SaveJpeg(const Raster& picture, const std::string& file);
