#pragma once

struct ItemInfo;

// What work on the main map is worth, for the events that count it in stars.
struct WorkStars {
    // A building site that took so long
    static int OfSite(const ItemInfo& info, int seconds);
    // A chest that has been merged
    static int OfChest(const ItemInfo& info);
};
