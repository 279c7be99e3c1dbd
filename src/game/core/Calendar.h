#pragma once

#include <vector>

#include "game/core/ActivityServerInfo.h"

// When the server lets timed events and offers begin.
class Calendar {
public:
    // Not yet after a start without the server
    static bool IsKnown();
    // None when it isn't listed, or not for this platform.
    static Rec<ActivityServerInfo> Find(int id);
    // Unix seconds, earliest first. What isn't a number is left out.
    static std::vector<int64_t> Starts(const ActivityServerInfo& event);
    // The starts since which less than `window` seconds have passed, earliest first
    static std::vector<int64_t> AllBegun(int id, int64_t window);
    // The earliest of them; 0 when there is none.
    static int64_t Begun(int id, int64_t window);
};
