#include "engine/draw/SoftWorld.h"

#include <iterator>
#include <utility>

#include "engine/draw/Atlas.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Window.h"

void SoftWorld::Forget() {
    Release();
    m_steps = 0;
}

void SoftWorld::Release() {
    const int canvas = std::exchange(m_canvas, -1);
    if (m_life == Atlas::Life())
        Atlas::Release(canvas);
}

static void DrawAll(Painter& painter, int canvas, Rect box, Color color = {}) {
    const Vec2 size = Atlas::Size(canvas);
    painter.Draw(TexturePlace{canvas, 0, 0, size.x, size.y}, box, color);
}

// Several times over itself, a little apart: each point becomes the middle of those around it.
static void Blur(int from, int onto) {
    constexpr Vec2 kApart[]{{}, {-0.5f, -0.5f}, {0.5f, 0.5f}, {0.5f, -0.5f}, {-0.5f, 0.5f}};
    const Vec2 size = Atlas::Size(onto);
    std::vector<PaintedQuad> quads;
    Painter painter(quads);
    float times = 0;
    for (Vec2 shift : kApart)
        DrawAll(painter, from, {shift.x, shift.y, size.x, size.y}, Color().WithAlpha(1 / ++times));
    Batch::DrawInto(onto, quads);
}

constexpr int kParts[]{2, 4, 4, 4};

bool SoftWorld::IsSoft() const { return m_steps == int(std::size(kParts)); }

// Smaller, and softer each time
void SoftWorld::Soften() {
    const int part = kParts[m_steps++];
    const int next = Atlas::Canvas(-1, int(m_window.x) / part, int(m_window.y) / part);
    if (next >= 0 && m_canvas < 0)
        Drawing::DrawWorld(next);
    else if (next >= 0)
        Blur(m_canvas, next);
    Release();
    m_canvas = next;
}

void SoftWorld::Paint(Painter& painter, Rect box) {
    constexpr Color kMeadow{0x9A, 0xD8, 0x62};
    if (m_steps > 0 && (m_life != Atlas::Life() || m_window != Window::Size()))
        Forget();
    m_window = Window::Size();
    m_life = Atlas::Life();
    if (!IsSoft())
        Soften();
    if (m_canvas >= 0)
        DrawAll(painter, m_canvas, box);
    else  // these graphics can't draw for later
        painter.Fill(box, kMeadow);
}
