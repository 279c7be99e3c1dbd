#include "game/core/LastSeen.h"

#include <algorithm>

#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/DeviceClock.h"
#include "engine/data/Store.h"

constexpr const char *kSeen = "lastSeen", *kTold = "lastTold";

static int64_t s_built = 0, s_told = 0;

// One that stays wrong still tells how long the game was closed, and stamina comes back meanwhile; but it may have been changed,
// too, so that no more than a day counts.
void LastSeen::GoOn() {
    const int64_t closed = std::clamp<int64_t>(s_told - Store::Int64(kTold, s_told), 0, Clock::kDay);
    DeviceClock::GoOnFrom(s_told < s_built ? std::max(s_told, Store::Int64(kSeen) + closed) : s_told, s_built);
}

// Also when the clock is put back while the game waits in the background.
void LastSeen::Begin(int64_t built) {
    s_built = built;
    s_told = Clock::Now();
    GoOn();
    App::EachFrame([next = Clock::Time()]() mutable {
        constexpr double kOften = 60;
        if (Clock::Time() < next)
            return;
        next = Clock::Time() + kOften;
        Store::SetInt(kSeen, Clock::Now());
        Store::SetInt(kTold, s_told + int64_t(Clock::Running()));
    });
}
