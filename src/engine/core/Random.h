#pragma once

#include <cstdint>

// The one source of chance. Tests seed it.
class Random {
public:
    static void Seed(uint64_t seed);
    // A whole number in [low, high); low when both are equal.
    static int Range(int low, int high);
    // A number in [low, high], both ends included.
    static float Range(float low, float high);
};
