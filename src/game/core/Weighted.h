#pragma once

#include <string>
#include <string_view>
#include <vector>

// Picks by weight in the two forms that the game has. Both draw once.
class Weighted {
public:
    // "id,weight;id,weight": sorted by weight, the first whose running total is at least the draw. So the lightest wins
    // one chance more than its weight.
    static std::string PickEntry(std::string_view entries);
    // The place of the first weight at which the running total exceeds the draw; 0 when none does.
    static int PickPlace(const std::vector<int>& weights);
};
