#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "game/core/rows/MapTileInfo.h"

class Object;

// What one sees of a board's things: nothing behind a building, somebody who stands there, a bubble or the open panel.
class InSight {
public:
    InSight();  // of the player's land
    explicit InSight(const Object& board);
    bool Shows(const Object& thing) const;
    // What would come to stand on a free cell of the player's land, where things also float or are tall.
    bool Holds(const MapTileInfo& cell) const;
    // The nearest such cell or, where there is none, the nearest free one; none on a full board.
    static Rec<MapTileInfo> Nearest(Cell from);
    // Whether the screen shows what stands there, beside the cards of its display.
    static bool OnScreen(Vec3 stand);

private:
    void AddPictures(const Object& part, float foot);  // what is shown of a thing, and below it
    bool IsFree(Vec3 stand) const;

    struct Picture {
        Rect place;
        float foot;  // of its thing: what lies further up is behind it
    };
    std::vector<Picture> m_pictures;
    std::vector<Rect> m_bubbles;
    std::set<std::string> m_hidden;  // cells behind what one sees through at times
};
