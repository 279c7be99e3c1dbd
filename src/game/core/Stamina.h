#pragma once

#include <cstdint>

// Stamina that comes back by itself, a point every so many seconds, until it is full. It works on the fields of whatever
// record keeps it; whoever asks saves that record when something has changed.
//     Stamina{info->tili, info->recovertilitime, 75, 180}.Recover();
struct Stamina {
    int& amount;
    int64_t& since;  // when the point that comes next began to grow
    int most;        // more than that comes only as a gift
    int seconds;     // for each point

    bool IsFull() const { return amount >= most; }
    // Puts in what has come back by now, and tells how much that is.
    int Recover();
    // Seconds until the next point; 0 when it is full.
    int Next() const;
    // Seconds until it is full
    int64_t UntilFull() const;
    // Given or, below 0, spent. It begins to grow as soon as it is no longer full.
    void Add(int points);
};
