#pragma once

#include <string>
#include <vector>

#include "game/core/Hooks.h"

// What producers give. It is rolled when the work is done, kept in their record, and placed on the board when the player
// takes it.
struct Goods {
    using List = std::vector<std::string>;

    // A row of the drop table
    static List Roll(int dropId);
    // Events take part when they are somebody's pay for work: some add things for the stamina that it has cost, others better
    // what is there.
    static void AskEvents(List& goods, int stamina = 0);
    static inline Hook<void(List& goods, int stamina)> eventAdds;
    static inline Hook<void(List& goods)> eventBetters;
    // What an event has put in, also into a tree, is worth nothing when it is over by the time the player comes for it.
    static void RemoveOutdated(List& goods);
    static inline Hook<bool(const std::string& itemId)> isOutdated;
};
