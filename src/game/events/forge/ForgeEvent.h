#pragma once

#include "game/calendar/GiftTrack.h"

// A wish of the smith. Several rows may share a step; one of them is drawn.
struct ForgeTaskInfo {
    int index = 0;
    int taskId = 0;
    std::string need;        // "10712,2;10711,3"
    int rewardJf = 0;
    std::string rewardItem;  // what he forges for it: "10721,10724"
    RECORD(ForgeTaskInfo, index, taskId, need, rewardJf, rewardItem);
};

struct ForgeInfo {
    int64_t openTime = 0;
    int jifenSum = 0;
    std::vector<int> getRewardList;
    Rec<ForgeTaskInfo> curTask;
    std::vector<std::string> kuangDropList;  // forged, but not put down yet
    bool isOpenDlg = false;
    bool isShowkKuangJt = false;
    RECORD(ForgeInfo, openTime, jifenSum, getRewardList, curTask, kuangDropList, isOpenDlg, isShowkKuangJt);
};

// A smith comes to the land for a day. What his smithy gives is merged and brought to him, as he wishes; for that he forges
// things that can be worked off, and points bring gifts.
class ForgeEvent : public TrackEvent<ForgeInfo> {
public:
    static constexpr int kFirstWork = 3690;  // a story
    static constexpr int kId = 44;
    static constexpr const char *kSmithy = "10710", *kMetal = "202";

    static ForgeEvent& Instance();
    ForgeEvent();

    std::vector<Gift> OwnGifts() const override;
    // He can be given what he asks for; gifts show in the dialog.
    bool Calls() const override { return IsOpen() && IsEnoughCurTask(); }
    std::vector<ItemReawrdInfo> Needs() const;
    std::vector<std::string> Forges() const;
    bool IsEnoughCurTask() const;
    bool GetForgeItemIsNeed(int itemId) const;
    // Takes what he wished for. False when something is missing.
    bool HandIn();
    // What he has forged first waits until he has told how he works.
    bool HasToTell() const;
    // Puts down what he has forged, as much as there is room for.
    void DropKuang();
    void Find();

protected:
    void Prepare(const ActivityServerInfo&) override { SetForgeCurTask(); }
    void LeadIn() override;
    void BoardStands() override;
    void Ending() override;

private:
    void SetForgeCurTask();
    void Look();
};
