#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "game/core/Hook.h"

// Stamina that comes back by itself, a point every so many seconds, until it is full. It works on the fields of whatever
// record keeps it; whoever asks saves that record when something has changed.
//     Stamina{info->tili, info->recovertilitime, 75, 180}.Recover();
struct Stamina {
    int& amount;
    int64_t& since;  // when the point that comes next began to grow
    int most;        // more than that comes only as a gift
    int seconds;     // for each point

    bool IsFull() const { return amount >= most; }
    // Puts in what has come back by now, or by an earlier moment, and tells how much that is.
    int Recover();
    int Recover(int64_t until);
    // Seconds until the next point; 0 when it is full.
    int Next() const;
    // Seconds until it is full
    int64_t UntilFull() const;
    // Given or, below 0, spent. It begins to grow as soon as it is no longer full.
    void Add(int points);

    // What has let it come back faster, or made room for more, and doesn't any more: perhaps for hours, while the game was closed.
    struct Help {
        int64_t end;
        std::function<void()> forget;
    };
    static inline Hook<void(std::vector<Help>& ended)> helpEnded;
    // All who keep stamina put in what has come back by then.
    static inline Hook<void(int64_t until)> comesBack;
    // Whoever puts in what has come back by now ends such help before: each counts until its own end.
    static void EndHelp();
    static inline bool looksBack = false;  // to the end of one: those that ended later still help
};
