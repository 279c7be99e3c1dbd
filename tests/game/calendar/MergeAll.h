#pragma once

#include <map>
#include <string>

#include "game/core/rows/ItemRows.h"

// Merges what somebody has gathered, three at a time, as long as there are three of anything. Gives what that is worth to an
// event of their family.
inline int MergeAll(std::map<std::string, int>& things) {
    int worth = 0;
    for (bool merged = true; merged;) {
        merged = false;
        for (auto& [item, count] : things) {
            const auto made = ItemRows::GetItemInfoById(ItemRows::GetItemInfoById(item)->composeId);
            if (count < 3 || !made)
                continue;
            count -= 3;
            ++things[made->itemId];
            worth += made->eatExp;
            merged = true;
            break;
        }
    }
    return worth;
}
