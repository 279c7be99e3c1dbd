#pragma once

#include "engine/data/Record.h"

// An item that gives one reward a day, for so many days.
struct HourLimiInfo {
    int sortId = 0;
    int itemId = 0;
    std::string rewardstr;
    std::string srewardstr;  // of the season, one for each stage
    int lastsdays = 0;
    int outdatedid = 0;
    std::string spineurl;

    std::vector<std::string> GetNoramlRewardList() const;
    std::vector<std::string> GetSeasonRewardList() const;
    // The season's reward for now comes first, if there is one.
    std::vector<std::string> GetRewardList() const;

    RECORD(HourLimiInfo, sortId, itemId, rewardstr, srewardstr, lastsdays, outdatedid, spineurl);
};
