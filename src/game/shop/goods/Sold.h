#pragma once

#include <vector>

#include "engine/core/Math.h"
#include "game/core/ItemReawrdInfo.h"

// What was paid for reaches the player: it is theirs, and saved, before anything is shown.
class Sold {
public:
    // Currencies fly to their counters, from the middle of the screen or from where they were sold. With anything else among
    // them, all is unpacked in the dialog of rewards.
    static void Give(const std::vector<ItemReawrdInfo>& goods);
    static void Give(const std::vector<ItemReawrdInfo>& goods, Vec3 from);
    // Whoever has bought something in a shop has done so for the tasks of the day and the week. Some ask for a certain thing.
    static void Count(const std::string& itemId = "");
    // A pack without what its buyer couldn't use: animals as long as there is no zoo.
    static std::vector<ItemReawrdInfo> Useful(std::vector<ItemReawrdInfo> goods);
};
