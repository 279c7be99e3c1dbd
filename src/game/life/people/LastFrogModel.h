#pragma once

#include <string>
#include <vector>

#include "game/core/Saved.h"
#include "game/core/rows/SpecialOrderInfo.h"

// What an enchanted frog or snail remembers: the meal of the day, until somebody takes it.
struct LastFrogInfo {
    static constexpr int most = 7;  // meals in its life

    std::string itemId;
    std::string localPos;
    int64_t startTime = 0;  // of the day
    int changTimes = 0;     // meals taken
    std::string changeId;   // chosen, and not taken yet
    RECORD(LastFrogInfo, itemId, localPos, startTime, changTimes, changeId);

    // Seconds until the next meal; less than none when it is due.
    int64_t GetLeftTime();
    bool IsSpent() const { return changTimes >= most; }
    // The day's meal, chosen when it is first asked for.
    const std::string& GetChangeId();
    // It is taken: the next day begins.
    void UpdateInfo();
};

// All of them on the main map.
class LastFrogModel {
public:
    static LastFrogModel& Instance();

    Saved<std::vector<Rec<LastFrogInfo>>> lastFrogList{"lastfroginfo", WhenMissing::CreateEmpty, {61, "lastFrogList"}};

    // That of a frog on a cell. A new one has its first meal ready.
    Rec<LastFrogInfo> GetLastFrogInfo(const std::string& itemId, const std::string& localPos);
    void RemoveLastFrogInfo(const Rec<LastFrogInfo>& info);

    // What a frog or a snail may turn into: the frog never makes the finest meal, the snail never the plainest.
    static std::vector<Rec<SpecialOrderInfo>> MealsOf(const std::string& itemId);
};
