#pragma once

#include "game/calendar/EventState.h"
#include "game/calendar/GiftTrack.h"

// A floor of the cave, and what one may choose there
struct PotholingLevelInfo {
    int id = 0;
    int needJf = 0;  // to get there from the floor above
    std::string reward1, reward2, reward3, reward4, reward5;  // "1720,1"
    std::string rewardSea, rewardSeaNum;  // and for each stage of the season: "1740,2404,…", and how many
    RECORD(PotholingLevelInfo, id, needJf, reward1, reward2, reward3, reward4, reward5, rewardSea, rewardSeaNum);
};

// What he asks for. Several rows may share a step; one of them is drawn.
struct PotholingTaskInfo {
    int index = 0;
    int taskId = 0;
    std::string need;         // "12711,2;12712,1"
    std::string rewardItems;  // one of these is what he gives for it,
    std::string weight;       // some more often than others
    RECORD(PotholingTaskInfo, index, taskId, need, rewardItems, weight);
};

struct PotholingData {
    int64_t openTime = 0;
    int rewardLevel = 0;  // floors that were reached
    int jifenSum = 0;     // towards the next
    std::vector<int> getRewardList;
    Rec<PotholingTaskInfo> curTask;
    std::vector<std::string> chosedList;  // on each floor
    bool isOpenDlg = false;               // the player was told that he can be given what he asks for
    RECORD(PotholingData, openTime, rewardLevel, jifenSum, getRewardList, curTask, chosedList, isOpenDlg);
};

// A dwarf wants to go down into a cave, and needs rope, a lamp and a sofa for it. Each thing lets him down a little. On every
// floor the player chooses a gift; who reaches the fourth is down.
class PotholingEvent : public EventOf<PotholingData>, public HasGifts {
public:
    static constexpr int kId = 64, kFloors = 5;
    static constexpr const char *kHole = "12701", *kThings = "278";

    static PotholingEvent& Instance();
    PotholingEvent();

    bool HasReward() const override;
    bool Calls() const override { return HasReward() || IsEnoughCurTask(); }
    std::pair<int, int> Goal() const override;
    std::vector<NextGift> AllGifts() const override;

    // What he asks for
    std::vector<ItemReawrdInfo> Needs() const;
    std::vector<std::string> MayGive() const;
    bool IsEnoughCurTask() const;
    bool GetItemIsNeed(const std::string& itemId) const;
    bool HandIn();
    void Find();

    // Floors, from 0 on
    RewardCell::State StateOf(int floor) const;
    // Those that are reached, and how far he hangs below the last
    float Depth() const;
    std::vector<ItemReawrdInfo> Choices(int floor) const;
    ItemReawrdInfo Chosen(int floor) const;
    // Something else than what the floor offers first
    bool HasChosen(int floor) const;
    void Choose(int floor, const ItemReawrdInfo& gift);
    // Notes that it is taken; who calls hands it over.
    void Take(int floor);

protected:
    void Prepare(const ActivityServerInfo&) override;
    void LeadIn() override;
    void BoardStands() override;
    void FollowTables() override;
    void PayRest() override;

private:
    void Mend();
    void SetCurTask();
    void AddJifen();
    void Look();
    void Changed();
};
