/*
 * Makes a picture from a recipe by loading or drawing each layer's source, changing it and laying
 * it over the layers before. Make starts the work, Layers runs through the layers, and Source
 * fetches each one, going back into Layers where a recipe names another recipe. Mark follows the
 * same references but only hashes what it finds, so a new kind of source has to be handled in
 * both. All pixel steps here keep colours premultiplied, with no channel above alpha.
 */
#include "PictureMaker.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fstream>
#include <iterator>
#include <numbers>
#include <stdexcept>

#include "Drawings.h"
#include "engine/draw/PicturePack.h"

static constexpr int fullSize = 256;  // of the set's pictures, and of what is laid together from them

// Keeps the lightest and the darkest part and goes around the colour circle between them: a red apple becomes as bright
// a green one.
static Color HueTurned(Color color, float degrees) {
    // Highest and lowest channel stay as they are and only their places change, so this works on
    // premultiplied colour too. Greys have no hue and are returned untouched.
    const float high = std::max({color.r, color.g, color.b}), range = high - std::min({color.r, color.g, color.b});
    if (range <= 0) return color;
    // Place on the colour circle in sixths: red at 0, green at 2, blue at 4.
    float sixth = high == color.r   ? (color.g - color.b) / range
                  : high == color.g ? 2 + (color.b - color.r) / range
                                    : 4 + (color.r - color.g) / range;
    sixth += degrees / 60;
    auto part = [&](float from) {
        // Wraps into 0 to 6, also for negative turns. Pure red turned by 120 degrees has sixth =
        // 2: red gets at = 1 and falls to the lowest value, green gets at = 5 and rises to the
        // highest, blue gets at = 3 and stays lowest, which is pure green.
        const float at = from + sixth - std::floor((from + sixth) / 6) * 6;
        return high - range * std::clamp(std::min(at, 4 - at), 0.f, 1.f);
    };
    return {part(5), part(3), part(1), color.a};
}

Color ReadColor(std::string_view text) {
    uint32_t rgb = 0;
    const char* end = text.data() + text.size();
    // The parser stops at the first character that isn't a hex digit, so "#12345g" fails because
    // the end isn't reached.
    if (text.size() != 7 || text[0] != '#' || std::from_chars(text.data() + 1, end, rgb, 16).ptr != end)
        throw std::runtime_error("a colour is written #rrggbb, not " + std::string(text));
    return Hex(rgb);
}

// "#5a1e0c/#f7b02a/#fff0a0": a drawing in greys takes these colours, from its darkest part to its lightest.
static void Shade(Raster& raster, std::string_view shades) {
    std::vector<Color> colors;
    // Seven characters for a colour and one for the stroke between; the last colour has no stroke
    // after it, hence the min.
    for (; !shades.empty(); shades.remove_prefix(std::min(shades.size(), size_t(8)))) colors.push_back(ReadColor(shades.substr(0, 7)));
    const float steps = float(colors.size()) - 1;
    for (Color& pixel : raster.pixels) {
        // Fewer than two colours leave no step to mix along, so without shades the raster stays as
        // it is.
        if (pixel.a <= 0 || steps < 1) continue;
        // Alpha is divided out to get the true grey. The limit just below 1 keeps `below + 1`
        // within the list: with three colours a grey of 0.75 gives 1.5, halfway from the second to
        // the third, and white gives 1.9998.
        const float grey = std::clamp((0.3f * pixel.r + 0.59f * pixel.g + 0.11f * pixel.b) / pixel.a, 0.f, 0.9999f) * steps;
        const size_t below = size_t(grey);
        const Color shade = Mix(colors[below], colors[below + 1], grey - float(below));
        pixel = {shade.r * pixel.a, shade.g * pixel.a, shade.b * pixel.a, pixel.a};
    }
}

void Recolor(Raster& raster, const Options& options) {
    // Shades come first, so hue, saturation, brightness and tint work on the colours they bring
    // in.
    Shade(raster, options.Text("shades"));
    const Color tint = ReadColor(options.Text("tint", "#ffffff"));
    const float hue = options.Number("hue", 0), saturation = options.Number("sat", 1);
    const float bright = options.Number("bri", 1), alpha = options.Number("alpha", 1);
    for (Color& pixel : raster.pixels) {
        const Color turned = HueTurned(pixel, hue);
        const float grey = 0.3f * turned.r + 0.59f * turned.g + 0.11f * turned.b;
        auto part = [&](float value, float share) {
            // Limiting to the pixel's alpha keeps the colour validly premultiplied: a grey of 0.4
            // at alpha 0.5 with bri=2 would be 0.8 and stops at 0.5. The alpha option follows
            // after the limit, as it scales all four channels alike.
            return std::clamp((grey + (value - grey) * saturation) * bright * share, 0.f, pixel.a) * alpha;
        };
        pixel = {part(turned.r, tint.r), part(turned.g, tint.g), part(turned.b, tint.b), pixel.a * alpha};
    }
}

// Leaves out the lowest part, such as the water that a boat brings along.
static void Cut(Raster& raster, float part) {
    // A part of 0.25 in a raster 256 high clears rows 192 to 255; 0 leaves all.
    const float edge = float(raster.h) * (1 - part);
    for (int y = int(edge); part > 0 && y < raster.h; y++)
        for (int x = 0; x < raster.w; x++) raster.pixels[size_t(y * raster.w + x)] = {};
}

// Keeps a disc in the middle, so wide a part of the picture: a card with corners becomes what a round frame holds.
static void Round(Raster& raster, float part) {
    // The part is a diameter measured on the shorter side: 0.5 of 256 pixels gives a radius of 64.
    const float radius = part * float(std::min(raster.w, raster.h)) / 2;
    for (int y = 0; part > 0 && y < raster.h; y++)
        for (int x = 0; x < raster.w; x++) {
            const float away = std::hypot(float(x) + 0.5f - float(raster.w) / 2, float(y) + 0.5f - float(raster.h) / 2);
            // The edge is softened over one pixel; a pixel centre exactly on the radius keeps
            // half.
            const float kept = std::clamp(radius - away + 0.5f, 0.f, 1.f);
            Color& pixel = raster.At(x, y);
            pixel = {pixel.r * kept, pixel.g * kept, pixel.b * kept, pixel.a * kept};
        }
}

// Snow lies on all that looks up, so many parts of the picture deep, and ends in soft waves.
static void Snow(Raster& raster, float deep) {
    constexpr float solid = 0.5f;
    const Color light = Hex(0xFFFFFF), shade = Hex(0xCBD8F4);
    for (int x = 0; deep > 0 && x < raster.w; x++) {
        const float at = float(x) / float(raster.w);
        // The two waves keep the depth between 0.3 and 1.3 times `deep`, so it is never zero where
        // it divides below.
        const float drift = deep * float(raster.h) * (0.8f + 0.3f * std::sin(at * 41) + 0.2f * std::sin(at * 67 + 1));
        float below = 0;  // the open sky
        for (int y = 0; y < raster.h; y++) {
            Color& pixel = raster.At(x, y);
            // Counts solid pixels down from the last gap, so snow begins anew on each surface with
            // open space above it, not just on the topmost.
            below = pixel.a < solid ? 0 : below + 1;
            // With a drift of 10 the snow is full down to 8 pixels, half at 9 and gone at 10. It
            // is scaled by the pixel's alpha, which stays unchanged, so the outline doesn't grow.
            const float white = std::clamp((drift - below) / 2, 0.f, 1.f) * pixel.a;
            const Color snow = Mix(light, shade, std::clamp(below / drift * 1.6f - 0.6f, 0.f, 1.f));
            const float rest = 1 - (pixel.a > 0 ? white / pixel.a : 0);
            pixel = {pixel.r * rest + snow.r * white, pixel.g * rest + snow.g * white, pixel.b * rest + snow.b * white, pixel.a};
        }
    }
}

// Lays the source over the picture, whose width counts as 1. Each pixel is the mean of as many points as the source
// has pixels under it.
static void Lay(Raster& onto, const Raster& source, const Options& options) {
    const float scale = options.Number("s", 1), angle = options.Number("r", 0) * std::numbers::pi_v<float> / 180;
    // Source pixels for one picture width. The source's longer side fills the part `s` of the
    // picture: 256 pixels at s=0.5 give 512.
    const float toSource = float(std::max(source.w, source.h)) / scale, flip = options.Has("flip") ? -1.f : 1.f;
    const float c = std::cos(angle) * toSource, s = std::sin(angle) * toSource;
    const float middleX = 0.5f + options.Number("x", 0), middleY = 0.5f + options.Number("y", 0);
    // Points along each side of a pixel: 512 source pixels onto 128 make 4, so 16 points. The
    // small deduction keeps rounding from lifting an exact ratio to the next number.
    const int points = std::clamp(int(std::ceil(toSource / onto.w - 0.01f)), 1, 8);
    const float step = 1.f / points, share = step * step;

    for (int y = 0; y < onto.h; y++)
        for (int x = 0; x < onto.w; x++) {
            Color sum;
            for (int i = 0; i < points * points; i++) {
                const float u = (x + (i % points + 0.5f) * step) / onto.w - middleX;
                const float v = (y + (i / points + 0.5f) * step) / onto.h - middleY;
                // Each target point is turned back into the source, so no pixel is left out. The
                // mirroring acts on the source's own axis: the source is flipped first and then
                // turned, clockwise for a positive angle as y runs down.
                const Color point =
                    source.Smooth(flip * (u * c + v * s) + source.w * 0.5f, v * c - u * s + source.h * 0.5f);
                sum = {sum.r + point.r, sum.g + point.g, sum.b + point.b, sum.a + point.a};
            }
            if (sum.a > 0) onto.Blend(x, y, {sum.r * share, sum.g * share, sum.b * share, sum.a * share});
        }
}

// A white line around everything, below it.
static void AddRim(Raster& raster, float width) {
    // The rim is measured on an untouched copy; otherwise it would grow from the rim pixels
    // already written.
    const Raster shape = raster;
    const int reach = int(std::ceil(width)) + 1;
    for (int y = 0; y < raster.h; y++)
        for (int x = 0; x < raster.w; x++) {
            float white = 0;
            for (int row = std::max(y - reach, 0); row <= std::min(y + reach, raster.h - 1); row++)
                for (int column = std::max(x - reach, 0); column <= std::min(x + reach, raster.w - 1); column++) {
                    const float near = std::clamp(width + 0.5f - std::hypot(float(column - x), float(row - y)), 0.f, 1.f);
                    white = std::max(white, near * shape.At(column, row).a);
                }
            Color& pixel = raster.At(x, y);
            // Only what the pixel leaves open is filled, which puts the white beneath it. Soft
            // edges thus blend into the rim.
            white *= 1 - pixel.a;
            pixel = {pixel.r + white, pixel.g + white, pixel.b + white, pixel.a + white};
        }
}

// Callers deal with "draw" and "pic" before they come here, so whatever isn't "svg" is a file of
// the set.
std::string PictureMaker::File(const RecipeLayer& layer) const {
    return layer.kind == "svg" ? m_svg + "/" + layer.source + ".svg" : m_set + "/" + layer.source + ".webp";
}

const Recipe& PictureMaker::Other(const RecipeLayer& layer, int depth) const {
    auto found = m_recipes.find(layer.source);
    if (found == m_recipes.end()) throw std::runtime_error("no picture " + layer.source);
    // Depth starts at 0 and grows with each recipe inside another, so recipes that name each other
    // end here instead of recursing forever.
    if (depth > 8) throw std::runtime_error("pictures made from each other: " + layer.source);
    return found->second;
}

// Each hash is passed into the next, beginning with m_start. A "draw" layer adds only its words in
// the recipe's text, while files add their bytes and other recipes their own mark.
uint64_t PictureMaker::Mark(const Recipe& recipe, int depth) const {
    uint64_t mark = PictureHash(recipe.text + "," + std::to_string(recipe.size) + "," + std::to_string(recipe.rim), m_start);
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

Raster PictureMaker::Source(const RecipeLayer& layer, int size, int depth) const {
    if (layer.kind == "draw") return Draw(layer.source, layer.options).raster;
    // The other recipe is made at full size whatever its own size is, and untrimmed, so its parts
    // keep their place within the square.
    if (layer.kind == "pic") return Layers(Other(layer, depth), fullSize, depth + 1).raster;
    return ReadPicture(File(layer), std::max(fullSize, size));
}

Picture PictureMaker::Layers(const Recipe& recipe, int size, int depth) const {
    Picture picture{.raster = Raster(size, size), .width = float(size), .height = float(size)};
    for (const RecipeLayer& layer : recipe.layers) {
        // The order matters: snow comes after recolouring, so a tint doesn't stain it, and after
        // rounding, so it lies on the disc's edge. All this happens before Lay, so it scales and
        // turns along with the layer.
        Raster source = Source(layer, size, depth);
        Recolor(source, layer.options);
        Cut(source, layer.options.Number("cut", 0));
        Round(source, layer.options.Number("round", 0));
        Snow(source, layer.options.Number("snow", 0));
        Lay(picture.raster, source, layer.options);
    }
    // The rim is given for the recipe's own size: 2 pixels at size 128 become 4 when it is made at
    // 256 for another recipe.
    if (recipe.rim > 0) AddRim(picture.raster, recipe.rim * float(size) / float(recipe.size));
    return picture;
}

Picture PictureMaker::Make(const Recipe& recipe) const {
    // There is a first layer in whatever ReadLayers returns, as even an empty text either gives a
    // piece or throws.
    const RecipeLayer& first = recipe.layers.front();
    const bool isDrawing = recipe.layers.size() == 1 && first.kind == "draw";
    Picture picture = isDrawing ? Draw(first.source, first.options) : Layers(recipe, recipe.size, 0);
    // Draw has been given all the options; of the shared ones only those of colour are applied
    // here.
    if (isDrawing) Recolor(picture.raster, first.options);
    // Slices are measured from the raster's edges, so trimming would shift them.
    const bool isSliced = picture.slices.left + picture.slices.top + picture.slices.right + picture.slices.bottom > 0;
    if (!isSliced) Trim(picture);
    return picture;
}
