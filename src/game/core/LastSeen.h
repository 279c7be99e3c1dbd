#pragma once

#include <cstdint>

// The game notes when it was last seen here. A device that then names a day before the game was built has lost its clock, and
// what lasts for a time, such as a hired worker's week, would be over when the clock is right again.
class LastSeen {
public:
    // At each start. `built` is a day on which the game wasn't finished yet.
    static void Begin(int64_t built);
    // When a store that couldn't be read then is open at last.
    static void GoOn();
};
