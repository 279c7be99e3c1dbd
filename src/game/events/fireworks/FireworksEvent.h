#pragma once

#include "game/calendar/GiftTrack.h"

struct FireworksInfo {
    int64_t openTime = 0;
    int jifenSum = 0;
    std::vector<int> getRewardList;
    int caiJiItemId = 0;
    RECORD(FireworksInfo, openTime, jifenSum, getRewardList, caiJiItemId);
};

// A stand on the map gives rockets, and a better stand follows when one is used up. Merged rockets are launched at the
// end: each brings a hundred points and leaves a surprise.
class FireworksEvent : public TrackEvent<FireworksInfo> {
public:
    static constexpr int kId = 29, kFirstStand = 2280, kLastStand = 2284;
    static constexpr const char *kStands = "62", *kRockets = "63", *kBest = "2279";

    static FireworksEvent& Instance();
    FireworksEvent();

    std::vector<Gift> OwnGifts() const override;
    void Find();

protected:
    void Prepare(const ActivityServerInfo&) override;
    void BoardStands() override;
    void LeadIn() override;

private:
    void ChangeCaijiItem();
};
