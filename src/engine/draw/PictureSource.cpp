/*
 * Produces the pixels of a picture in one shade and size, ready for the atlas. Read takes them
 * from memory or from the pack, recolours them, shrinks them step by step and hands them to
 * Atlas::Prepare. Shrinking mixes four neighbours into each new pixel, with a quick way for equal
 * alpha and a careful one for the rest. At the end it measures how much of the corners is clear.
 */
#include "engine/draw/PictureSource.h"

#include <algorithm>
#include <cstring>

#include "engine/draw/PicturePack.h"

namespace {
struct Pixels {
    std::vector<uint8_t> rgba;
    int width = 0, height = 0;
};
}

// Uses the same weights as Painter does for plain colours, so both turn into the same grey. Alpha
// stays.
static void TakeColours(Pixels& pixels, Shade shade) {
    for (uint8_t *pixel = pixels.rgba.data(), *end = pixel + pixels.rgba.size(); pixel < end; pixel += 4)
        pixel[0] = pixel[1] = pixel[2] =
            shade == Shade::White ? 255 : uint8_t((pixel[0] * 77 + pixel[1] * 151 + pixel[2] * 28) >> 8);
}

namespace {
// The two neighbours that make one pixel, and how much they count
struct Pair {
    // The weights add up to 2 when halving and to 4 otherwise, so across and down together they
    // make 4 or 16.
    int first, second, weight, weightOfSecond;
};
}

// Two become one, or four become three.
static std::vector<Pair> Pairs(int length, bool half) {
    // Rounded up, so that no side vanishes: 5 becomes 3 when halved, and 4 at three quarters.
    std::vector<Pair> pairs(size_t(half ? (length + 1) / 2 : (length * 3 + 3) / 4));
    for (int i = 0; i < int(pairs.size()); ++i) {
        // At three quarters, pixels 0 to 3 become three: 0 and 1 mixed 3:1, 1 and 2 mixed 2:2, 2
        // and 3 mixed 1:3. The next group begins at 4.
        int first = half ? i * 2 : i / 3 * 4 + i % 3, second = half ? 1 : 1 + i % 3;
        // At the end of an odd length the last pixel is paired with itself.
        pairs[size_t(i)] = {first, std::min(first + 1, length - 1), half ? 1 : 3 - i % 3, second};
    }
    return pairs;
}

// Clear pixels count little: their colour can't be seen.
static uint32_t Mixed(const uint32_t (&from)[4], const int (&parts)[4], int all) {
    int sum[3] = {}, weights = 0, alpha = 0;
    for (int k = 0; k < 4; ++k) {
        // An opaque pixel weighs 4081 and a clear one 1. One red pixel among three clear black
        // ones stays at red 255, with alpha 64. The 1 keeps the sum above 0 when all four are
        // clear.
        const int seen = int(from[k] >> 24), weight = (seen * 16 + 1) * parts[k];
        for (int i = 0; i < 3; ++i)
            sum[i] += int(from[k] >> i * 8 & 255) * weight;
        weights += weight;
        alpha += seen * parts[k];
    }
    uint32_t mixed = uint32_t((alpha + all / 2) / all) << 24;
    for (int i = 0; i < 3; ++i)
        mixed |= uint32_t((sum[i] + weights / 2) / weights) << i * 8;
    return mixed;
}

// The same where all four are seen alike, as nearly everywhere: two colours at once, and no division.
static uint32_t MixedAlike(const uint32_t (&from)[4], const int (&parts)[4], int shift) {
    constexpr uint32_t kEven = 0x00FF00FF, kOnes = 0x00010001;
    // Each number carries two colours, 16 bits apart. The sums reach at most 255 * 16 + 8 and so
    // never spill into the neighbour. The start value is half the divisor, for rounding.
    uint32_t even = kOnes << (shift - 1), odd = even;
    for (int k = 0; k < 4; ++k) {
        even += (from[k] & kEven) * uint32_t(parts[k]);
        odd += (from[k] >> 8 & kEven) * uint32_t(parts[k]);
    }
    return (even >> shift & kEven) | (odd >> shift & kEven) << 8;
}

static Pixels Shrink(const Pixels& large, bool half) {
    const std::vector<Pair> across = Pairs(large.width, half), down = Pairs(large.height, half);
    Pixels small{{}, int(across.size()), int(down.size())};
    small.rgba.resize(across.size() * down.size() * 4);
    // The weights of four pixels add up to 1 << shift.
    const int shift = half ? 2 : 4;
    uint8_t* to = small.rgba.data();
    for (const Pair& row : down) {
        const uint8_t* upper = &large.rgba[size_t(row.first) * size_t(large.width) * 4];
        const uint8_t* lower = &large.rgba[size_t(row.second) * size_t(large.width) * 4];
        for (const Pair& column : across) {
            uint32_t from[4];
            std::memcpy(&from[0], upper + column.first * 4, 4);
            std::memcpy(&from[1], upper + column.second * 4, 4);
            std::memcpy(&from[2], lower + column.first * 4, 4);
            std::memcpy(&from[3], lower + column.second * 4, 4);
            const int parts[4] = {row.weight * column.weight, row.weight * column.weightOfSecond,
                                  row.weightOfSecond * column.weight, row.weightOfSecond * column.weightOfSecond};
            // Alpha is in the top byte, so anything left there after the shift means that the four
            // differ in it.
            const uint32_t differ = (from[0] ^ from[1]) | (from[0] ^ from[2]) | (from[0] ^ from[3]);
            const uint32_t mixed = differ >> 24 ? Mixed(from, parts, 1 << shift) : MixedAlike(from, parts, shift);
            std::memcpy(to, &mixed, 4);
            to += 4;
        }
    }
    return small;
}

// The part of each side that can be cut off with every corner. Smoothing looks a pixel further.
static float ClearCorner(const Pixels& pixels) {
    const float across = 1 / float(pixels.width), down = 1 / float(pixels.height);
    float clear = 1;
    for (int y = 0; y < pixels.height; ++y) {
        const uint8_t* row = &pixels.rgba[size_t(y) * size_t(pixels.width) * 4];
        // Row and column count as fractions of their sides, as CutCorners cuts them, each less one
        // pixel for the smoothing. In 10 by 10 pixels, one seen at column 3, row 2 allows 0.2 +
        // 0.1 = 0.3.
        const float edge = float(std::min(y, pixels.height - 1 - y) - 1) * down;
        // Goes inwards from both sides at once and stops as soon as a pixel could no longer lower
        // the result.
        for (int x = 0; 2 * x < pixels.width && edge + float(x - 1) * across < clear; ++x)
            if (row[x * 4 + 3] > 0 || row[(pixels.width - 1 - x) * 4 + 3] > 0)
                clear = edge + float(x - 1) * across;
    }
    return std::max(0.f, clear);
}

// Each 2 in size halves the picture, and an odd one takes three quarters of the rest: 0 is the
// whole, 1 is 3/4, 2 is 1/2, 3 is 3/8.
AtlasPiece PictureSource::Read(int size) const {
    Pixels pixels{own ? *own : pack->Pixels(*packed), width, height};
    if (shade != Shade::None)
        TakeColours(pixels, shade);
    for (int i = 0; i < size / 2; ++i)
        pixels = Shrink(pixels, true);
    if (size % 2)
        pixels = Shrink(pixels, false);
    AtlasPiece piece = Atlas::Prepare(pixels.rgba.data(), pixels.width, pixels.height);
    // Measured after shrinking, since mixing spreads seen pixels into clear ones.
    piece.corner = ClearCorner(pixels);
    return piece;
}
