#pragma once

#include <cstdint>

#include "engine/core/Math.h"

class Painter;

// What stands in the world, out of focus, as it was when this was first painted. It is drawn once, and is a small picture then.
// Each painting takes one step out of focus, so that none costs much.
class SoftWorld {
public:
    SoftWorld() = default;
    SoftWorld(const SoftWorld&) {}  // a copy looks for itself
    ~SoftWorld() { Forget(); }

    // Over all of a box that covers the view
    void Paint(Painter& painter, Rect box);
    bool IsSoft() const;
    void Forget();

private:
    void Soften();
    void Release();

    int m_canvas = -1;
    int m_steps = 0;
    uint32_t m_life = 0;  // of the textures
    Vec2 m_window;
};
