#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "game/core/ItemReawrdInfo.h"

// Rewards on their way from a dialog to the player. They are the player's, and saved, before anything flies: currencies
// in the profile, items in the bag until the board has them.
class Rewards {
public:
    static std::vector<ItemReawrdInfo> Of(const std::vector<std::string>& ids, const std::vector<std::string>& counts);
    static void Grant(const std::vector<ItemReawrdInfo>& rewards);
    // Currencies fly to their counters, items drop onto the land as far as there is room.
    static void Fly(const std::vector<ItemReawrdInfo>& rewards, Vec3 from);
    // Copies the row's first cell for each reward; they pop up one after another.
    static void Show(Object* row, const std::vector<ItemReawrdInfo>& rewards, float delay = 0);
};
