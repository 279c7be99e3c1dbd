/*
 * Draws whole and real numbers from one shared generator that seeds itself on first use.
 */
#include "engine/core/Random.h"

#include <random>

static std::mt19937_64& Source() {
    static std::mt19937_64 source{std::random_device{}()};
    return source;
}

void Random::Seed(uint64_t seed) { Source().seed(seed); }

int Random::Range(int low, int high) {
    if (high <= low)
        return low;
    uint64_t span = uint64_t(int64_t(high) - low);
    return int(low + int64_t(Source()() % span));
}

float Random::Range(float low, float high) {
    // The shift leaves 24 bits, so the part runs from 0 to exactly 1.
    float part = float(Source()() >> 40) / float((1 << 24) - 1);
    return low + (high - low) * part;
}
