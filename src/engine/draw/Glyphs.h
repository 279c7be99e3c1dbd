#pragma once

#include <string>

#include "engine/core/Math.h"
#include "engine/draw/Atlas.h"

// One character's picture at one size. The box is in pixels, from the pen's place on the base line, y upwards.
struct Glyph {
    TexturePlace place;
    Rect box;
    bool coloured = false;  // by itself
};

// The characters of the game's fonts. They are drawn at the size and place on the pixel grid in which they are shown,
// and kept. Letters come from the house font; what it lacks from the one for Chinese, Japanese and Korean, in the forms
// of the current language. Names of players also hold Greek, Cyrillic and Arabic letters and emoji.
class Glyphs {
public:
    static bool Open(const std::string& fontFolder);
    static void Close();
    // "ry", "hy", "cn", "ft" choose the forms of shared characters; any other takes the simplified ones.
    static void SetLanguage(const std::string& language);

    // What stands beside one another in these may look different together: Arabic letters join and run from right to left, and
    // some emoji are written as several. Gives a text with what is drawn in their place, from left to right.
    static std::string Join(const std::string& text);

    static constexpr int kSteps = 4;  // places of a pen between two pixels
    // An outline is that many steps wide, too.
    static const Glyph& Get(char32_t character, int pixels, int step = 0, int outline = 0);

    // Measures at a size of one unit.
    static float Advance(char32_t character);
    static float Kerning(char32_t left, char32_t right);
    static float Ascent();
    static float Descent();
};
