/*
 * Switches the magnet between its free use, the hourly wait and a paid period, and saves after
 * each change. The wait isn't timed in the background: GetCDTime has to be asked for the free use
 * to return.
 */
#include "game/core/MagnetInfo.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"

constexpr int kPause = 3600;
constexpr int kOfferPause = 3 * 86400;

void MagnetInfo::UseMagnet() {
    if (GetLeftDuration() > 0)
        return;
    isfree = false;
    useTime = Clock::Now();
    SaveMagnetData();
    OnUseFreeTime.Handle({});
}

int MagnetInfo::GetCDTime() {
    if (GetUseState())
        return 0;
    // The smaller value counts from whichever came later, the last use or the end of the paid
    // period. Used 5000 seconds ago and paid until 600 seconds ago gives 600, so 3000 are left.
    int64_t since = std::min(Clock::Since(useTime), Clock::Since(buyime) - payduration);
    if (since < kPause)
        return int(kPause - since);
    isfree = true;
    SaveMagnetData();
    return 0;
}

bool MagnetInfo::AutoPopBuyPanel() {
    if (!isfree || Clock::Since(preautotime) <= kOfferPause)
        return false;
    preautotime = Clock::Now();
    SaveMagnetData();
    return true;
}

void MagnetInfo::PayForSenvenDay(int time) {
    payduration = time;
    buyime = Clock::Now();
    isfree = false;
    SaveMagnetData();
}

int MagnetInfo::GetLeftDuration() { return int(std::max<int64_t>(0, payduration - Clock::Since(buyime))); }

void MagnetInfo::SaveMagnetData() {
    if (type == 1)
        GameData::Instance().magnetInfo.Save();
    else
        Hooks::saveZooMagnet();
}
