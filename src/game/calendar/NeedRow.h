#pragma once

#include <vector>

#include "engine/core/Object.h"
#include "game/core/ItemReawrdInfo.h"

// What somebody asks for, side by side, and how much of it lies on the main map. Its children are the places: each with a
// `RewardCell` or an "icon", with "num" and "check".
class NeedRow : public Component {
public:
    void Show(const std::vector<ItemReawrdInfo>& needs);
};
