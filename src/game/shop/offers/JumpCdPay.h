#pragma once

#include <cstdint>

#include "game/core/Saved.h"

struct JumpCdPayData {
    int level = 0;  // which of the passes, from 1
    int64_t openTime = 0;
    bool isBuy = true;  // the first offer follows on nothing, as others do on a pass that has run out
    int64_t buyTime = 0;
    int64_t leftBefore = 0;  // seconds that another pass still had then
    RECORD(JumpCdPayData, level, openTime, isBuy, buyTime, leftBefore);
};

// A pass that spares its owner every video: for a day, then for a week, then for a month. It is offered for three days, first
// in place of a video that the player asks for.
class JumpCdPayDataCtl {
public:
    static JumpCdPayDataCtl& Instance();
    // What a video is told: 2 a pass runs, 1 now one is offered.
    int JumpCdPayIsBuy();
    void Bought(int level);
    // Of the pass or of its offer; 0 when there is none
    int64_t End(bool bought);

    Saved<Rec<JumpCdPayData>> run{"jumpcdpaydata", WhenMissing::Skip, {88, "jumpCdPayData"}};

private:
    int64_t GetLeftTime();  // below 0 when it is over for so long
    void OpenJumpCdPay();
};
