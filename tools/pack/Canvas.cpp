/*
 * Paints pictures from shapes and paints, both functions of a point in units. Fill turns a shape's
 * signed distance, negative inside, into coverage and hands the result to Cover, which asks for a
 * colour at each pixel and blends it over what is there. Later calls therefore lie on top of
 * earlier ones, until Finish moves the picture out.
 */
#include "Canvas.h"

#include <algorithm>
#include <cmath>

static float Ease(float part) {
    part = std::clamp(part, 0.f, 1.f);
    return part * part * (3 - 2 * part);
}

Paint Flat(Color color) {
    return [=](Point) { return color; };
}

Paint Vertical(float top, Color above, float bottom, Color below) {
    return [=](Point p) { return Mix(above, below, std::clamp((p.y - top) / (bottom - top), 0.f, 1.f)); };
}

Paint Radial(Point centre, float radius, Color middle, Color rim) {
    return [=](Point p) { return Mix(middle, rim, Ease(std::hypot(p.x - centre.x, p.y - centre.y) / radius)); };
}

Paint Relief(Shape shape, float width, float light, float shade) {
    return [=](Point p) {
        // Light is full at the edge and fades to nothing at the given depth. Since y grows
        // downwards, distance falls with y along an upper edge, which makes facing positive there.
        // The lower limit avoids dividing by zero where the shape has no slope.
        const float step = 0.25f, depth = -shape(p);
        const float slopeX = shape({p.x + step, p.y}) - shape({p.x - step, p.y});
        const float slopeY = shape({p.x, p.y + step}) - shape({p.x, p.y - step});
        const float facing = -slopeY / std::max(std::hypot(slopeX, slopeY), 1e-4f);
        const float edge = Ease(1 - depth / width) * facing;
        return edge > 0 ? Hex(0xFFFFFF, edge * light) : Hex(0x000000, -edge * shade);
    };
}

static float Random(int x, int y, uint32_t seed) {
    uint32_t h = uint32_t(x) * 0x9E3779B1u ^ uint32_t(y) * 0x85EBCA77u ^ seed * 0xC2B2AE3Du;
    h = (h ^ h >> 15) * 0x2C1B3C6Du;
    h = (h ^ h >> 12) * 0x297A2D39u;
    return float((h ^ h >> 15) & 0xffff) / 65535;
}

float Hills(Point p, float size, uint32_t seed) {
    // Rounding down rather than towards zero keeps the grid even below 0. Easing flattens the
    // slope at grid lines, so no creases show.
    const float x = std::floor(p.x / size), y = std::floor(p.y / size);
    const float partX = Ease(p.x / size - x), partY = Ease(p.y / size - y);
    const int column = int(x), row = int(y);
    const float above = std::lerp(Random(column, row, seed), Random(column + 1, row, seed), partX);
    const float below = std::lerp(Random(column, row + 1, seed), Random(column + 1, row + 1, seed), partX);
    return std::lerp(above, below, partY);
}

Canvas::Canvas(float width, float height, float overhang, float scale) : m_overhang(overhang) {
    m_picture.raster =
        Raster(int(std::lround((width + overhang * 2) * scale)), int(std::lround((height + overhang * 2) * scale)));
    m_picture.scale = scale;
    m_picture.width = width;
    m_picture.height = height;
    m_picture.trimX = m_picture.trimY = -overhang;
}

Canvas& Canvas::Fill(const Shape& shape, const Paint& paint, float soft) {
    // Even a sharp edge fades over one pixel: at scale 2, from 0.25 units outside to 0.25 inside,
    // with half coverage on the line itself.
    const float scale = m_picture.scale, reach = std::max(soft, 0.5f / scale);
    return Cover([&](Point p) {
        const float distance = shape(p);
        if (distance >= reach) return Color{};
        const float inside = (reach - distance) / (2 * reach);
        Color color = paint(p);
        color.a *= soft > 0 ? Ease(inside) : std::min(inside, 1.f);
        return color;
    });
}

Canvas& Canvas::Cover(const Paint& paint) {
    Raster& raster = m_picture.raster;
    for (int y = 0; y < raster.h; y++)
        for (int x = 0; x < raster.w; x++) {
            // Samples the middle of the pixel. Paints give plain colours, so they are multiplied
            // by alpha before blending.
            const Point p{(x + 0.5f) / m_picture.scale - m_overhang, (y + 0.5f) / m_picture.scale - m_overhang};
            const Color color = paint(p);
            if (color.a > 0) raster.Blend(x, y, {color.r * color.a, color.g * color.a, color.b * color.a, color.a});
        }
    return *this;
}

Canvas& Canvas::Sliced(float left, float top, float right, float bottom) {
    // Borders are stored from the raster's edge, so the overhang is added.
    m_picture.slices = {left + m_overhang, top + m_overhang, right + m_overhang, bottom + m_overhang};
    return *this;
}
