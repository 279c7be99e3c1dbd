#pragma once

#include <string>
#include <string_view>

class PicturePack;

// Saves a PNG that shows all pictures whose name begins with `start`, on a middle ground, for a look at them.
void WriteSheet(const PicturePack& pack, std::string_view start, const std::string& file);
