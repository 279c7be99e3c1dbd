#pragma once

#include <vector>

#include "engine/core/Math.h"
#include "game/core/rows/MapTileInfo.h"

// What one would see of a thing that comes to stand on a free cell of the player's land: nothing behind a building, a bubble,
// something that floats there, or something tall.
class InSight {
public:
    InSight();
    bool Holds(const MapTileInfo& cell) const;
    // The nearest such cell or, where there is none, the nearest free one; none on a full board.
    static Rec<MapTileInfo> Nearest(Cell from);

private:
    struct Picture {
        Rect place;
        float foot;  // of its thing: what lies further up is behind it
    };
    std::vector<Picture> m_pictures;
    std::vector<Rect> m_bubbles;
};
