#pragma once

#include <cstdint>

// Days by the player's clock. Two in a year are an hour longer or shorter than the others.
class LocalTime {
public:
    // When it shows that hour today; from 24 on, on the days after.
    static int64_t AtHour(int hour);
    // How many midnights ago that was
    static int DaysSince(int64_t moment);
};
