#pragma once

#include <utility>

// The islands come and go.
class IslandRuns {
public:
    // Makes the island that stays, before the player's first visit.
    static void InitFixLandInfo();
    static void UpdateLandIsOpen();
    // The visit is over: what waited on the star track and what is left on the board is paid, and the next island starts
    // afresh. What was found on any of them stays. Gives the coins and gems for the board, which its dialog shows.
    static std::pair<int, int> EndRun();
    // Coins and gems for what is left when a visit ends, on the board and where it waits for room there
    static std::pair<int, int> CountEndReward();
};
