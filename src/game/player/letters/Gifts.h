#pragma once

#include <string>
#include <vector>

#include "game/core/ItemReawrdInfo.h"

// What the server gives, as the game's rewards.
class Gifts {
public:
    // Without what is nothing.
    static std::vector<ItemReawrdInfo> Money(std::vector<ItemReawrdInfo> money);
    // Of texts such as "2100|3"; one without a count is one.
    static std::vector<ItemReawrdInfo> Items(const std::vector<std::string>& props);
    // Pets' cards and the explorers' stamina, until there are pets and explorers who say how they are paid.
    static bool IsForLater(const std::string& itemId);
};
