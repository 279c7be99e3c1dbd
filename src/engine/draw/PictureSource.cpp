#include "engine/draw/PictureSource.h"

#include <algorithm>

#include "engine/draw/PicturePack.h"

namespace {
struct Pixels {
    std::vector<uint8_t> rgba;
    int width = 0, height = 0;
};
}

static void TakeColours(Pixels& pixels, Shade shade) {
    for (uint8_t *pixel = pixels.rgba.data(), *end = pixel + pixels.rgba.size(); pixel < end; pixel += 4)
        pixel[0] = pixel[1] = pixel[2] =
            shade == Shade::White ? 255 : uint8_t((pixel[0] * 77 + pixel[1] * 151 + pixel[2] * 28) >> 8);
}

namespace {
// The two neighbours that make one pixel, and how much they count
struct Pair {
    int first, second, weight, weightOfSecond;
};
}

// Two become one, or four become three.
static std::vector<Pair> Pairs(int length, bool half) {
    std::vector<Pair> pairs(size_t(half ? (length + 1) / 2 : (length * 3 + 3) / 4));
    for (int i = 0; i < int(pairs.size()); ++i) {
        int first = half ? i * 2 : i / 3 * 4 + i % 3, second = half ? 1 : 1 + i % 3;
        pairs[size_t(i)] = {first, std::min(first + 1, length - 1), half ? 1 : 3 - i % 3, second};
    }
    return pairs;
}

// Clear pixels count little: their colour can't be seen.
static Pixels Shrink(const Pixels& large, bool half) {
    const std::vector<Pair> across = Pairs(large.width, half), down = Pairs(large.height, half);
    Pixels small{{}, int(across.size()), int(down.size())};
    small.rgba.resize(across.size() * down.size() * 4);
    const int all = half ? 4 : 16;
    uint8_t* to = small.rgba.data();
    for (const Pair& row : down) {
        const uint8_t* upper = &large.rgba[size_t(row.first) * size_t(large.width) * 4];
        const uint8_t* lower = &large.rgba[size_t(row.second) * size_t(large.width) * 4];
        for (const Pair& column : across) {
            int sum[3] = {}, weights = 0, alpha = 0;
            auto add = [&](const uint8_t* from, int part) {
                int weight = (from[3] * 16 + 1) * part;
                for (int i = 0; i < 3; ++i)
                    sum[i] += from[i] * weight;
                weights += weight;
                alpha += from[3] * part;
            };
            add(upper + column.first * 4, row.weight * column.weight);
            add(upper + column.second * 4, row.weight * column.weightOfSecond);
            add(lower + column.first * 4, row.weightOfSecond * column.weight);
            add(lower + column.second * 4, row.weightOfSecond * column.weightOfSecond);
            for (int i = 0; i < 3; ++i)
                to[i] = uint8_t((sum[i] + weights / 2) / weights);
            to[3] = uint8_t((alpha + all / 2) / all);
            to += 4;
        }
    }
    return small;
}

AtlasPiece PictureSource::Read(int size) const {
    Pixels pixels{own ? *own : pack->Pixels(*packed), width, height};
    if (shade != Shade::None)
        TakeColours(pixels, shade);
    for (int i = 0; i < size / 2; ++i)
        pixels = Shrink(pixels, true);
    if (size % 2)
        pixels = Shrink(pixels, false);
    return Atlas::Prepare(pixels.rgba.data(), pixels.width, pixels.height);
}
