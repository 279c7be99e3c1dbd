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
    useTime = int(Clock::Now());
    SaveMagnetData();
    OnUseFreeTime.Handle({});
}

int MagnetInfo::GetCDTime() {
    if (GetUseState())
        return 0;
    useTime = std::min(useTime, int(Clock::Now()));  // the device's clock may have been put back
    int left = int(std::max(useTime, buyime + payduration) + kPause - Clock::Now());
    if (left > 0)
        return left;
    isfree = true;
    SaveMagnetData();
    return 0;
}

bool MagnetInfo::AutoPopBuyPanel() {
    if (!isfree || preautotime + kOfferPause >= Clock::Now())
        return false;
    preautotime = int(Clock::Now());
    SaveMagnetData();
    return true;
}

void MagnetInfo::PayForSenvenDay(int time) {
    payduration = time;
    buyime = int(Clock::Now());
    isfree = false;
    SaveMagnetData();
}

int MagnetInfo::GetLeftDuration() const { return std::max(0, int(buyime + int64_t(payduration) - Clock::Now())); }

void MagnetInfo::SaveMagnetData() {
    if (type == 1)
        GameData::Instance().magnetInfo.Save();
    else
        Hooks::saveZooMagnet();
}
