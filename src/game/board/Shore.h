#pragma once

#include <vector>

#include "engine/core/Math.h"

// The outline of a land, as if a ribbon were tied around it. It keeps a small land on the screen: whoever looks out to sea
// always has the land beside them.
class Shore {
public:
    Shore() = default;
    // Where the foot of the screen is covered, it counts more than the sides.
    explicit Shore(std::vector<Vec2> places, float foot = 1);
    bool Empty() const { return m_corners.empty(); }
    // The place nearest to a wish from which one may look. `window` is half of what is shown around it: when that holds the
    // whole land, the land stays in its middle.
    Vec2 Nearest(Vec2 wish, Vec2 window) const { return Closest(wish, window, {1, 1}); }
    // The one from which a thing at the land's edge is seen best: beside the middle rather than at a foot that counts
    Vec2 BestFor(Vec2 thing, Vec2 window) const { return Closest(thing, window, {1, m_foot}); }

private:
    Vec2 Closest(Vec2 wish, Vec2 window, Vec2 weight) const;

    std::vector<Vec2> m_corners;  // counterclockwise
    Vec2 m_centre, m_half;        // of the rectangle around them
    float m_foot = 1;
};
