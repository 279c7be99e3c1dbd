#pragma once

#include "engine/data/Record.h"

// What a season of the league pays at its end. Season lists have an entry for each stage.
struct ArenaRewardInfo {
    int level = 0;
    std::vector<std::string> firstNormalList;
    std::vector<std::string> firstSeasonList;
    std::vector<std::string> secondNormalList;
    std::vector<std::string> secondSeasonList;
    std::vector<std::string> thirdNormalList;
    std::vector<std::string> thirdSeasonList;
    std::vector<std::string> othersList;
    int levelName = 0;
    int levelIcon = 0;

    RECORD(ArenaRewardInfo, level, firstNormalList, firstSeasonList, secondNormalList, secondSeasonList,
           thirdNormalList, thirdSeasonList, othersList, levelName, levelIcon);
};
