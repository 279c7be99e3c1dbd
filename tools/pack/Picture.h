#pragma once

#include <cstdint>
#include <string>
#include <vector>

// Red, green, blue and alpha from 0 to 1. In a Raster the colour is already multiplied by alpha.
struct Color {
    float r = 0, g = 0, b = 0, a = 0;
};

constexpr Color Hex(uint32_t rgb, float alpha = 1) {
    return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
}

constexpr Color WithAlpha(Color color, float alpha) {
    return {color.r, color.g, color.b, alpha};
}

constexpr Color Mix(Color from, Color to, float part) {
    return {from.r + (to.r - from.r) * part, from.g + (to.g - from.g) * part, from.b + (to.b - from.b) * part,
            from.a + (to.a - from.a) * part};
}

struct Raster {
    Raster() = default;
    Raster(int width, int height) : w(width), h(height), pixels(size_t(width) * height) {}

    Color& At(int x, int y) { return pixels[size_t(y) * w + x]; }
    const Color& At(int x, int y) const { return pixels[size_t(y) * w + x]; }
    // Between the pixels' centres; nothing outside.
    Color Smooth(float x, float y) const;
    void Blend(int x, int y, Color premultiplied);

    int w = 0, h = 0;
    std::vector<Color> pixels;
};

struct Borders {
    float left = 0, top = 0, right = 0, bottom = 0;
};

// A finished picture: pixels, and how they lie within its native size, in units.
struct Picture {
    Raster raster;
    float scale = 1;  // pixels for each unit
    float width = 0, height = 0;
    float trimX = 0, trimY = 0;  // where the raster begins; negative where a shadow hangs out
    Borders slices;              // from the raster's edges; all 0 where it isn't sliced
};

// Reads a file of the picture set, or an SVG drawn `size` pixels large. Throws where that fails.
Raster ReadPicture(const std::string& file, int size);
// Throws when there is something in an SVG that would be left out without a word.
void CheckSvg(const std::string& text, const std::string& file);
// Draws an SVG's text so large.
Raster DrawSvg(const std::string& text, int width, int height);

// Cuts empty rows and columns off, all but one, so that edges fade out within the picture.
void Trim(Picture& picture);

// Four bytes a pixel, not premultiplied. Empty pixels take their neighbours' colour, or filtering would darken edges.
std::vector<uint8_t> ToBytes(const Raster& raster);
