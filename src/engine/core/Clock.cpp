/*
 * Keeps the frame time and derives Unix time from it or from the device. Moment() adds the shift
 * to the told time, has it mended, and raises it to the learned true time where that is later.
 * Now(), ToNextSecond() and through Now() also Since() rest on that one result.
 */
#include "engine/core/Clock.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/core/DeviceClock.h"

static double s_time = 0;
static float s_delta = 0;
static long s_frame = 0;
static bool s_own = false;   // Now() counts frames instead of asking the machine
static double s_base = 0;    // with s_own: Unix time at s_time 0
static int64_t s_shift = 0;
static std::optional<double> s_truth;  // true Unix time when Running() was 0

double Clock::Time() { return s_time; }
float Clock::Delta() { return s_delta; }
long Clock::Frame() { return s_frame; }

double Clock::Running() { return s_own ? s_time : DeviceClock::Running(); }

// Unix time with its fraction
static double Moment() {
    // The millionth outweighs rounding in s_base + s_time, which could otherwise land just below a
    // whole second and make Now() tell one less.
    const double told = (s_own ? s_base + s_time + 1e-6 : DeviceClock::Told()) + double(s_shift);
    const double moment = DeviceClock::Mend(told, Clock::Running());
    return s_truth ? std::max(moment, *s_truth + Clock::Running()) : moment;
}

int64_t Clock::Now() { return int64_t(std::floor(Moment())); }

// Kept as an offset: 1000 learned at Running() 40 gives 960, so at 50 Moment() is at least 1010.
void Clock::LearnTrueTime(int64_t unixSeconds) { s_truth = double(unixSeconds) - Running(); }
bool Clock::KnowsTrueTime() { return s_truth.has_value(); }

float Clock::ToNextSecond() {
    double now = Moment();
    return float(std::floor(now) + 1 - now);
}

int64_t Clock::Since(int64_t& moment) {
    int64_t now = Now();
    // Writes back to the caller: with now 100, a moment of 130 becomes 100 and the result is 0,
    // never negative.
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
    // The offset belongs to the Running() of before, which s_own has just switched to s_time.
    s_truth.reset();
}

void Clock::Shift(int64_t seconds) { s_shift += seconds; }

void Clock::Reset() {
    s_time = s_delta = s_base = 0;
    s_frame = s_shift = 0;
    s_own = false;
    s_truth.reset();
    DeviceClock::GoOnFrom(0, INT64_MIN);
}
