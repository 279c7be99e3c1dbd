#pragma once

#include "game/calendar/ButtonCount.h"
#include "game/calendar/MergeChain.h"
#include "game/calendar/PassTrack.h"
#include "game/events/lanterns/Lanterns.h"

struct LotteryDrawRewardInfo {
    int index = 0;
    int reward = 0;  // tickets that were used
    std::vector<std::string> rewardList;
    RECORD(LotteryDrawRewardInfo, index, reward, rewardList);
};

struct LotteryDrawData {
    int64_t openTime = 0;
    bool isBuy = false;
    int quanNum = 0;   // tickets
    int usedQuan = 0;  // and those that were used
    std::vector<std::string> roleList;
    int jifenSum = 0;
    int rewardLevel = 0;
    std::vector<int> freeReward, vipReward;
    int level = 0;  // which nine lanterns these are
    Rec<LotteryDrawQuanInfo> quanInfo = std::make_shared<LotteryDrawQuanInfo>();
    std::vector<int> rewardPool;     // lanterns that still hang
    std::vector<int> getRewardList;  // flowers at which the swan has stopped, by their tickets
    int curXianlu = 0;               // whose night it is
    RECORD(LotteryDrawData, openTime, isBuy, quanNum, usedQuan, roleList, jifenSum, rewardLevel, freeReward, vipReward, level,
           quanInfo, rewardPool, getRewardList, curXianlu);

    PassTrack::Fields Track() { return {jifenSum, rewardLevel, freeReward, &vipReward, &isBuy}; }
};

// One night on the lake. Bamboo is merged to lanterns with tickets inside; each ticket frees one of nine lanterns, with what
// hangs below it, and moves a swan past nine flowers. What is merged of the night's own tale brings points for a track.
class LotteryDrawEvent : public PassEvent<LotteryDrawData>, public ButtonCount {
public:
    static constexpr int kId = 57, kTicket = 12515;
    static constexpr const char *kStall = "12501", *kStalls = "269", *kWishes = "270", *kLantern = "12514";

    static LotteryDrawEvent& Instance();
    LotteryDrawEvent();

    const std::vector<Rec<PassLevel>>& Levels() const override;
    bool Calls() const override { return HasReward() || (run && run->quanNum > 0); }
    int Counted() override { return run ? run->quanNum : 0; }
    const MergeChain rabbit{*this, &LotteryDrawData::roleList, {.first = {12521}, .icon = "lotteryDrawIcon",
                                                                .pays = [this] { return !AllPassed(); }}};
    const MergeChain dragon{*this, &LotteryDrawData::roleList, {.first = {12531}, .icon = "lotteryDrawIcon",
                                                                .pays = [this] { return !AllPassed(); }}};

    Lanterns Hanging() const { return Lanterns({run->level, *run->quanInfo, run->rewardPool, run->curXianlu}); }
    void AddQuanNum(int tickets);
    struct Drawn {
        int lantern = -1;
        std::vector<ItemReawrdInfo> prize;  // is the player's already,
        std::vector<ItemReawrdInfo> flower;  // and so is what the swan has found
    };
    Drawn Draw();

    static const std::vector<Rec<LotteryDrawRewardInfo>>& Flowers();
    void Find();  // for who has closed the page

protected:
    void Prepare(const ActivityServerInfo&) override;
    void BoardStands() override;
    void LeadIn() override;
    void Ending() override;
    std::vector<ItemReawrdInfo> Left() const override { return {{kTicket, run->quanNum}}; }

private:
    // Damaged lanterns are hung anew.
    void Mend();
    static int ChooseRoute();
    std::vector<ItemReawrdInfo> Swim();
};
