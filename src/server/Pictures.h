#pragma once

#include <string>

// "image/png", "image/jpeg" or "image/webp" for the bytes of a picture that is whole and of a size that devices can
// show. Empty for anything else.
std::string PictureType(const std::string& bytes);
