#pragma once

#include <string>
#include <vector>

// An item's whole family, from the smallest on. Two chains may end in one item, which stands beside both.
struct ItemFamily {
    std::vector<std::string> first, second;
    std::string joint;

    // As the main map's picture book has it; empty when the item isn't in it.
    static ItemFamily InBook(const std::string& itemId);
};
