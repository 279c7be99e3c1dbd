/*
 * Paints a round stand as drums seen from above and sets a row of ornaments along its front edge;
 * both grow with the step. Carrier reads the options, looks the ornament up in the trims table and
 * calls its painter once for each place, with a centre, a size and the trim's colour. Later fills
 * cover earlier ones, so it works from foot to drum to top to ornaments.
 */
#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <stdexcept>

#include "Canvas.h"
#include "Drawings.h"

// What the things of a chain stand on: one colour and one ornament for the whole chain, of which each step has more. The
// light comes from the right, as everywhere on the land.
//     draw:carrier(tone=#3fd9c0 trim=pearls trimtone=#ffffff step=3)
constexpr float side = 128, flat = 0.36f;  // how far one looks down on it
constexpr Point middle{side / 2, 92};      // of its top

// Skips the first character and reads the rest as hexadecimal: "#3fd9c0" gives 0x3fd9c0. Where no
// such number follows, stoul throws; an empty text already throws in substr.
static Color Tone(const Options& options, std::string_view name, std::string_view otherwise) {
    const std::string text(options.Text(name, otherwise));
    return Hex(uint32_t(std::stoul(text.substr(1), nullptr, 16)));
}

// Shades by x alone: part runs from 0 at the left edge to 1 at the right one. It goes from dark to
// the plain tone at 0.4, is lightest at 0.76 and is back to a third of that light at 1. Both
// formulas give the plain tone at 0.4, so no seam shows; that holds as long as 0.76 - 0.36 is 0.4.
static Paint Round(float radius, Color tone) {
    const Color dark = Mix(tone, Hex(0x3A2060), 0.42f), light = Mix(tone, Hex(0xFFFFFF), 0.5f);
    return [=](Point p) {
        const float part = (p.x - middle.x + radius) / (2 * radius);
        return part < 0.4f ? Mix(dark, tone, std::max(part, 0.f) / 0.4f)
                           : Mix(tone, light, 1 - std::min(std::abs(part - 0.76f) / 0.36f, 1.f));
    };
}

// The wall is a box down to the lower oval's centre, and that oval rounds its foot. The upper oval
// comes last, since it has to hide the box's straight upper edge.
static void Drum(Canvas& canvas, float radius, float top, float height, Color tone) {
    const Shape foot = Oval({middle.x, top + height}, radius, radius * flat);
    const Shape wall = RoundBox({middle.x - radius, top, middle.x + radius, top + height}, 0);
    canvas.Fill(Either(foot, wall), Round(radius, tone))
        .Fill(Oval({middle.x, top}, radius, radius * flat), Round(radius, Mix(tone, Hex(0xFFFFFF), 0.3f)));
}

static void Pearl(Canvas& canvas, Point at, float size, Color tone) {
    canvas.Fill(Disc(at, size), Radial({at.x + size * 0.35f, at.y - size * 0.4f}, size * 1.5f, Hex(0xFFFFFF), tone))
        .Fill(Outline(Disc(at, size), 0.5f), Mix(tone, Hex(0x3A2060), 0.4f));
}

static void Leaf(Canvas& canvas, Point at, float size, Color tone) {
    for (float lean : {-38.f, 38.f}) {
        const Shape leaf = Turned(Oval({at.x, at.y - size * 0.5f}, size * 0.55f, size * 1.15f), {at.x, at.y + size * 0.4f}, lean);
        canvas.Fill(leaf, Mix(tone, Hex(lean < 0 ? 0x1E4A30 : 0xFFFFFF), 0.22f));
    }
}

static void Blossom(Canvas& canvas, Point at, float size, Color tone) {
    for (int i = 0; i < 5; i++) {
        const float turn = float(i) * 0.4f * std::numbers::pi_v<float>;
        canvas.Fill(Disc({at.x + std::sin(turn) * size * 0.7f, at.y - std::cos(turn) * size * 0.62f}, size * 0.55f), tone);
    }
    canvas.Fill(Disc(at, size * 0.4f), Hex(0xFFD54F));
}

static void Gem(Canvas& canvas, Point at, float size, Color tone) {
    const Shape gem = Polygon({{at.x - size, at.y}, {at.x, at.y - size * 1.15f}, {at.x + size, at.y}, {at.x, at.y + size * 1.15f}}, 0.6f);
    canvas.Fill(Grown(gem, 1), Mix(tone, Hex(0x3A2060), 0.45f))
        .Fill(gem, [=](Point p) { return Mix(tone, Hex(0xFFFFFF), p.x > at.x ? 0.55f : p.y < at.y ? 0.2f : 0); });
}

static void LittleStar(Canvas& canvas, Point at, float size, Color tone) {
    const Shape star = Star(at, 5, size * 1.25f, size * 0.6f, 0.8f);
    canvas.Fill(Grown(star, 1), Mix(tone, Hex(0x6A3A10), 0.5f)).Fill(star, tone);
}

static void Tassel(Canvas& canvas, Point at, float size, Color tone) {
    canvas.Fill(Stroke({at.x, at.y}, {at.x, at.y + size * 1.7f}, size * 0.9f), tone)
        .Fill(Disc(at, size * 0.62f), Mix(tone, Hex(0xFFFFFF), 0.5f));
}

// Icing that runs down, each as far as it likes
static void Icing(Canvas& canvas, Point at, float size, Color tone) {
    // Between 0.1 and 1.9 times size, taken from x and not from chance, so the same recipe gives
    // the same picture. The drop at x = 64 gets about 1.8 times size.
    const float length = size * (1 + 0.9f * std::sin(at.x * 1.7f));
    canvas.Fill(Stroke({at.x, at.y - size}, {at.x, at.y + length}, size * 1.7f), tone);
}

static void Lamp(Canvas& canvas, Point at, float size, Color tone) {
    canvas.Fill(Oval({at.x, at.y + size * 0.4f}, size * 0.95f, size * 1.2f), Radial(at, size * 2, Hex(0xFFF3A8), tone))
        .Fill(Stroke({at.x - size * 0.5f, at.y - size * 0.8f}, {at.x + size * 0.5f, at.y - size * 0.8f}, 1.8f), Hex(0xFFC845));
}

namespace {
struct Ornament {
    std::string_view name;
    void (*draw)(Canvas& canvas, Point at, float size, Color tone);
};
}

static constexpr Ornament trims[] = {{"pearls", Pearl}, {"leaves", Leaf},    {"flowers", Blossom}, {"gems", Gem},
                                 {"stars", LittleStar}, {"tassels", Tassel}, {"icing", Icing},     {"lamps", Lamp}};

static Picture Carrier(const Options& options) {
    const auto* trim = std::ranges::find(trims, options.Text("trim", "pearls"), &Ornament::name);
    if (trim == std::end(trims)) throw std::runtime_error("no trim " + std::string(options.Text("trim")));
    const Color tone = Tone(options, "tone", "#ffffff"), trimTone = Tone(options, "trimtone", "#ffffff");
    const int step = int(options.Number("step", 1)), count = 1 + 2 * step;
    // Step 4 gives a radius of 46 and a height of 8, and its foot ends at 92 + 8 + 4 + 50 * 0.36 =
    // 122. Up to step 7 that stays within the canvas of 128.
    const float radius = 42 + float(step), height = 2 + float(step) * 1.5f;
    constexpr int golden = 4;  // from this step on it has a golden foot
    Canvas canvas(side, side);
    if (step >= golden) Drum(canvas, radius + 4, middle.y + height, 4, Hex(0xFFC845));
    Drum(canvas, radius, middle.y, height, tone);
    // Less light than the drum's top and smaller by 6, so a lighter rim stays around it. Round
    // still gets the full radius, to line up with the drum's shading.
    canvas.Fill(Oval(middle, radius - 6, (radius - 6) * flat), Round(radius, Mix(tone, Hex(0xFFFFFF), 0.12f)));
    for (int i = 0; i < count; i++) {
        // The half keeps both ends free: step 1 has 3 ornaments, at 30, 90 and 150 degrees. The
        // cosine leads from left to right, and the sine stays positive, which is the front half,
        // since y grows downwards. The count is odd, so one ornament stands exactly in the middle.
        const float turn = std::numbers::pi_v<float> * (float(i) + 0.5f) / float(count);
        const Point at{middle.x - (radius - 1) * std::cos(turn), middle.y + height * 0.5f + (radius - 1) * flat * std::sin(turn)};
        trim->draw(canvas, at, 4.6f + float(step) * 0.12f, trimTone);
    }
    return canvas.Finish();
}

static constexpr Drawing carriers[] = {{"carrier", Carrier}};

std::span<const Drawing> CarrierDrawings() {
    return carriers;
}
