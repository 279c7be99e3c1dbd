#pragma once

#include <string>

#include "engine/world/TileMap.h"
#include "game/events/coast/SeaboardView.h"

// The ground of a coast in its dialog, made of the map's own cells: land, with a lane to the stalls, and the shore before it.
class SeaboardGround : public Component {
public:
    // So many parts stand; the shore is bare where the others lie in ruins.
    void Show(const SeaboardView& coast, int built);

    std::string land, lane, shore;
    std::string tint = "#FFFFFF";

private:
    std::string TileOf(Cell cell, const SeaboardView& coast, int built) const;

    Ref<TileMap> m_tiles;
};
