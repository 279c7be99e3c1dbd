#pragma once

class BaseItem;
struct ItemInfo;

// What work on the main map is worth, for the events that count it in stars.
struct WorkStars {
    // A building site that took so long
    static int OfSite(const ItemInfo& info, int seconds);
    // A chest that has been merged
    static int OfChest(const ItemInfo& info);
    // What waits for such work now
    static bool IsToBuild(const BaseItem& item);
    static bool AsksForStamina(const BaseItem& item);
};
