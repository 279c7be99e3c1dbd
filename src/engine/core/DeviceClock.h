#pragma once

#include <cstdint>

// The machine's own clock. One that names a day before the game was built is wrong: until it is right again, time goes on from
// when the game was last seen.
class DeviceClock {
public:
    // Unix time with its fraction, by this rule. Whoever works beside the game may ask, too.
    static double Now();
    // What it names, right or wrong.
    static double Told();
    // Seconds since the start that nobody can change, also those in which the device slept.
    static double Running();
    // To be said at the start, and again when more is known.
    static void GoOnFrom(int64_t lastSeen, int64_t built);
    // The rule for a moment that was told when the game had been running so long.
    static double Mend(double told, double running);
};
