#pragma once

#include <string>
#include <vector>

#include "game/core/ItemReawrdInfo.h"

struct LotteryDrawQuanInfo {
    int index = 0;
    int id = 0;                       // the set that it can be; several rows take turns by chance
    std::string rewardList, numList;  // what hangs below nine lanterns
    RECORD(LotteryDrawQuanInfo, index, id, rewardList, numList);
};

// Nine lanterns on three strings, without a screen. Chance frees one after another; the big one in their middle waits until
// most have flown. After the last one there are nine new ones.
class Lanterns {
public:
    static constexpr int kCount = 9, kBig = 4;
    struct Fields {
        int& set;  // its number
        LotteryDrawQuanInfo& row;
        std::vector<int>& left;  // those that still hang
        const int& route;        // 0 the rabbit's night, 1 the dragon's
    };
    explicit Lanterns(Fields run) : m_run(run) {}

    void HangNew();
    // Gives which one flies. New ones are for the caller to hang.
    int Free();
    ItemReawrdInfo PrizeOf(int lantern) const;
    // Some still hang, each of them once and with its prize.
    bool IsWhole() const;

private:
    Fields m_run;
};
