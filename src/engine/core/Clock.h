#pragma once

#include <cstdint>

// The one source of time. Frames move it on; tests step and set it.
class Clock {
public:
    // Seconds of play since the start, and those of the current frame.
    static double Time();
    static float Delta();
    static long Frame();
    // Whole seconds since the Unix epoch.
    static int64_t Now();
    // How long it takes until Now() moves on.
    static float ToNextSecond();
    // Seconds since a moment that is kept somewhere. One that lies ahead has become wrong, because the device's clock was
    // put back: it is now from then on, so that what is timed by it ends in its time.
    static int64_t Since(int64_t& moment);

    static void Step(float seconds);
    // From now on Now() stands at this moment and moves on with the frames only, independent of the machine's clock.
    static void SetNow(int64_t unixSeconds);
    // Moves Now() by so many seconds, as a player does who changes the device's clock.
    static void Shift(int64_t seconds);
    // Back to a fresh start: frame 0 and the machine's clock.
    static void Reset();
};
