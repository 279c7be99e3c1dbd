#pragma once

#include "game/calendar/GiftTrack.h"

class BaseItem;

struct FishInfo {
    int64_t openTime = 0;
    int jifenSum = 0;
    std::vector<int> getRewardList;
    bool isOver = false;
    std::vector<int> fishNum{0, 0, 0};  // caught, of each kind
    bool fishGanGuid = false;           // the player has seen what a rod is for
    bool rateFishKGuid = false;         // and what a net gives
    void AfterLoad() { fishNum.resize(3); }
    RECORD(FishInfo, openTime, jifenSum, getRewardList, isOver, fishNum, fishGanGuid, rateFishKGuid);
};

// A day on the lake. What lies at the fishing spot is merged to rods; the fisher takes all of them at once and comes back with
// fish, and those are points. Nets give big rods.
class FishEvent : public GoalEvent<FishInfo> {
public:
    static constexpr int kId = 36, kKinds = 3;
    static constexpr const char *kSpot = "10310", *kRod = "10315", *kBigRod = "10325", *kNet = "10334";

    static FishEvent& Instance();
    FishEvent();

    std::vector<Gift> OwnGifts() const override;
    void Find();
    // Those on the map that are ready to be used
    static std::vector<Object*> Rods();
    // In points
    static int Worth(const std::vector<int>& fish);
    // All rods on the map go to the fisher, and what he catches counts.
    void Cast(BaseItem& tapped);

protected:
    // Not before the last catch has been seen
    bool IsDone() const override { return run && Points() >= Gifts().back().needed && !m_catch; }
    void BoardStands() override;
    void LeadIn() override;

private:
    void Caught(const std::string& rod, std::vector<int>& fish);

    Ref<Object> m_catch;  // the panel that shows what the fisher brings
};
