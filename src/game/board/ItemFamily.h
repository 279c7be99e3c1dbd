#pragma once

#include <string>
#include <vector>

// An item's whole family, from the smallest on. Two chains may end in one item, which stands beside both.
struct ItemFamily {
    std::vector<std::string> first, second;
    std::string joint;
    bool isOpen = false;  // nothing in it must be found first

    // As the main map's picture book has it. Things of events aren't in it: theirs is what they merge into. Empty for what
    // stands alone.
    static ItemFamily Of(const std::string& itemId);
};
