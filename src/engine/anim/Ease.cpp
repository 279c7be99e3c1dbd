/*
 * Turns the share of time gone by into the share of the way covered, by a formula the ease picks,
 * with both ends pinned to exactly 0 and 1.
 */
#include "engine/anim/Ease.h"

#include <array>
#include <cmath>

static constexpr float kPi = 3.14159265f;
static constexpr float kOvershoot = 1.70158f;

static float Bounce(float t) {
    constexpr float strength = 7.5625f, width = 2.75f;
    for (auto [end, middle, height] : {std::array{1.f, 0.f, 0.f}, std::array{2.f, 1.5f, 0.75f},
                                       std::array{2.5f, 2.25f, 0.9375f}}) {
        // Each arc is a parabola with its lowest point at middle / width: t = 0.5 lies below 2 /
        // 2.75, becomes -0.045 and gives 0.0156 + 0.75 = 0.766.
        if (t < end / width) {
            t -= middle / width;
            return strength * t * t + height;
        }
    }
    t -= 2.625f / width;
    return strength * t * t + 0.984375f;
}

static float Elastic(float t) {
    return std::exp2(-10 * t) * std::sin((t - 0.075f) * 2 * kPi / 0.3f) + 1;
}

float Eased(Ease ease, float t) {
    // Elastic(1) would come to about 1.0005, so the ends are answered here. In between, the back
    // and elastic curves do leave the range from 0 to 1.
    if (t <= 0 || t >= 1)
        return t <= 0 ? 0 : 1;
    float left = 1 - t;
    switch (ease) {
        case Ease::Linear:
        case Ease::Flash: return t;
        case Ease::OutQuad: return 1 - left * left;
        case Ease::InQuad: return t * t;
        case Ease::InOutQuad: return t < 0.5f ? 2 * t * t : 1 - 2 * left * left;
        case Ease::InSine: return 1 - std::cos(t * kPi / 2);
        case Ease::OutSine: return std::sin(t * kPi / 2);
        case Ease::InOutSine: return (1 - std::cos(t * kPi)) / 2;
        case Ease::InCubic: return t * t * t;
        case Ease::OutCubic: return 1 - left * left * left;
        case Ease::InOutCubic: return t < 0.5f ? 4 * t * t * t : 1 - 4 * left * left * left;
        case Ease::InBack: return t * t * ((kOvershoot + 1) * t - kOvershoot);
        case Ease::OutBack: return 1 - left * left * ((kOvershoot + 1) * left - kOvershoot);
        case Ease::OutElastic: return Elastic(t);
        case Ease::OutBounce: return Bounce(t);
    }
    return t;
}
