#pragma once

#include <string>
#include <vector>

#include "game/core/Saved.h"
#include "game/core/rows/HourLimiInfo.h"

// What an item that gives one reward a day remembers: the day's reward, until somebody takes it.
struct LimitItemInfo {
    std::string localpos;
    int itemId = 0;
    int changTimes = 0;     // rewards taken
    int64_t startTime = 0;  // of the day
    std::string changeId;   // chosen, and not taken yet
    Rec<HourLimiInfo> hourLimiInfo;
    RECORD(LimitItemInfo, localpos, itemId, changTimes, startTime, changeId, hourLimiInfo);

    // Seconds until the next reward; less than none when it is due.
    int64_t GetLeftTime();
    void GetChangeId(const Rec<HourLimiInfo>& row);
    void ResetLimitInfo();
};

// All of them on the main map.
class LimitItemModel {
public:
    static LimitItemModel& Instance();

    Saved<std::vector<Rec<LimitItemInfo>>> limitItemInfos{"limitItemInfos", WhenMissing::CreateEmpty, {71, "limitItemInfos"}};

    // That of an item on a cell, made when there is none.
    Rec<LimitItemInfo> GetLimitInfo(const std::string& localpos, int itemId);
    void RemoveLimitInfo(const Rec<LimitItemInfo>& info);
};
