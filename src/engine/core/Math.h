#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Vec2.h"

// A point of the world. z only decides what is drawn in front: smaller is nearer.
struct Vec3 {
    float x = 0, y = 0, z = 0;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    constexpr Vec2 XY() const { return {x, y}; }
    constexpr Vec3 operator+(Vec3 o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vec3 operator-(Vec3 o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vec3 operator*(float f) const { return {x * f, y * f, z * f}; }
    constexpr Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    constexpr bool operator==(const Vec3&) const = default;
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
};

// A rectangle by its lower left corner and its size.
struct Rect {
    float x = 0, y = 0, w = 0, h = 0;

    constexpr bool Holds(Vec2 p) const { return p.x >= x && p.x < x + w && p.y >= y && p.y < y + h; }
    constexpr Vec2 Centre() const { return {x + w / 2, y + h / 2}; }
    constexpr bool Touches(const Rect& o) const {
        return x < o.x + o.w && o.x < x + w && y < o.y + o.h && o.y < y + h;
    }
    constexpr Rect Grown(float across, float up) const { return {x - across, y - up, w + across * 2, h + up * 2}; }
    constexpr bool operator==(const Rect&) const = default;
};

// A colour with straight alpha.
struct Color {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr Color() = default;
    constexpr Color(int r, int g, int b, int a = 255) : r(uint8_t(r)), g(uint8_t(g)), b(uint8_t(b)), a(uint8_t(a)) {}
    // "#6B3F1D" or "#6B3F1DFF"; anything else is white.
    static Color Hex(std::string_view text);
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, int(std::clamp(alpha, 0.f, 1.f) * 255 + 0.5f)}; }
    constexpr bool operator==(const Color&) const = default;
};

Color operator*(Color a, Color b);
Color Mix(Color from, Color to, float part);

// Maps local points to those of an outer space: turn, scale, shift.
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

    static Affine Of(Vec2 place, float degrees, Vec2 scale);
    constexpr Vec2 operator*(Vec2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
    constexpr Affine operator*(const Affine& o) const {
        return {a * o.a + c * o.b, b * o.a + d * o.b, a * o.c + c * o.d, b * o.c + d * o.d,
                a * o.x + c * o.y + x, b * o.x + d * o.y + y};
    }
    // The way back. A map that squeezes everything to a line or a point has none and gives the origin.
    Affine Inverse() const;
    Vec2 Scale() const { return {std::hypot(a, b), std::hypot(c, d)}; }
};
