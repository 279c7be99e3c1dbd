#pragma once

#include "engine/data/Record.h"

// A stage of the season, its items and its free and paid rewards.
struct SeasonRewardInfo {
    int stateId = 0;
    std::string icon;
    int type = 0;
    std::vector<std::string> rewardList;
    int titleId = 0;
    int descId = 0;
    int desc2Id = 0;
    std::vector<std::string> itemList;
    std::string boxId;
    std::string freeReward;
    std::string dailyPay;
    std::string freeRewards;
    std::string payRewards;

    RECORD(SeasonRewardInfo, stateId, icon, type, rewardList, titleId, descId, desc2Id, itemList, boxId, freeReward,
           dailyPay, freeRewards, payRewards);
};
