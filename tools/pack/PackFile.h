#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "Picture.h"
#include "engine/draw/PicturePack.h"

// A picture on its way to the pack. It is fresh, or still lies in the last one.
struct PackItem {
    std::string name, group;
    PackedPicture place{};
    std::vector<uint8_t> fresh;
    const PicturePack* kept = nullptr;
};

void Take(const Picture& picture, PackItem& item);
// From the last pack, as it is
void Keep(const PicturePack& old, const PackedPicture& picture, PackItem& item);

// Puts a new pack in the place of the old one, each group's pictures side by side. A reader that has the old one open
// keeps it whole.
void WritePack(const std::string& folder, std::vector<PackItem>& items);
