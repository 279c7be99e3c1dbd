#include "PictureMaker.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <fstream>
#include <iterator>
#include <numbers>
#include <stdexcept>

#include "Drawings.h"
#include "engine/PicturePack.h"

static constexpr int fullSize = 256;  // of the set's pictures, and of what is laid together from them

using ColorMatrix = std::array<float, 9>;

static ColorMatrix Times(const ColorMatrix& a, const ColorMatrix& b) {
    ColorMatrix product{};
    for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++)
            for (int i = 0; i < 3; i++) product[row * 3 + column] += a[row * 3 + i] * b[i * 3 + column];
    return product;
}

// How bright red, green and blue look.
static constexpr float lumaR = 0.213f, lumaG = 0.715f, lumaB = 0.072f;

// Turns colours around the grey axis and leaves their brightness as it is.
static ColorMatrix HueTurn(float degrees) {
    const float angle = degrees * std::numbers::pi_v<float> / 180, c = std::cos(angle), s = std::sin(angle);
    const float r = lumaR * (1 - c), g = lumaG * (1 - c), b = lumaB * (1 - c);
    return {r + c - s * lumaR,       g - s * lumaG,     b + s * (1 - lumaB),  //
            r + s * 0.143f,          g + c + s * 0.14f, b - s * 0.283f,       //
            r - s * (1 - lumaR),     g + s * lumaG,     b + c + s * lumaB};
}

static ColorMatrix Saturation(float factor) {
    const float r = lumaR * (1 - factor), g = lumaG * (1 - factor), b = lumaB * (1 - factor);
    return {r + factor, g, b, r, g + factor, b, r, g, b + factor};
}

static Color ReadColor(std::string_view text) {
    uint32_t rgb = 0;
    const char* end = text.data() + text.size();
    if (text.size() != 7 || text[0] != '#' || std::from_chars(text.data() + 1, end, rgb, 16).ptr != end)
        throw std::runtime_error("a colour is written #rrggbb, not " + std::string(text));
    return Hex(rgb);
}

static void Recolor(Raster& raster, const Options& options) {
    const Color tint = ReadColor(options.Text("tint", "#ffffff"));
    const float bright = options.Number("bri", 1), alpha = options.Number("alpha", 1);
    const ColorMatrix m = Times({tint.r * bright, 0, 0, 0, tint.g * bright, 0, 0, 0, tint.b * bright},
                                Times(Saturation(options.Number("sat", 1)), HueTurn(options.Number("hue", 0))));
    for (Color& p : raster.pixels) {
        auto mixed = [&](int row) {
            return std::clamp(m[row] * p.r + m[row + 1] * p.g + m[row + 2] * p.b, 0.f, p.a) * alpha;
        };
        p = {mixed(0), mixed(3), mixed(6), p.a * alpha};
    }
}

// Lays the source over the picture, whose width counts as 1. Each pixel is the mean of as many points as the source
// has pixels under it.
static void Lay(Raster& onto, const Raster& source, const Options& options) {
    const float scale = options.Number("s", 1), angle = options.Number("r", 0) * std::numbers::pi_v<float> / 180;
    const float toSource = float(std::max(source.w, source.h)) / scale, flip = options.Has("flip") ? -1.f : 1.f;
    const float c = std::cos(angle) * toSource, s = std::sin(angle) * toSource;
    const float middleX = 0.5f + options.Number("x", 0), middleY = 0.5f + options.Number("y", 0);
    const int points = std::clamp(int(std::ceil(toSource / onto.w - 0.01f)), 1, 8);
    const float step = 1.f / points, share = step * step;

    for (int y = 0; y < onto.h; y++)
        for (int x = 0; x < onto.w; x++) {
            Color sum;
            for (int i = 0; i < points * points; i++) {
                const float u = (x + (i % points + 0.5f) * step) / onto.w - middleX;
                const float v = (y + (i / points + 0.5f) * step) / onto.h - middleY;
                const Color point =
                    source.Smooth(flip * (u * c + v * s) + source.w * 0.5f, v * c - u * s + source.h * 0.5f);
                sum = {sum.r + point.r, sum.g + point.g, sum.b + point.b, sum.a + point.a};
            }
            if (sum.a > 0) onto.Blend(x, y, {sum.r * share, sum.g * share, sum.b * share, sum.a * share});
        }
}

std::string PictureMaker::File(const RecipeLayer& layer) const {
    return layer.kind == "svg" ? m_svg + "/" + layer.source + ".svg" : m_set + "/" + layer.source + ".webp";
}

const Recipe& PictureMaker::Other(const RecipeLayer& layer, int depth) const {
    auto found = m_recipes.find(layer.source);
    if (found == m_recipes.end()) throw std::runtime_error("no picture " + layer.source);
    if (depth > 8) throw std::runtime_error("pictures made from each other: " + layer.source);
    return found->second;
}

uint64_t PictureMaker::Mark(const Recipe& recipe, int depth) const {
    uint64_t mark = PictureHash(recipe.text + "," + std::to_string(recipe.size), m_start);
    for (const RecipeLayer& layer : recipe.layers) {
        if (layer.kind == "pic") {
            mark = PictureHash(std::to_string(Mark(Other(layer, depth), depth + 1)), mark);
        } else if (layer.kind != "draw") {
            std::ifstream stream(File(layer), std::ios::binary);
            if (!stream) throw std::runtime_error("no source " + File(layer));
            mark = PictureHash(std::string(std::istreambuf_iterator(stream), {}), mark);
        }
    }
    return mark;
}

Raster PictureMaker::Source(const RecipeLayer& layer, int depth) const {
    if (layer.kind == "draw") return Draw(layer.source, layer.options).raster;
    if (layer.kind == "pic") return Layers(Other(layer, depth), fullSize, depth + 1).raster;
    return ReadPicture(File(layer), fullSize);
}

Picture PictureMaker::Layers(const Recipe& recipe, int size, int depth) const {
    Picture picture{.raster = Raster(size, size), .width = float(size), .height = float(size)};
    for (const RecipeLayer& layer : recipe.layers) {
        Raster source = Source(layer, depth);
        Recolor(source, layer.options);
        Lay(picture.raster, source, layer.options);
    }
    return picture;
}

Picture PictureMaker::Make(const Recipe& recipe) const {
    const RecipeLayer& first = recipe.layers.front();
    const bool isDrawing = recipe.layers.size() == 1 && first.kind == "draw";
    Picture picture = isDrawing ? Draw(first.source, first.options) : Layers(recipe, recipe.size, 0);
    if (isDrawing) Recolor(picture.raster, first.options);
    const bool isSliced = picture.slices.left + picture.slices.top + picture.slices.right + picture.slices.bottom > 0;
    if (!isSliced) Trim(picture);
    return picture;
}
