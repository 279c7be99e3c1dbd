#pragma once

#include "engine/data/Record.h"

// The rules of one level of the league: who rises, who stays, and what points pay.
struct ArenaRankInfo {
    int type = 0;
    int level = 0;
    int upRank = 0;
    int downRank = 0;
    int keepRank = 0;
    int scores = 0;
    std::vector<std::string> scoreRewardList;  // score, item and count

    RECORD(ArenaRankInfo, type, level, upRank, downRank, keepRank, scores, scoreRewardList);
};
