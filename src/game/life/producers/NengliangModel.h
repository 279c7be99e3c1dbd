#pragma once

#include <vector>

#include "game/core/Saved.h"
#include "game/core/rows/NengliangInfo.h"

// What the energy shop has sold since its day began.
struct NengliangStateInfo {
    int64_t freshTime = 0;
    std::vector<Rec<NengliangInfo>> m_nengliangList;

    RECORD(NengliangStateInfo, freshTime, m_nengliangList);
};

// The energy shop's packs. They come from the table once; after that the saved ones are the shop's. Each can be bought so
// many times in a day, which begins at the hour at which the shop was opened first.
class NengliangModel {
public:
    static NengliangModel& Instance();

    Saved<Rec<NengliangStateInfo>> m_nlStateInfo{
        "NengliangStateInfo", WhenMissing::CreateEmpty, {40, "nlStateInfo", "", WhenAbsent::Clear}};

    void initInfoList();
    // Seconds until there is more. A day that is over ends here: true when the packs are new.
    int64_t DayLeft() const;
    bool EndDay();
    // Gives the energy of a pack that is paid for. False when there is none left.
    bool Buy(NengliangInfo& pack);
};
