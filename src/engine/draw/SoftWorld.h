#pragma once

#include <cstdint>

#include "engine/core/Math.h"

class Painter;

// What stands in the world, out of focus, as it was when this was first painted. It is drawn once, and is a small picture then.
// It is looked at in one frame and softened in the next, so that none costs much.
class SoftWorld {
public:
    SoftWorld() = default;
    SoftWorld(const SoftWorld&) {}  // a copy looks for itself
    ~SoftWorld() { Forget(); }

    // Over all of a box that covers the view
    void Paint(Painter& painter, Rect box);
    // Until then it wants to be painted again.
    bool IsSoft() const { return m_isSoft; }
    void Forget();

private:
    void Look();
    void Soften();
    void Keep(int canvas);

    int m_canvas = -1;
    bool m_isSoft = false;
    uint32_t m_life = 0;  // of the textures
    Vec2 m_window;
};
