/*
 * Spaces out the opening of maps with one saved time per map, and one shared record of which map
 * opened last and when.
 */
#include "game/maps/OwnEvening.h"

#include "engine/core/Clock.h"
#include "engine/data/Store.h"

bool HasSleptOnIt(const std::string& map) {
    constexpr const char *kLatest = "latestMap", *kOpened = "latestMapOpened";
    constexpr int64_t kNight = 8 * 3600;
    const std::string reached = map + "Unlocked";
    if (Store::Text(kLatest) == map)
        return true;
    // The first asking starts this map's eight hours.
    if (!Store::Has(reached))
        Store::SetInt(reached, Clock::Now());
    if (Store::Since(reached) < kNight || (Store::Has(kOpened) && Store::Since(kOpened) < kNight))
        return false;
    Store::SetText(kLatest, map);
    Store::SetInt(kOpened, Clock::Now());
    return true;
}
