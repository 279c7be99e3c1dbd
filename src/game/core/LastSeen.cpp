#include "game/core/LastSeen.h"

#include <algorithm>

#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/DeviceClock.h"
#include "engine/data/Store.h"

constexpr const char *kSeen = "lastSeen", *kTold = "lastTold";

// Also when the clock is put back while the game waits in the background. One that stays wrong still tells how long the game
// was closed, and stamina comes back meanwhile; but it may have been changed, too, so that no more than a day counts.
void LastSeen::Begin(int64_t built) {
    const int64_t told = Clock::Now();
    const int64_t closed = std::clamp<int64_t>(told - Store::Int64(kTold, told), 0, Clock::kDay);
    DeviceClock::GoOnFrom(told < built ? std::max(told, Store::Int64(kSeen) + closed) : told, built);
    App::EachFrame([told, next = Clock::Time()]() mutable {
        constexpr double kOften = 60;
        if (Clock::Time() < next)
            return;
        next = Clock::Time() + kOften;
        Store::SetInt(kSeen, Clock::Now());
        Store::SetInt(kTold, told + int64_t(Clock::Running()));
    });
}
