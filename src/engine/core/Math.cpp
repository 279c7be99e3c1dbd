/*
 * Turns hex text into colours, tints and blends them, and builds and inverts the 2D maps that
 * place objects.
 */
#include "engine/core/Math.h"

#include <charconv>

Color Color::Hex(std::string_view text) {
    if (text.empty() || text[0] != '#' || (text.size() != 7 && text.size() != 9))
        return {};
    unsigned value = 0;
    auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
    if (error != std::errc() || end != text.data() + text.size())
        return {};
    // Six digits get a full alpha: 6B3F1D becomes 6B3F1DFF, so both forms split alike below.
    if (text.size() == 7)
        value = value << 8 | 255;
    return {int(value >> 24), int(value >> 16 & 255), int(value >> 8 & 255), int(value & 255)};
}

Color operator*(Color a, Color b) {
    return {a.r * b.r / 255, a.g * b.g / 255, a.b * b.b / 255, a.a * b.a / 255};
}

Color Mix(Color from, Color to, float part) {
    auto mix = [part](int x, int y) { return int(std::lround(x + (y - x) * part)); };
    return {mix(from.r, to.r), mix(from.g, to.g), mix(from.b, to.b), mix(from.a, to.a)};
}

Affine Affine::Of(Vec2 place, float degrees, Vec2 scale) {
    if (degrees == 0)
        return {scale.x, 0, 0, scale.y, place.x, place.y};
    float turn = degrees * 0.01745329252f;
    float s = std::sin(turn), c = std::cos(turn);
    return {c * scale.x, s * scale.x, -s * scale.y, c * scale.y, place.x, place.y};
}

Affine Affine::Inverse() const {
    float det = a * d - b * c;
    if (det == 0)
        return {0, 0, 0, 0, 0, 0};
    // The shift is undone through the inverted turn and scale. With scale 2 and x = 10, det is 4,
    // back.a is 0.5 and back.x is -5.
    Affine back{d / det, -b / det, -c / det, a / det, 0, 0};
    back.x = -(back.a * x + back.c * y);
    back.y = -(back.b * x + back.d * y);
    return back;
}
