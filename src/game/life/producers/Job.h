#pragma once

#include <cstdint>
#include <functional>

#include "engine/data/Record.h"

// A stretch of time as a producer's record keeps it, each under names of its own: how many seconds it takes, counted from
// a moment. So it runs on while the game is closed, and needs saving only when somebody changes it.
struct Job {
    Rec<int> seconds;
    Rec<int64_t> since;
    Rec<int> videos;  // that may still shorten it
    std::function<void()> save;

    // Seconds to go, never less than none.
    int Left() const;
    void Begin(int length) const;
    void Hurry(int by) const;
    // One for short work, three for long.
    static int VideosFor(int length) { return length <= 3600 ? 1 : 3; }
};
