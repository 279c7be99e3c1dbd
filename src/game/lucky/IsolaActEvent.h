#pragma once

#include "game/events/GiftTrack.h"

struct ItemInfo;

struct IsolaActLevelInfo {
    int id = 0;
    int needJf = 0;
    int type = 0;                         // what chooses the gift: 1 the season, 2 the monument, 3 the friends
    std::vector<std::string> rewardList;  // for each stage of the season; otherwise one entry with all of them
    RECORD(IsolaActLevelInfo, id, needJf, type, rewardList);
};

// A step of the trail
struct IsolaActRewardInfo {
    enum Type { Fixed = 1, Balls = 2, FriendBalls = 3 };

    std::string id;
    int type = 0;
    std::string reward1, reward2, reward3;  // "1720,1;2078,30", or what the three balls hide, the best first
    std::string needItem;                   // the ticket, and how many: "10515,1"
    RECORD(IsolaActRewardInfo, id, type, reward1, reward2, reward3, needItem);
};

struct IsolaActInfo {
    int openTime = 0;
    int jifenSum = 0;
    std::vector<int> getRewardList;
    int changeItemNum = 0;
    std::vector<std::string> getChangePro;  // steps that were taken
    std::string finalyRewardId;
    std::vector<std::string> isolaList;  // what has been on the map
    RECORD(IsolaActInfo, openTime, jifenSum, getRewardList, changeItemNum, getChangePro, finalyRewardId, isolaList);
};

// Two lucky days. An idol gives tickets and a piece of island life: the life is merged for points, and the finest tickets
// lead step by step along a trail, where some gifts hide in balls.
class IsolaActEvent : public TrackEvent<IsolaActInfo> {
public:
    static constexpr int kId = 37, kFrame = 20;
    static constexpr const char *kIdol = "10510", *kTicket = "10515";

    static IsolaActEvent& Instance();
    IsolaActEvent();

    std::vector<Gift> Gifts() const override;
    static const std::vector<std::string>& LifeChain();
    void UpdateChangeItemNum(int num);
    void FindIdol() const;

    // The trail
    static const std::vector<Rec<IsolaActRewardInfo>>& Steps();
    size_t NextStep() const;
    bool IsTrailDone() const { return NextStep() == Steps().size(); }
    static int PriceOf(const IsolaActRewardInfo& step);
    static std::vector<ItemReawrdInfo> RewardsOf(const IsolaActRewardInfo& step);
    bool CanStep() const;
    // Pays for the next step. What it gives is for the caller to hand over.
    void Step();
    void StartOver();

protected:
    void Prepare(const ActivityServerInfo&) override { run->changeItemNum = 1; }
    void Begun() override { FindIdol(); }

private:
    void Made(const ItemInfo& info, const Object& item);
};
