#pragma once

#include <string>

class ItemCreateFactory;

// Some of an island's people go when they have what they want. Until then others wait, and things that change when they
// are gone.
class IslandPeople {
public:
    // Whoever things of this family wait for: those that change when somebody is gone
    static bool HasGone(const std::string& family, const ItemCreateFactory& board);
    // After a start, and whenever one of them has gone
    static void UpdateWaiting(ItemCreateFactory& board);
};
