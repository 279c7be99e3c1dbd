#pragma once

#include "engine/core/Strings.h"
#include "game/calendar/FellingHour.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/MergeChain.h"

// What a guest asks for: so many mugs, and what each of them pays. Several orders may share a level.
struct BeerGameOrderInfo {
    int id = 0;  // its level
    int needNum = 0;
    std::string rewardItem, rewardNum;  // "2015;2078;11901" and "20;3;1"
    RECORD(BeerGameOrderInfo, id, needNum, rewardItem, rewardNum);
};

struct BeerGameData {
    int64_t openTime = 0;
    int useTili = 0;  // towards the first guest, and from then on towards the next mug
    int beerNum = 0;  // mugs that wait to be served
    int roleId = 0;   // the guest; 0 until the first one has come
    int orderLevel = 0;
    Rec<BeerGameOrderInfo> orderInfo;
    int completeTime = 0;  // mugs that this guest has had
    int score = 0;
    std::vector<int> getRewardList;
    std::vector<std::string> roleList;  // what has been made of the inn
    int isGetHeadk = 0;                 // the avatar frame at the track's end; 0 for who has both
    int guid = 0;                       // the first mug has been explained
    int64_t buffStartTime = 0;
    RECORD(BeerGameData, openTime, useTili, beerNum, roleId, orderLevel, orderInfo, completeTime, score, getRewardList, roleList,
           isGetHeadk, guid, buffStartTime);
};

// Two days at an inn below an oak. Spent stamina calls the first guest; from then on whatever works on the land brews mugs,
// which guests pay for one by one. Their barrels hold acorns, and these are merged to an inn, for points.
class BeerGameEvent : public TrackEvent<BeerGameData, &BeerGameData::score> {
public:
    static constexpr int kId = 54, kPrice = 20, kGuests = 4;  // stamina for the first guest, and for a mug
    static constexpr const char *kMug = "11911", *kInn = "11928";

    static BeerGameEvent& Instance();
    BeerGameEvent();

    bool Calls() const override { return HasReward() || CanServe(); }
    std::pair<int, int> Goal() const override;

    bool HasGuest() const { return run && run->roleId; }
    bool CanServe() const { return IsOpen() && HasGuest() && run->beerNum > 0; }
    // What the guest pays, mug by mug
    std::vector<ItemReawrdInfo> Tips() const;
    // One mug to the guest, who pays for it. With the last one they leave, and the next takes their place.
    ItemReawrdInfo Serve();
    // After the first guest everybody lends a hand.
    FellingHour hour{*this, "BeerGameBuff", "beerBuffBtn"};

    const MergeChain inn{*this, &BeerGameData::roleList, {.first = {11921}, .icon = "beerGameJficon",
                          .pays = [this] { return Points() < Next(); },
                          .made = [this](const ItemInfo&, Object&) { Celebrate(); }}};

protected:
    void Prepare(const ActivityServerInfo& entry) override;
    void BoardStands() override;
    std::vector<Gift> OwnGifts() const override;
    std::vector<ItemReawrdInfo> Left() const override { return {{ToInt(kMug), run->beerNum}}; }

private:
    void Knock(int stamina);
    void NextGuest();
    void Celebrate() const;
    int Brew(int stamina);
};
