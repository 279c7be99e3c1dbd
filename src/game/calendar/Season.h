#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "game/core/ActivityServerInfo.h"
#include "game/core/SaveSlot.h"

struct ItemInfo;

struct SeasonInfo {
    int64_t startTime = 0;
    int stage = 0;               // from 1; 0 before the first one, or without any
    std::vector<int> stageList;  // how many days each lasts
    int stageLeftTime = 0;       // seconds
    int cycleDay = 0;            // days until they begin anew
    std::vector<int> openSeasonIds;             // stages that the player has seen
    std::vector<std::string> seasonRewardList;  // the season's things that they have made
    std::vector<int> getFreeRewardList, getVipRewardList;
    int isBuyQuan = 0;
    int getDailyTime = 0;
    RECORD(SeasonInfo, startTime, stage, stageList, stageLeftTime, cycleDay, openSeasonIds, seasonRewardList, getFreeRewardList,
           getVipRewardList, isBuyQuan, getDailyTime);

    // What the calendar says for now. The last stage is followed by the first one again.
    void SetSeasonInfo(const ActivityServerInfo& entry);
};

// The seasons of the year: gifts and chests everywhere belong to the one that it is.
class Season : public Living {
public:
    static constexpr int kId = 201, kFamilies = 40;  // the things of stage 1 are family 41

    static Season& Instance();
    Season();
    // Something was made. What belongs to the season counts once.
    void AddSeasonReward(const ItemInfo& item);

    Saved<Rec<SeasonInfo>> seasonInfo{"SaveSeasonInfo", WhenMissing::CreateEmpty, {33, "seasonInfo", "", WhenAbsent::Clear}};

private:
    void EachSecond();
};
