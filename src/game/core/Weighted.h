#pragma once

#include <string>
#include <string_view>
#include <vector>

// Picks by weight in the two forms that the game has: the first entry whose running total is at least the draw, and the
// first whose running total exceeds it. In the first form the first entry wins one chance more than its weight, so even
// one of weight 0 comes up. Each pick draws once.
class Weighted {
public:
    // At least. From "id,weight;id,weight", lightest first; the id that wins, or "" when there is none.
    static std::string PickEntry(std::string_view entries);
    // At least. From a list of "id,weight" in its own order.
    static std::string PickInOrder(const std::vector<std::string>& entries);
    // Exceeds. The place of the weight that wins; 0 when none does.
    static int PickPlace(const std::vector<int>& weights);
};
