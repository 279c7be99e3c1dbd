/*
 * Keeps a round hole in the dark over the places of a lesson by computing it anew on every update,
 * and passes a tap on the dark upwards once patience has run out.
 */
#include "game/board/LessonDark.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"

COMPONENT(LessonDark, Veil);
SETTINGS(LessonDark, patience);

void LessonDark::OnCreate() {
    SetTint(Color(0x14, 0x16, 0x2A).WithAlpha(0.62f));
    m_begun = Clock::Time();
}

void LessonDark::ShowAround(std::vector<Vec3> places) {
    m_places = std::move(places);
    m_begun = Clock::Time();
    GlideTo(Around());
}

// A single place at (100, 50) gives a circle 220 across around it, and a shown square of 140 from
// (30, -20). Without places the bounds would stay inside out, so OnUpdate checks first.
Veil::Hole LessonDark::Around() {
    constexpr float kAround = 110, kThing = 70;  // half as large
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (Vec3 world : m_places) {
        const Vec2 place = Owner().ToLocal(world);
        low = {std::min(low.x, place.x), std::min(low.y, place.y)};
        high = {std::max(high.x, place.x), std::max(high.y, place.y)};
    }
    m_shown = Rect{low.x, low.y, high.x - low.x, high.y - low.y}.Grown(kThing, kThing);
    return {Shape::Circle, (low + high) * 0.5f, high - low + Vec2(2 * kAround, 2 * kAround)};
}

void LessonDark::OnUpdate() {
    if (!m_places.empty())
        SetHole(Around());
}

void LessonDark::TapDark() {
    if (Clock::Time() - m_begun <= patience)
        return;
    m_begun = Clock::Time();  // what comes of it takes a moment
    Owner().SendUp("TapDark");
}
