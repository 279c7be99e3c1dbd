#pragma once

#include <string>
#include <vector>

#include "game/core/Hooks.h"

// What producers give. It is rolled when the work is done, kept in their record, and placed on the board when the player
// takes it.
struct Goods {
    using List = std::vector<std::string>;

    // A row of the drop table, with what running events add for the stamina that the work has cost.
    static List Roll(int dropId, int stamina = 0);
    static inline Hook<void(List& goods, int stamina)> eventAdds;
    // What an event has put in is worth nothing when it is over by the time the player comes for it.
    static void RemoveOutdated(List& goods);
    static inline Hook<bool(const std::string& itemId)> isOutdated;
};
