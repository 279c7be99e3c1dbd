/*
 * Fills the list of goods piece by piece and sums it up by kind; a count of zero or less loads
 * nothing.
 */
#include "game/core/FeiJiInfo.h"

#include <algorithm>

void FeiJiInfo::Load(const std::string& itemId, int count) {
    itemList.insert(itemList.end(), size_t(std::max(0, count)), itemId);
}

std::vector<std::pair<std::string, int>> FeiJiInfo::Kinds() const {
    std::vector<std::pair<std::string, int>> kinds;
    for (const std::string& id : itemList) {
        // Kinds keep the order of their first piece: a, b, a gives a 2, b 1.
        auto known = std::find_if(kinds.begin(), kinds.end(), [&](const auto& kind) { return kind.first == id; });
        if (known == kinds.end())
            kinds.emplace_back(id, 1);
        else
            ++known->second;
    }
    return kinds;
}
