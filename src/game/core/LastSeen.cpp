#include "game/core/LastSeen.h"

#include <algorithm>

#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/DeviceClock.h"
#include "engine/data/Store.h"

constexpr const char* kKey = "lastSeen";

// Also when the clock is put back while the game waits in the background.
void LastSeen::Begin(int64_t built) {
    const int64_t now = Clock::Now();
    DeviceClock::GoOnFrom(now < built ? std::max(now, Store::Int64(kKey)) : now, built);
    App::EachFrame([next = Clock::Time()]() mutable {
        constexpr double kOften = 60;
        if (Clock::Time() < next)
            return;
        next = Clock::Time() + kOften;
        Store::SetInt(kKey, Clock::Now());
    });
}
