#pragma once

#include <string>

#include "engine/core/Math.h"

// One character's picture at one size. All lengths are in pixels, from the pen's place on the base line, y upwards.
struct Glyph {
    int texture = -1;
    Rect uv;      // on the texture, from 0 to 1
    Rect box;
    float advance = 0;
};

// The characters of the game's fonts, drawn at the size in which they are shown and kept. Letters come from the house
// font; what it lacks from the one for Chinese, Japanese and Korean, in the forms of the current language.
class Glyphs {
public:
    static bool Open(const std::string& fontFolder);
    static void Close();
    // "ry", "hy", "cn", "ft" choose the forms of shared characters; any other takes the simplified ones.
    static void SetLanguage(const std::string& language);

    static const Glyph& Get(char32_t character, int pixels, int outline = 0);
    static float Kerning(char32_t left, char32_t right, int pixels);
    // Of the house font, for a size of one pixel.
    static float Ascent();
    static float Descent();
    // Forgets the pictures; they are drawn again when needed.
    static void Reset();
};
