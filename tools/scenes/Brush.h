/*
 * Declares the colour source and the brush that paints with it. A Shading maps each point of the
 * picture to one of a fixed table of colours, either along a direction or by distance from a
 * middle. Brush methods take such a Shading, and a plain Color converts to one by itself, so
 * callers can pass either.
 */
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

#include "Picture.h"
#include "engine/draw/Silhouette.h"

// A colour, or several that run into each other, over the whole picture.
class Shading {
public:
    struct Stop {
        float at;
        Color color;
    };
    // Not explicit, so that a Color can stand wherever a Shading is expected. All entries are
    // alike, so the place asked for doesn't matter.
    Shading(Color color) { m_colors.fill(color); }
    static Shading Along(Vec2 from, Vec2 to, const std::vector<Stop>& stops) { return {from, to, 0, stops}; }
    static Shading Around(Vec2 middle, float radius, const std::vector<Stop>& stops) { return {middle, {}, radius, stops}; }
    // Evenly spread colours
    static Shading Along(Vec2 from, Vec2 to, const std::vector<Color>& colors) { return Along(from, to, Spread(colors)); }
    static Shading Around(Vec2 middle, float radius, const std::vector<Color>& colors) {
        return Around(middle, radius, Spread(colors));
    }

    const Color& At(float x, float y) const {
        x -= m_from.x, y -= m_from.y;
        const float part = m_radius > 0 ? std::sqrt(x * x + y * y) / m_radius : x * m_way.x + y * m_way.y;
        // Clamping lets the end colours go on beyond the run. Adding 0.5 rounds to the nearest
        // entry: a part of 0.25 gives 128.25 and so entry 128.
        return m_colors[size_t(std::clamp(part, 0.f, 1.f) * (steps - 1) + 0.5f)];
    }

private:
    static constexpr int steps = 512;
    Shading(Vec2 from, Vec2 to, float radius, const std::vector<Stop>& stops);
    static std::vector<Stop> Spread(const std::vector<Color>& colors);

    Vec2 m_from, m_way;
    // Above 0 the colours run in rings around m_from; at 0 they run along m_way.
    float m_radius = 0;
    std::array<Color, steps> m_colors;
};

enum class Blending { Over, Multiply, Screen, SoftLight };

// Paints on an opaque picture.
class Brush {
public:
    explicit Brush(Raster& onto) : m_onto(onto) {}

    float Width() const { return float(m_onto.w); }
    float Height() const { return float(m_onto.h); }

    void Cover(const Shading& shading, Blending blending = Blending::Over, float alpha = 1);
    void Box(float x, float y, float w, float h, const Shading& shading, float rounding = 0);
    void Fill(const Silhouette& shape, const Shading& shading);
    void Oval(Vec2 middle, float across, float up, const Shading& shading, float turn = 0);
    void Disc(Vec2 middle, float radius, const Shading& shading) { Oval(middle, radius, radius, shading); }
    void Line(const Silhouette& path, float width, const Shading& shading);

private:
    void Lay(const CoverMask& mask, const Shading& shading);

    // Held by reference, so the raster must outlive the brush.
    Raster& m_onto;
};

Silhouette Rounded(float x, float y, float w, float h, float rounding);
// Above 0 closer to white, below 0 closer to black
Color Lit(Color color, float by);
