#pragma once

#include <vector>

#include "game/core/Saved.h"

struct OneAddOnePayData {
    int64_t openTime = 0;
    int64_t showTime = 0;  // when it was last brought up
    bool isBuy = false;
    std::vector<int> getRewardList;  // the parts that are taken: 0 what is sold, 1 the gift
    RECORD(OneAddOnePayData, openTime, showTime, isBuy, getRewardList);

    bool Has(int part) const;
};

// Stamina and gems for the main land, and with them as much for the islands as a gift. It comes up for a few hours while
// a player clears an island, and again on another day as long as nobody has bought it.
class OneAddOnePayDataCtl {
public:
    static OneAddOnePayDataCtl& Instance();
    // Something is felled on an island.
    void UpdateOneAddOnePayIsOpen();
    // 0 while it can't be seen.
    int64_t EndOfOffer() const;
    void Take(int part);
    // When a run is over its buyer gets the gift also if they forgot it.
    void EndRun();

    Saved<Rec<OneAddOnePayData>> run{"oneaddonepaydata", WhenMissing::Skip, {91, "oneAddOnePayData"}};
};
