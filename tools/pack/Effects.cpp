#include <algorithm>
#include <cmath>
#include <numbers>

#include "Canvas.h"
#include "Drawings.h"

// Soft things without edges keep one pixel for each unit.

static Picture White(const Options&) {
    return Canvas(4, 4, 0, 1).Cover(Flat(Hex(0xFFFFFF))).Sliced(1, 1, 1, 1).Finish();
}

// White shapes that cut other pictures, or take any tint.
static Picture MaskRound(const Options&) {
    return Canvas(64, 64).Fill(RoundBox({0, 0, 64, 64}, 24), Hex(0xFFFFFF)).Sliced(26, 26, 26, 26).Finish();
}

static Picture MaskDisc(const Options&) {
    return Canvas(128, 128).Fill(Disc({64, 64}, 64), Hex(0xFFFFFF)).Finish();
}

// Under everything that stands on the ground.
static Picture Shadow(const Options&) {
    return Canvas(92, 44, 0, 1)
        .Fill(Oval({46, 22}, 34, 14), Hex(0x123A10, 0.42f), 9)
        .Finish();
}

static Picture HandShadow(const Options&) {
    return Canvas(96, 72, 0, 1).Fill(Oval({48, 36}, 32, 20), Hex(0x14162A, 0.45f), 14).Finish();
}

// Turns slowly behind what is celebrated.
static Picture Rays(const Options&) {
    return Canvas(512, 512, 0, 1)
        .Cover([](Point p) {
            const float x = p.x - 256, y = p.y - 256, away = std::hypot(x, y) / 256;
            const float turn = std::atan2(y, x) / (2 * std::numbers::pi_v<float>) * 14;
            const float wave = std::abs(turn - std::round(turn)) * 4 - 1;  // -1 in a ray's middle, 1 between two
            const float sharp = std::max(away * 110, 1.f);
            const float ray = std::clamp(0.5f - wave * sharp / 14, 0.f, 1.f);
            const float fade = std::clamp((1 - away) * 1.25f, 0.f, 1.f);
            return Hex(0xFFF3C4, ray * fade * fade * 0.8f);
        })
        .Finish();
}

static Picture Glow(const Options&) {
    return Canvas(192, 192, 0, 1)
        .Cover([](Point p) {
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
            const float arms = std::max(1 - std::sqrt(x) - std::sqrt(y), 0.f) * 2.2f;
            const float heart = std::max(1 - std::hypot(x, y) * 2, 0.f);
            return Hex(0xFFFCE8, std::min(arms + heart * heart * 0.8f, 1.f));
        })
        .Finish();
}

static Picture Puff(const Options&) {
    Shape puff = Disc({64, 66}, 30);
    for (int i = 0; i < 7; i++) {
        const float angle = float(i) * 0.9f;
        puff = Either(puff, Disc({64 + std::cos(angle) * 28, 66 + std::sin(angle) * 24}, 14 + float(i * 5 % 7)), 10);
    }
    return Canvas(128, 128, 0, 1)
        .Fill(puff, Vertical(24, Hex(0xFFFFFF, 0.95f), 110, Hex(0xDCE4F2, 0.9f)), 7)
        .Fill(puff, Relief(puff, 16, 0.3f, 0.07f), 7)
        .Finish();
}

static constexpr Drawing effects[] = {
    {"white", White},     {"mask_round", MaskRound},   {"mask_disc", MaskDisc}, {"shadow", Shadow},
    {"rays", Rays},       {"hand_shadow", HandShadow}, {"glow", Glow},          {"ring", Ring},
    {"star_bit", StarBit}, {"sparkle", Sparkle},       {"puff", Puff},
};

std::span<const Drawing> EffectDrawings() {
    return effects;
}
