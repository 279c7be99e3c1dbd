#pragma once

#include "game/calendar/GiftTrack.h"

struct TiLiActivityInfo {
    int activityId = 0;  // 27 for two days, 28 for one
    int64_t openTime = 0;
    int lastTime = 0;
    int costTiLiScore = 0;
    std::vector<int> getRewardList;
    RECORD(TiLiActivityInfo, activityId, openTime, lastTime, costTiLiScore, getRewardList);
};

// A gift for stamina that was spent
struct TiLiConfigInfo {
    enum Kind { Sun = 1, Items = 2 };

    int id = 0;
    int needTiLi = 0;
    int rewardType = Items;
    std::vector<std::string> rewardList;  // for each stage of the season: minutes of a sun, or items with their numbers
    int activityId = 0;
    RECORD(TiLiConfigInfo, id, needTiLi, rewardType, rewardList, activityId);
};

// All stamina that is spent on the main map brings gifts. Some of them are stamina suns.
class TiLiActivity : public TrackEvent<TiLiActivityInfo, &TiLiActivityInfo::costTiLiScore> {
public:
    static constexpr int kTwoDays = 27, kOneDay = 28;

    static TiLiActivity& Instance();
    TiLiActivity();

    std::vector<Gift> OwnGifts() const override;
    void Take(const Gift& gift) override;
    bool ShowsButton() const override { return IsOpen() && !AllTaken(); }

protected:
    int TrackOf() const override { return run && run->activityId == kOneDay ? kOneDay : kTwoDays; }
    int64_t Length() const override;
    int64_t WindowOf(int id) const override;
    void Prepare(const ActivityServerInfo& entry) override;
};
