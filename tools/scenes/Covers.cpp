/*
 * Makes a new picture out of an existing one, either averaged down to a smaller size or redrawn as
 * pencil lines from its differences in brightness. Neither way changes its source.
 */
#include "Covers.h"

#include <algorithm>
#include <cmath>

Raster Shrunk(const Raster& picture, int width, int height, float top, float bottom) {
    // A bottom that isn't below top means down to the picture's end, so the defaults take it
    // whole.
    if (bottom <= top) bottom = float(picture.h);
    const float stepX = float(picture.w) / float(width), stepY = (bottom - top) / float(height);
    // The larger step decides for both directions, so that no source pixel falls between two
    // points: from 1200 to 500 wide the step is 2.4, and 3 x 3 points stand 0.8 apart.
    const int points = std::max(1, int(std::ceil(std::max(stepX, stepY))));
    const float share = 1.f / float(points * points);
    Raster small(width, height);
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) {
            Color sum;
            for (int i = 0; i < points * points; i++) {
                const float u = (float(x) + (float(i % points) + 0.5f) / float(points)) * stepX;
                const float v = top + (float(y) + (float(i / points) + 0.5f) / float(points)) * stepY;
                const Color& point = picture.At(std::min(int(u), picture.w - 1), std::min(int(v), picture.h - 1));
                sum = {sum.r + point.r, sum.g + point.g, sum.b + point.b, sum.a + point.a};
            }
            small.At(x, y) = {sum.r * share, sum.g * share, sum.b * share, sum.a * share};
        }
    return small;
}

Raster Sketched(const Raster& picture) {
    const Color paper = Hex(0xFFF6E2), pencil = Hex(0x9A8468);
    auto grey = [&](int x, int y) {
        const Color& pixel = picture.At(std::clamp(x, 0, picture.w - 1), std::clamp(y, 0, picture.h - 1));
        return 0.3f * pixel.r + 0.59f * pixel.g + 0.11f * pixel.b;
    };
    Raster sketch(picture.w, picture.h);
    for (int y = 0; y < picture.h; y++)
        for (int x = 0; x < picture.w; x++) {
            const float slope = std::hypot(grey(x + 1, y) - grey(x - 1, y), grey(x, y + 1) - grey(x, y - 1));
            // Slopes up to 0.03 leave no line; 0.13 gives 0.22. Line and wash can add up to 1.07,
            // hence the min below.
            const float line = std::clamp((slope - 0.03f) * 2.2f, 0.f, 0.85f), wash = (1 - grey(x, y)) * 0.22f;
            sketch.At(x, y) = Mix(paper, pencil, std::min(1.f, line + wash));
        }
    return sketch;
}
