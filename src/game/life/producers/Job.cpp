/*
 * Reads and changes a job through the record it points to, saving after each change.
 */
#include "game/life/producers/Job.h"

#include <algorithm>

#include "engine/core/Clock.h"

// A job of 600 seconds begun 250 seconds ago has 350 left; after 700 seconds it has 0.
int Job::Left() const { return int(std::max<int64_t>(0, *seconds - Clock::Since(*since))); }

void Job::Begin(int length) const {
    *seconds = length;
    *since = Clock::Now();
    *videos = VideosFor(length);
    save();
}

// Only the length shrinks and the starting moment stays, so the time already passed still counts.
void Job::Hurry(int by) const {
    *seconds = std::max(0, *seconds - by);
    save();
}
