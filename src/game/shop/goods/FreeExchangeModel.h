#pragma once

#include <algorithm>
#include <vector>

#include "game/core/Saved.h"
#include "game/core/rows/FreeExchangeInfo.h"

struct FreeExchangeStateInfo {
    std::vector<Rec<FreeExchangeInfo>> m_freeExchangeList;
    int64_t adTime = 0;      // when the last video was watched
    int64_t changeTime = 0;  // when these offers came
    int coinNum = 0;
    int isCanWatch = 0;
    RECORD(FreeExchangeStateInfo, m_freeExchangeList, adTime, changeTime, coinNum, isCanWatch);
};

// Six things to swap for film coins, which only videos give. They change every six hours, whatever was bought; the coins stay.
class FreeExchangeModel {
public:
    static constexpr int kPeriod = 6 * 3600, kCoinsEach = 10;
    static FreeExchangeModel& Instance();

    Saved<Rec<FreeExchangeStateInfo>> m_freeStateInfo{
        "FreeExchangeStateInfo", WhenMissing::CreateEmpty, {7, "freeExchangState", "", WhenAbsent::Clear}};

    // New offers when the time of the old ones is over. True when there are.
    bool FreshList();
    bool CanWatch();
    // New offers bring the next video, too.
    int64_t NextVideo() const { return std::min(m_freeStateInfo->adTime, m_freeStateInfo->changeTime) + kPeriod; }
    void Watched();
    // False when it was bought already, or the coins don't suffice.
    bool Buy(FreeExchangeInfo& offer);

private:
    void Draw();
};
