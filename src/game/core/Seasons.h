#pragma once

#include <algorithm>

#include "game/core/PlayerView.h"

struct Seasons {
    // The finest chest of the season; before the first one there is another.
    static int Chest(int before = 1740) {
        static constexpr int kChests[] = {2404, 2409, 2414, 2419, 2424, 2429, 2434};
        int stage = PlayerView::Now().seasonStage();
        return stage <= 0 ? before : kChests[std::min(stage, int(std::size(kChests))) - 1];
    }
};
