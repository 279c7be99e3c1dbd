/*
 * Paints the effect pictures, each by a function of its own that reads no options, and lists them
 * by name in one table. Things with an outline are filled shapes, while most soft lights are one
 * colour whose opacity is computed for each point.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "Canvas.h"
#include "Drawings.h"

// Soft things without edges keep one pixel for each unit.

static Picture White(const Options&) {
    return Canvas(4, 4, 0, 1).Cover(Flat(Hex(0xFFFFFF))).Sliced(1, 1, 1, 1).Finish();
}

// A white shape that cuts other pictures, or takes any tint.
static Picture MaskDisc(const Options&) {
    return Canvas(128, 128).Fill(Disc({64, 64}, 64), Hex(0xFFFFFF)).Finish();
}

// Under everything that stands on the ground.
static Picture Shadow(const Options&) {
    return Canvas(92, 44, 0, 1).Fill(Oval({46, 22}, 34, 14), Hex(0x2E2856, 0.38f), 9).Finish();
}

// Turns slowly behind what is celebrated.
static Picture Rays(const Options&) {
    return Canvas(512, 512, 0, 1)
        .Cover([](Point p) {
            // away is 1 where the circle touches the sides; in the corners it is more, and the
            // last clamp gives 0 there.
            const float x = p.x - 256, y = p.y - 256, away = std::hypot(x, y) / 256;
            const float turn = std::atan2(y, x) / (2 * std::numbers::pi_v<float>)*16;
            const float middle = std::abs(turn - std::round(turn));  // 0 in a ray's middle, 0.5 between two
            // The blur shrinks with the distance as the rays spread, so a ray's edge stays about
            // 1.6 units wide. The limits take over within 16 units of the centre, where the
            // division would run to infinity, and beyond 200.
            const float blur = std::clamp(4 / (away * 256), 0.02f, 0.25f);
            const float ray = std::clamp((0.25f - middle) / blur + 0.5f, 0.f, 1.f);
            // Full up to about 140 units from the centre, then fading to nothing at 256.
            return Hex(0xFFF3C4, ray * std::clamp((1 - away) * 2.2f, 0.f, 1.f) * 0.6f);
        })
        .Finish();
}

static Picture Glow(const Options&) {
    return Canvas(192, 192, 0, 1)
        .Cover([](Point p) {
            // The light ends at 95 of 96 units, just inside the border. The curve below is flat at
            // both ends, so neither the centre nor the rim shows a kink.
            const float near = std::max(1 - std::hypot(p.x - 96, p.y - 96) / 95, 0.f);
            return Hex(0xFFF7D6, near * near * (3 - 2 * near));
        })
        .Finish();
}

// Widens around a merge.
static Picture Ring(const Options&) {
    const Shape circle = Disc({80, 80}, 64);
    return Canvas(160, 160, 0, 1)
        .Fill(Outline(circle, 3), Hex(0xFFF0A8, 0.65f), 9)
        .Fill(Outline(circle, 2.5f), Hex(0xFFFFFF), 2)
        .Finish();
}

static Picture StarBit(const Options&) {
    const Shape star = Star({28, 29}, 5, 20, 10.5f, 4);
    return Canvas(56, 56)
        .Fill(Grown(star, 2), Hex(0xC97A10))
        .Fill(star, Vertical(6, Hex(0xFFF08A), 50, Hex(0xFFB51F)))
        .Fill(star, Relief(star, 6, 0.7f, 0.18f))
        .Finish();
}

static Picture Sparkle(const Options&) {
    return Canvas(64, 64, 0, 1)
        .Cover([](Point p) {
            const float x = std::abs(p.x - 32) / 31, y = std::abs(p.y - 32) / 31;
            // The roots bend the outline inwards between four points: at x = y = 0.25 the arms
            // have already ended, while on an axis they reach to 1.
            const float arms = std::max(1 - std::sqrt(x) - std::sqrt(y), 0.f) * 2.2f;
            const float heart = std::max(1 - std::hypot(x, y) * 2, 0.f);
            return Hex(0xFFFCE8, std::min(arms + heart * heart * 0.8f, 1.f));
        })
        .Finish();
}

// Light that runs over something smooth, leaning forward.
static Picture Gleam(const Options&) {
    return Canvas(110, 68, 0, 1)
        .Cover([](Point p) {
            // The middle line runs from x = 70.3 at the top to 39.7 at the bottom. With 32 to each
            // side the light fades out within the 110 units.
            const float across = std::abs(p.x - 55 + (p.y - 34) * 0.45f) / 32;
            const float near = std::max(1 - across, 0.f);
            return Hex(0xFFFFFF, near * near * (3 - 2 * near) * 0.75f);
        })
        .Finish();
}

static constexpr Drawing effects[] = {
    {"white", White}, {"mask_disc", MaskDisc}, {"shadow", Shadow}, {"rays", Rays}, {"glow", Glow}, {"ring", Ring},
    {"star_bit", StarBit}, {"sparkle", Sparkle}, {"gleam", Gleam},
};

std::span<const Drawing> EffectDrawings() {
    return effects;
}
