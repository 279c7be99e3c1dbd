#pragma once

#include "engine/core/Strings.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/Trail.h"
#include "game/ui/Guide.h"

struct ItemInfo;

struct BeastPrinceData {
    int64_t openTime = 0;
    int flowerScore = 0;
    std::vector<int> getRewardList;
    int tasknum = 0;         // wishes so far
    int taskNeeedId = 0;     // what the beast wishes for,
    int taskExchangeId = 0;  // and what he gives for that
    bool taskopen = false;   // the player was told that the wish can be fulfilled,
    bool firstOpen = false;  // and was shown how
    bool exchangIsOpen = false;  // a light was made,
    bool yunIsopen = false;      // and the cloud over their counter has gone
    int candlenum = 0;
    std::vector<std::string> rewardIds;  // steps that were taken
    bool princeComplete = false;         // the spell is broken
    int finalyRewardId = 0;              // what waits behind the last room: an avatar frame, or an item
    RECORD(BeastPrinceData, openTime, flowerScore, getRewardList, tasknum, taskNeeedId, taskExchangeId, taskopen, firstOpen,
           exchangIsOpen, yunIsopen, candlenum, rewardIds, princeComplete, finalyRewardId);
};

// Three days with a prince under a spell. What his castle gives is merged for points, and lamps light the way through it, step
// by step. He swaps what he wishes for, and whoever merges him to the end breaks the spell.
class BeastPrinceEvent : public TrackEvent<BeastPrinceData, &BeastPrinceData::flowerScore>, public Trail {
public:
    static constexpr int kId = TimedEvent::kPrince, kFrame = 10;
    static constexpr const char *kCastle = "10110", *kLamp = "10122", *kPrince = "10139";

    static BeastPrinceEvent& Instance();
    BeastPrinceEvent();

    std::vector<Gift> OwnGifts() const override;
    bool HasReward() const override;

    std::vector<Rec<TrailStep>> Steps() const override;
    std::string Ticket() const override { return kLamp; }
    Words Speaks() const override { return {.gift = 677, .yours = 678}; }
    void Find() override;
    bool IsWalkable() const override { return IsOpen(); }
    std::string GoalPicture() const;
    // What the first light of a player's life leads to, step by step
    enum GuideStep { TakeLight, FindCastle, SeeCounter, LightRoom, TakeGift, SeeGoal };
    static Guide& FirstLight();

    // His wishes
    int Held() const;
    void FindWished();
    bool Swap();
    // Tells the player, once for each wish, that it can be fulfilled.
    void UpdateTaskComplete();
    // Something that is shown once in a run
    bool IsNew(bool BeastPrinceData::*seen);

protected:
    void Prepare(const ActivityServerInfo&) override;
    void BoardStands() override;
    void LeadIn() override;

    Fields Walk() const override { return {run->candlenum, run->rewardIds}; }
    void SaveTrail() override { SaveTrack(); }
    std::vector<ItemReawrdInfo> Arrive() override;
    std::vector<ItemReawrdInfo> Left() const override { return {{ToInt(Ticket()), Tickets()}}; }

private:
    void ChooseGoal();
    // A damaged run has a goal and a wish again.
    void Mend();
    void FreshBeastExchangeTask();
    void Came(const ItemInfo& info, Object& item);
};
