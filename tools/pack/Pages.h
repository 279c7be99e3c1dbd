#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/draw/PicturePack.h"

// A picture on its way to a page. Its pixels are fresh, or still lie on a page of the last pack.
struct PageItem {
    std::string name, group;
    PackedPicture place{};
    std::vector<uint8_t> fresh;
    const uint8_t* kept = nullptr;
    int keptPixelsPerRow = 0;
};

// Finds each picture its page and place. A group begins where the one before it ended, so that it needs few pages.
// Gives the number of pages.
int Arrange(std::vector<PageItem>& items);

// Puts a new pack in the place of the old one. A reader that has the old one open keeps it whole.
void WritePack(const std::string& folder, std::vector<PageItem>& items, int pages);
