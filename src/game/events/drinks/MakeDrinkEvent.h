#pragma once

#include "game/calendar/FruitTrees.h"
#include "game/calendar/GiftTrack.h"

struct ItemInfo;

// What a guest wants to drink. Several rows may share a number; one of them is drawn.
struct MakeDrinkTaskInfo {
    int index = 0;
    int orderId = 0;
    std::string orderIcon, orderHead;
    std::string need;        // "10613,2;10625,4"
    int rewardJf = 0;
    std::string rewardItem;  // "2091,1"
    RECORD(MakeDrinkTaskInfo, index, orderId, orderIcon, orderHead, need, rewardJf, rewardItem);
};

struct MakeDrinkInfo {
    int64_t openTime = 0;
    int jifenSum = 0;
    std::vector<int> getRewardList;
    std::vector<int> yuanliao;  // as many as there are kinds; those that lie on the map aren't counted here
    std::vector<Rec<MakeDrinkTaskInfo>> drinklist;
    int orderId = 0;
    bool isFree = false;        // the first drink, which was a gift, is made
    bool isJumpAni = false;
    std::vector<std::string> cakeDropList;  // baked, but not put down yet
    bool isShowJt = false;      // the grand cake was made
    bool isGetSpecialReward = false;
    RECORD(MakeDrinkInfo, openTime, jifenSum, getRewardList, yuanliao, drinklist, orderId, isFree, isJumpAni, cakeDropList,
           isShowJt, isGetSpecialReward);
};

// A juice bar opens for three days. Its stands give what the guests' drinks are made of; the more are served, the more
// guests come, and the more kinds of fruit there are. Some guests pay with cakes, which make a grand one.
class MakeDrinkEvent : public TrackEvent<MakeDrinkInfo> {
public:
    static constexpr int kId = 41;
    static constexpr const char *kIngredients = "85", *kGrandCake = "10656";

    static MakeDrinkEvent& Instance();
    MakeDrinkEvent();

    std::vector<Gift> OwnGifts() const override;
    bool HasReward() const override { return TrackEvent::HasReward() || CanGetSpecialReward(); }
    bool Calls() const override { return HasReward() || Ready(); }
    using TrackEvent::ShowNow;

    // In the order in which they come into use. The first lie on the map, the others are picked up.
    static const std::vector<std::string>& Ingredients();
    int GetYuanliaoNum(const std::string& id) const;
    void AddYuanliaoNum(const std::string& id, int num);
    bool GetYuanLiaoIsNeed(const std::string& id) const;

    static std::vector<ItemReawrdInfo> Needs(const MakeDrinkTaskInfo& order) { return ParseRewards(order.need); }
    bool GetYuanliaoIsEnough(const MakeDrinkTaskInfo& order) const;
    // The first guest who can be served; none when all have to wait.
    Rec<MakeDrinkTaskInfo> Ready() const;
    // Serves one, and another comes. What they pay is for the caller to hand over, but for cakes, which wait at the bar.
    std::vector<ItemReawrdInfo> Make(size_t guest);
    void DropCakes();

    bool CanGetSpecialReward() const { return run && run->isShowJt && !run->isGetSpecialReward; }
    static std::vector<ItemReawrdInfo> SpecialReward();
    void GetSpecialReward();

    // The juice stand, and one for the newest kind of fruit, which takes the place of the one before. Those that are missing
    // come back, and an arrow points at the newest. Only who asks hears that there is no room.
    void FindStand(bool isAsked = true) const;
    void FindMissing(const MakeDrinkTaskInfo& order) const;  // what a guest has to wait for
    FruitTrees trees{{"10624", "10634", "10644"}, "makedrinkdropinfo", {60, "makeDrinkDropList"},
                     [](const std::string& fruit) { return std::vector<std::string>(10, fruit); }};

protected:
    void Prepare(const ActivityServerInfo&) override;
    void LeadIn() override { FindStand(false); }
    void BoardStands() override;
    void Ending() override;
    void PayRest() override;
    std::vector<ItemReawrdInfo> Left() const override;

private:
    void SetDrinkList(size_t guest);
    void AddStep();
    void Look(const ItemInfo& info, Object* item);
};
