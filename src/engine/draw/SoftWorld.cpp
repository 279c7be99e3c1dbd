/*
 * Paints a blurred still of the world, with the work spread over calls of Paint. The first call
 * draws the world at half the window's size and shows it sharp, the next blurs it down to a
 * quarter, and later ones only show the result. A new life of the atlas or another window size
 * makes Paint forget the canvas and begin again.
 */
#include "engine/draw/SoftWorld.h"

#include <utility>

#include "engine/draw/Atlas.h"
#include "engine/draw/Batch.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Window.h"

void SoftWorld::Forget() {
    Keep(-1);
    m_isSoft = false;
}

void SoftWorld::Keep(int canvas) {
    const int before = std::exchange(m_canvas, canvas);
    // A number from an earlier life of the atlas is not this one's to release.
    if (m_life == Atlas::Life())
        Atlas::Release(before);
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
    // The alphas 1, 1/2, 1/3, 1/4 and 1/5 give all five copies an equal share: the first keeps 1/2
    // * 2/3 * 3/4 * 4/5 = 1/5.
    for (Vec2 shift : kApart)
        DrawAll(painter, from, {shift.x, shift.y, size.x, size.y}, Color().WithAlpha(1 / ++times));
    Batch::DrawInto(onto, quads);
}

static int PartOfScreen(int part) {
    const Vec2 window = Window::Size();
    return Atlas::Canvas(-1, int(window.x) / part, int(window.y) / part);
}

void SoftWorld::Look() {
    m_window = Window::Size();
    m_life = Atlas::Life();
    Keep(PartOfScreen(2));
    if (m_canvas >= 0)
        Drawing::DrawWorld(m_canvas);
    m_isSoft = m_canvas < 0;  // these graphics can't draw for later
}

void SoftWorld::Soften() {
    constexpr int kTimes = 3;
    for (int i = 0; i < kTimes; ++i)
        if (const int next = PartOfScreen(4); next >= 0) {
            // The old canvas is the source here, so Keep may release it only afterwards.
            Blur(m_canvas, next);
            Keep(next);
        }
    m_isSoft = true;
}

void SoftWorld::Paint(Painter& painter, Rect box) {
    constexpr Color kMeadow{0x9A, 0xD8, 0x62};
    if (m_life != Atlas::Life() || m_window != Window::Size())
        Forget();
    if (m_canvas >= 0 && !m_isSoft)
        Soften();
    else if (!m_isSoft)
        Look();
    if (m_canvas >= 0)
        DrawAll(painter, m_canvas, box);
    else
        painter.Fill(box, kMeadow);
}
