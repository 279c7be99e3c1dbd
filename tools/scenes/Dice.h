#pragma once

#include <cmath>
#include <cstdint>

#include "engine/core/Vec2.h"

// Chance that repeats itself: a picture looks the same whenever it is made.
class Dice {
public:
    explicit Dice(int64_t seed) : m_seed(seed) {}

    float Roll() { return float(m_seed = m_seed * 16807 % 2147483647) / 2147483647.f; }
    float Roll(float least, float most) { return least + Roll() * (most - least); }
    int Pick(int count) { return int(Roll() * float(count)); }
    // Somewhere in a box, more often in its lower part: what is near is large and leaves gaps.
    Vec2 Place(float x, float y, float w, float h) {
        const float across = Roll();
        return {x + across * w, y + std::pow(Roll(), 0.8f) * h};
    }

private:
    int64_t m_seed;
};
