#pragma once

#include <string>
#include <vector>

#include "game/core/Hook.h"
#include "game/core/ItemReawrdInfo.h"

// What the server gives, as the game's rewards.
class Gifts {
public:
    // Whether the player is on an island of the season: only there its stamina is worth something.
    static inline Hook<bool()> islandRuns;
    // The same for the explorers' stamina, and whether their only expedition is still to come
    static inline Hook<bool()> expeditionRuns, expeditionComes;

    // Without what is nothing.
    static std::vector<ItemReawrdInfo> Money(std::vector<ItemReawrdInfo> money);
    // Of texts such as "2100|3"; one without a count is one. What the explorers can't use now is of use at home.
    static std::vector<ItemReawrdInfo> Items(const std::vector<std::string>& props);
    // Whether the player can have all of these: a newer game may know more.
    static bool AreKnown(const std::vector<std::string>& props);
    // The explorers' stamina before their expedition
    static bool IsForLater(const std::string& itemId);
};
