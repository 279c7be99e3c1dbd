#pragma once

#include <optional>
#include <vector>

#include "engine/core/Math.h"

// What one sees of the map when the camera has come to rest: nothing behind its display's counters, cards and buttons, nor behind the
// line at the bottom or a tip.
class ClearView {
public:
    ClearView();
    // Whether all that stands there is seen, also with an arrow over it: as it is, or with the camera elsewhere
    bool Shows(const std::vector<Vec3>& stands) const { return ShowsFrom(m_seen.Centre(), stands); }
    bool ShowsFrom(Vec2 camera, const std::vector<Vec3>& stands) const;
    // And none of it at the screen's edge, where the map moves away below a finger that carries something there
    bool ShowsWellFrom(Vec2 camera, const std::vector<Vec3>& stands) const;
    // The place from which the camera shows it all, near to where it would like to be; none where one view can't.
    std::optional<Vec2> PlaceFor(const std::vector<Vec3>& stands, Vec2 wish) const;

private:
    Rect m_seen;
    std::vector<Rect> m_covered;
};
