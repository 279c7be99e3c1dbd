/*
 * Joins the wall clock, which can be set, with a steady one that only counts on. Until GoOnFrom()
 * is called, the build moment is so low that Mend() leaves the told time as it is.
 */
#include "engine/core/DeviceClock.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <ctime>

// The game may learn them late, when a server beside it already asks.
static std::atomic<double> s_built = double(INT64_MIN), s_lastSeen = 0;

double DeviceClock::Now() { return Mend(Told(), Running()); }

double DeviceClock::Told() { return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count(); }

static double Steady() {
#ifdef CLOCK_BOOTTIME
    // Goes on counting during sleep, where CLOCK_MONOTONIC on Linux stands still.
    constexpr clockid_t kClock = CLOCK_BOOTTIME;
#else
    constexpr clockid_t kClock = CLOCK_MONOTONIC;
#endif
    timespec time{};
    clock_gettime(kClock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

double DeviceClock::Running() {
    // The first call sets the zero point.
    static const double begun = Steady();
    return Steady() - begun;
}

void DeviceClock::GoOnFrom(int64_t lastSeen, int64_t built) {
    s_lastSeen = double(lastSeen);
    s_built = double(built);
}

// Built 1000, last seen 1200, running 30: a told 500 becomes 1230, a told 1000 stays.
double DeviceClock::Mend(double told, double running) { return told < s_built ? std::max(told, s_lastSeen + running) : told; }
