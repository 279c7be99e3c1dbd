/*
 * Draws a jet of water, or the rainbow below it, along one quadratic Bezier curve that starts at
 * the object's own origin. Aim sets the curve's end and its control point; At and Across then give
 * points on it and directions sideways from it, and the bands, drops and colours are built from
 * these. Time moves just the drops and the splash, so the rainbow is repainted on Aim and not in
 * each frame.
 */
#include "game/events/missions/WaterJet.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/Painter.h"

COMPONENT(WaterJet, Visual);
SETTINGS(WaterJet, rainbow);

constexpr int kPieces = 36;

void WaterJet::OnUpdate() {
    if (rainbow)
        return;
    m_time += Clock::Delta();
    Repaint();
}

// The further, the higher, as far as there is room
void WaterJet::Aim(Vec2 target) {
    constexpr float kLeast = 330, kHigher = 0.5f, kHighest = 660, kTop = 0.44f;
    m_target = target;
    // For a target 400 to the side the control point is 176 out and 530 high; from 660 on the
    // height stays at 660. The curve stays well below it: halfway it has half of m_top and a
    // quarter of the target.
    m_top = {target.x * kTop, std::min(kHighest, kLeast + std::abs(target.x) * kHigher)};
    Repaint();
}

// The usual first term of the curve is left out, as the start is the origin.
Vec2 WaterJet::At(float part) const { return m_top * (2 * part * (1 - part)) + m_target * (part * part); }

Vec2 WaterJet::Across(float part) const {
    // This is half the curve's derivative, which is enough for a direction. The lower bound of 1
    // keeps a very short way from dividing by zero.
    const Vec2 way = m_top * (1 - 2 * part) + m_target * part;
    return Vec2(way.y, -way.x) / std::max(1.f, way.Length());
}

void WaterJet::Band(Painter& painter, float beside, float begin, float end, Color color) const {
    constexpr float kSoft = 3;  // wide is its rim
    const Color clear = color.WithAlpha(0);
    Vec2 from = At(0), across = Across(0);
    float width = begin;
    for (int i = 1; i <= kPieces; ++i) {
        // The width counts to one side: from 9 to 25 it is 17 halfway, so the band is 34 across
        // there.
        const float part = float(i) / kPieces, next = begin + (end - begin) * part;
        const Vec2 to = At(part), side = Across(part);
        const Vec2 a = from + across * beside, b = to + side * beside;
        painter.Put({{a - across * width, a + across * width, b + side * next, b - side * next}, {}, {color, color, color, color}});
        for (float edge : {1.f, -1.f})
            painter.Put({{a + across * width * edge, a + across * (width + kSoft) * edge, b + side * (next + kSoft) * edge,
                          b + side * next * edge}, {}, {color, clear, clear, color}});
        // The next piece starts from the very points where this one ended, so no gap opens between
        // them.
        from = to, across = side, width = next;
    }
}

void WaterJet::Rainbow(Painter& painter) const {
    static constexpr Color kColors[] = {{255, 122, 142}, {255, 180, 90}, {255, 233, 122}, {143, 232, 138}, {127, 200, 255}, {185, 154, 255}};
    constexpr float kNearest = 26, kWide = 12, kStrength = 0.75f;
    // At a tenth of the way the strength is 0.34 of the full 0.75; the middle, from about 0.29 to
    // 0.71, has all of it.
    auto faded = [](Color color, float part) { return color.WithAlpha(kStrength * std::clamp(std::min(part, 1 - part) * 3.4f, 0.f, 1.f)); };
    for (int i = 1; i <= kPieces; ++i) {
        const float before = float(i - 1) / kPieces, part = float(i) / kPieces;
        float beside = kNearest;
        for (Color color : kColors) {
            const Color a = faded(color, before), b = faded(color, part);
            painter.Put({{At(before) + Across(before) * beside, At(before) + Across(before) * (beside + kWide),
                          At(part) + Across(part) * (beside + kWide), At(part) + Across(part) * beside}, {}, {a, a, b, b}});
            beside += kWide;
        }
    }
}

void WaterJet::Drops(Painter& painter) const {
    constexpr int kDrops = 34;
    constexpr float kSpeed = 0.75f;  // ways a second
    const Picture* drop = Pictures::Find("alarm/drop", painter.shade);
    if (!drop)
        return;
    for (int i = 0; i < kDrops; ++i) {
        // The same drop and seed give the same number in each frame, so a drop keeps its size,
        // pace and side without being stored.
        auto chance = [i](float seed) { return std::fmod(std::abs(std::sin(float(i + 1) * seed)) * 971, 1.f); };
        const float part = std::fmod(m_time * kSpeed * (0.8f + 0.4f * chance(3.1f)) + chance(7.7f), 1.f);
        // The drops spread over 24 at the start and 94 at the end.
        const Vec2 place = At(part) + Across(part) * ((chance(5.3f) - 0.5f) * (24 + 70 * part));
        const float size = 4 + 9 * chance(1.7f);
        painter.Draw(*drop, {place.x - size / 2, place.y - size / 2, size, size});
    }
}

void WaterJet::Splash(Painter& painter) const {
    constexpr float kWide = 124, kBreathes = 10, kPace = 17;
    const float size = kWide + kBreathes * std::sin(m_time * kPace);
    if (const Picture* splash = Pictures::Find("alarm/splash", painter.shade))
        painter.Draw(*splash, {m_target.x - size / 2, m_target.y - size / 2, size, size});
}

void WaterJet::Paint(Painter& painter) {
    if (rainbow)
        return Rainbow(painter);
    // Painted from back to front: a wide pale band, a brighter core, a thin light shifted to one
    // side, and the splash last, over the end of the jet.
    Band(painter, 0, 9, 25, {125, 208, 255, 120});
    Band(painter, 0, 6, 14, {165, 226, 255, 230});
    Band(painter, -4, 1.6f, 4, {255, 255, 255, 245});
    Drops(painter);
    Splash(painter);
}
