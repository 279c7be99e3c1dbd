#pragma once

#include <algorithm>
#include <cmath>

#include "server/ServiceRecords.h"

using RankRow = RankingListServerRankInfo;

// What each ranking compares, and how far anybody can have come: more isn't believed. The game asks for them by their place
// here.
struct RankingOf {
    int RankRow::*value;
    int most;
    // What the most eager can have after a day, and what each day may add for ever. Everything comes quickly at first.
    int soon, daily;

    int MostAfter(double days) const { return int(std::clamp(soon * std::cbrt(days) + daily * days, 0.0, double(most))); }
};
constexpr RankingOf kRankings[] = {{&RankRow::player_level, 301, 40, 0},
                                   {&RankRow::role_level, 20, 15, 0},
                                   {&RankRow::zoom_level, 101, 40, 2},
                                   {&RankRow::zoom_qxd_num, 200, 20, 3},
                                   {&RankRow::handbook_num, 5000, 500, 100},
                                   {&RankRow::head_num, 500, 50, 5},
                                   {&RankRow::headk_num, 200, 30, 3},
                                   {&RankRow::minigame_star_num, 2000, 300, 50},
                                   {&RankRow::fairytown_build_num, 1000, 100, 20},
                                   {&RankRow::role_dress_num, 500, 80, 10},
                                   {&RankRow::pet_num, 500, 40, 5}};
