#pragma once

#include "game/calendar/TimedEvent.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/events/recycle/RecycleData.h"
#include "game/ui/RewardCell.h"

// The tidy-up week, from Tuesday to Sunday, for those who can build two statues. Every day brings three errands: things of
// the statues' families are traded for boxes, stamina and points, and points bring gifts. It stays away for a while from
// players who let it pass.
class RecycleDataCtl : public EventOf<RecycleData> {
public:
    static constexpr int kSlots = 3;

    static RecycleDataCtl& Instance();
    RecycleDataCtl();

    // Errands, by slot
    Rec<RecycleTask>& TaskOf(int slot) const;
    std::vector<ItemReawrdInfo> NeedsOf(int slot) const;
    std::vector<ItemReawrdInfo> RewardsOf(int slot) const;
    int PointsOf(int slot) const;
    bool IsOffered(int slot) const { return IsOpen() && !TaskOf(slot)->completesate; }
    bool CanTrade(int slot) const;
    // Takes the things from the board and counts the points. Who calls hands over the rewards.
    bool Trade(int slot);
    // Gems buy one that can be traded at once, as long as there is one.
    bool HasAnother(int slot) const;
    int PriceOfAnother(int slot) const;
    void DrawAnother(int slot);
    int Traded() const;
    // New errands come on the next day, too.
    bool BringsMore() const;
    // Something on the board that an errand asks for
    bool ItemIsNeed(int itemId) const;

    // Gifts for points
    static const std::vector<Rec<RecycleReward>>& GetRecycleRewards();
    static ItemReawrdInfo GiftOf(const RecycleReward& row);
    RewardCell::State StateOf(const RecycleReward& row) const;
    void Claim(const RecycleReward& row);
    bool HasReward() const override;

    // The first slot of those that can be traded for the first time; -1 for none. One look at the page tells of all of them.
    int News();
    void Invite();

    Saved<Rec<RecycleOpenParameters>> parameters{"recycleopenparameter", WhenMissing::CreateEmpty, {138, "recycleOpenParameters"}};

protected:
    void Prepare(const ActivityServerInfo&) override;
    void PayRest() override;
    void Forget() override;

private:
    bool MayBegin();
    bool IsCanOpen() const;
    void FreshStatueLine();
    static std::vector<Rec<RecycleConfig>> ErrandsFor(int slot);
    std::vector<Rec<RecycleConfig>> DoableFor(int slot) const;
    std::vector<ItemReawrdInfo> NeedsOf(const RecycleConfig& row) const;
    ItemReawrdInfo Decode(const std::string& need) const;
    void Changed();
};
