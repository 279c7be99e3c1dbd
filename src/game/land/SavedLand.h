#pragma once

#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/MapTileInfo.h"

// The player's land as it is saved, so that it answers on every map.

// What lies there within the player's reach
Rec<ItemInfo> ItemOn(const MapTileInfo& tile);

// The cell of what comes first, or "": it has the least rank, and of equal ones a finger gets it. What has none isn't meant.
using CellRank = std::pair<int, int>;
std::string FirstCell(const std::function<std::optional<CellRank>(const MapTileInfo& tile, const ItemInfo& item)>& rankOf);

// The camera goes there, and an arrow stands over it, unless nothing gets on there by now.
void ShowCell(const std::string& cell);
