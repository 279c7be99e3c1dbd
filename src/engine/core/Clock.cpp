#include "engine/core/Clock.h"

#include <algorithm>
#include <chrono>
#include <cmath>

static double s_time = 0;
static float s_delta = 0;
static long s_frame = 0;
static bool s_own = false;   // Now() counts frames instead of asking the machine
static double s_base = 0;    // with s_own: Unix time at s_time 0
static int64_t s_shift = 0;

double Clock::Time() { return s_time; }
float Clock::Delta() { return s_delta; }
long Clock::Frame() { return s_frame; }

// Unix time with its fraction
static double Moment() {
    if (s_own)
        return s_base + s_time + 1e-6;
    return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}

int64_t Clock::Now() { return int64_t(Moment()) + s_shift; }

float Clock::ToNextSecond() {
    double now = Moment();
    return float(std::floor(now) + 1 - now);
}

int64_t Clock::Since(int64_t& moment) {
    int64_t now = Now();
    moment = std::min(moment, now);
    return now - moment;
}

void Clock::Step(float seconds) {
    s_delta = seconds;
    s_time += seconds;
    ++s_frame;
}

void Clock::SetNow(int64_t unixSeconds) {
    s_own = true;
    s_base = double(unixSeconds) - s_time;
    s_shift = 0;
}

void Clock::Shift(int64_t seconds) { s_shift += seconds; }

void Clock::Reset() {
    s_time = s_delta = s_base = 0;
    s_frame = s_shift = 0;
    s_own = false;
}
