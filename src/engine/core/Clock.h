#pragma once

#include <cstdint>

// The one source of time. Frames move it on; tests step and set it.
class Clock {
public:
    static constexpr int64_t kDay = 86400;  // seconds

    // Seconds of play since the start, and those of the current frame.
    static double Time();
    static float Delta();
    static long Frame();
    // Whole seconds since the Unix epoch, by the device's clock. It may run ahead of the true time, but where that is known it
    // never falls behind: a clock that was put back changes nothing.
    static int64_t Now();
    static void LearnTrueTime(int64_t unixSeconds);
    // There was nobody to ask: only the device's clock tells.
    static bool KnowsTrueTime();
    // Seconds that nobody can change, also those in which the device slept.
    static double Running();
    // How long it takes until Now() moves on.
    static float ToNextSecond();
    // The one rule for moments that are kept somewhere: the seconds since then. One that lies ahead has become wrong, because
    // the device's clock was put back: it is now from then on, so that what is timed by it ends in its time.
    static int64_t Since(int64_t& moment);
    // For a moment that one only looks at.
    static int64_t Since(int64_t&& moment) { return Since(moment); }
    // When something that began then and lasts so long is over.
    static int64_t End(int64_t& began, int64_t seconds) { return Now() + seconds - Since(began); }

    static void Step(float seconds);
    // From now on Now() stands at this moment and moves on with the frames only, independent of the machine's clock.
    static void SetNow(int64_t unixSeconds);
    // Moves Now() by so many seconds, as a player does who changes the device's clock.
    static void Shift(int64_t seconds);
    // Back to a fresh start: frame 0 and the machine's clock.
    static void Reset();
};
