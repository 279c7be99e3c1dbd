#pragma once

#include "game/calendar/GiftTrack.h"

struct ItemInfo;

// A costume that the party is about.
struct DressActivityInfo {
    int dressId = 0;
    int caiJiItemId = 0;  // the wardrobe that its cloth comes from
    int roleId = 0;       // who will wear it
    int dressInfoId = 0;  // as the player's costumes know it
    RECORD(DressActivityInfo, dressId, caiJiItemId, roleId, dressInfoId);
};

struct DressTaskInfo {
    int taskIndex = 0;  // which one of a run it can be
    std::string need;   // "1,3;2,1": three of the first step of the costume's family, and one of the second
    int rewardScore = 0;
    std::string reward;  // "2078,10"
    bool canGetReward = false;  // the player was told that it can be done
    RECORD(DressTaskInfo, taskIndex, need, rewardScore, reward, canGetReward);
};

struct DressOpenTimesInfo {
    int dressId = 0;
    int openTimes = 0;
    int guidstate = 0;  // how far the player was led to whoever will wear it
    RECORD(DressOpenTimesInfo, dressId, openTimes, guidstate);
};

struct DressStateInfo {
    int dressId = 0;
    int64_t openTime = 0;
    int costTiLi = 0;  // its points
    int openTaskTimes = 0;
    std::vector<int> hasRewardList;
    std::vector<Rec<DressTaskInfo>> taskInfoList;
    // Of two packs one is on sale, later the other
    std::string selltype;
    int64_t sellTime = 0;
    std::string isOpenPay;  // which of them came first, then "over"
    RECORD(DressStateInfo, dressId, openTime, costTiLi, openTaskTimes, hasRewardList, taskInfoList, selltype, sellTime, isOpenPay);
};

struct DressInfo {
    std::vector<Rec<DressOpenTimesInfo>> m_openTimes;  // how often each costume had its turn
    Rec<DressStateInfo> dressStateInfo;                // the run
    RECORD(DressInfo, m_openTimes, dressStateInfo);
};

// Four days in which a tailor lends his wardrobe. Its cloth is merged to what his errands ask for; they bring points, and the
// last gift is a costume for one of the friends. Seven costumes take turns until all are won.
class DressEvent : public TimedEvent, public GiftTrack {
public:
    static constexpr int kId = 151;
    static constexpr const char *kCloth = "60", *kWardrobes = "61";

    static DressEvent& Instance();
    DressEvent();

    std::vector<Gift> OwnGifts() const override;
    int Points() const override { return Run() ? Run()->costTiLi : 0; }
    bool HasReward() const override;
    std::pair<int, int> Goal() const override { return {Points(), Next()}; }

    const DressActivityInfo& Costume() const;  // of the run
    const std::vector<Rec<DressTaskInfo>>& Errands() const { return Run()->taskInfoList; }
    std::vector<ItemReawrdInfo> Needs(const DressTaskInfo& errand) const;
    int ClothOf(int step) const;  // of the run's family, from 1 on
    bool CanDo(const DressTaskInfo& errand) const;
    // Takes what it asks for. False when something is missing. What it pays is for the caller to hand over.
    bool Do(Rec<DressTaskInfo> errand);
    void Find();
    void AddPoints(int points) override;
    const Rec<DressStateInfo>& Run() const { return info->dressStateInfo; }

    Saved<Rec<DressInfo>> info{"dressInfo", WhenMissing::CreateEmpty, {38, "dressInfo"}};

protected:
    int64_t OpenTime() const override { return HasCostume() ? Run()->openTime : 0; }
    void MoveStart(int64_t now) override {
        Run()->openTime = now;
        SaveTrack();
    }
    void Begin(int64_t start, const ActivityServerInfo& entry) override;
    void LeadIn() override;
    void BoardStands() override;
    void FollowTables() override {
        if (HasCostume())
            GiftTrack::FollowTables(Run()->costTiLi);
    }
    void PayRest() override { PayAll(); }
    void Ending() override;
    void Forget() override;
    int TrackOf() const override { return kId; }
    std::vector<int>& Taken() const override { return Run()->hasRewardList; }
    void SaveTrack() override;

private:
    bool HasCostume() const { return Run() && Run()->dressId; }
    void UpdateTask();
    void RandomTaskInfo();
    void CheckTaskState();
    bool IsNeeded(const ItemInfo& item) const;
};
