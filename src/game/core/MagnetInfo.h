#pragma once

#include "engine/data/Record.h"
#include "game/core/EventManager.h"

// The magnet of a map, which gathers equal items: free once an hour, or usable all through a paid period. Times are
// Unix seconds.
class MagnetInfo {
public:
    bool isfree = false;
    int payduration = 0;    // length of the last paid period
    int64_t buyime = 0;     // and its start
    int64_t useTime = 0;
    int64_t preautotime = 0;  // the last time it was offered by itself
    int type = 0;         // 1 main map, 2 zoo
    RECORD(MagnetInfo, isfree, payduration, buyime, useTime, preautotime, type);
    static constexpr int kUnsaved = 1;

    // The free use is spent.
    DelegateEvent OnUseFreeTime;

    void UseMagnet();
    // Seconds until it is free again; 0 while it is usable.
    int GetCDTime();
    bool AutoPopBuyPanel();
    void PayForSenvenDay(int time);
    int GetUseState() { return isfree || GetLeftDuration() > 0; }
    // Seconds of the paid period left.
    int GetLeftDuration();
    void SaveMagnetData();
};
