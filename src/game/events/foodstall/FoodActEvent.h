#pragma once

#include "game/calendar/MergeChain.h"
#include "game/calendar/PassTrack.h"
#include "game/calendar/StaminaPieces.h"
#include "game/events/foodstall/Plates.h"

struct FoodActRewardInfo {
    int id = 0;
    int needNum = 0;  // pieces of the picture
    std::vector<std::string> rewardList;
    RECORD(FoodActRewardInfo, id, needNum, rewardList);
};

struct FoodActData {
    int64_t openTime = 0;
    int isGetHeadk = 0;  // the avatar frame that the whole picture brings; 0 for who has it
    int useTili = 0;     // towards the next fork
    int chaziNum = 0;    // forks
    int level = 0;
    std::vector<int> foodRewardList;  // dishes to take home, by their kind
    Rec<FoodActTaskInfo> panziInfo = std::make_shared<FoodActTaskInfo>();
    std::vector<std::string> rewardPool;
    std::vector<int> panziState;
    std::vector<std::string> roleList;  // what was merged for the fourth at the table
    int jifenSum = 0;
    int rewardLevel = 0;
    std::vector<int> getRewardList;
    std::vector<int> pintuList;  // pieces of the picture, as they were won
    std::vector<int> getPintuRewardList;
    int64_t cdtime = 0;  // when a video last brought a fork
    int maxCoinBuy = 10, coinBuy = 0;  // small packs of forks, and
    int maxZsBuy = 2, zsBuy = 0;       // large ones
    int guid = 0;
    int gaicolor = 1;
    RECORD(FoodActData, openTime, isGetHeadk, useTili, chaziNum, level, foodRewardList, panziInfo, rewardPool, panziState, roleList, jifenSum,
           rewardLevel, getRewardList, pintuList, getPintuRewardList, cdtime, maxCoinBuy, coinBuy, maxZsBuy, zsBuy, guid, gaicolor);

    PassTrack::Fields Track() { return {jifenSum, rewardLevel, getRewardList}; }
};

// A week at the table of three bears. Spent stamina brings forks, and each lifts one lid; under one is supper, and the next
// table is laid. Some dishes go home with the player at the end. Boxes from the kitchen hold pieces of a family picture, and
// what is merged for a fourth at the table brings points for a track.
class FoodActEvent : public PassEvent<FoodActData> {
public:
    static constexpr int kId = 58, kPieces = 32, kPiece = 12603, kFork = 58001;

    static FoodActEvent& Instance();
    FoodActEvent();

    const std::vector<Rec<PassLevel>>& Levels() const override;
    bool HasReward() const override;
    StaminaPieces forks{*this, {.price = 90, .onLand = 1.5f, .icon = "foodActicon"},
                        [this] { return StaminaPieces::Purse{run->useTili, run->chaziNum}; }};
    const MergeChain fourth{*this, &FoodActData::roleList, {.first = {12611}, .icon = "foodJficon",
                           .pays = [this] { return !AllPassed(); }}};

    Plates Table() const { return Plates({run->level, *run->panziInfo, run->rewardPool, run->panziState, run->gaicolor}); }
    // Takes a fork, and what is found counts at once.
    Plates::State Lift(int plate);
    // Supper was found: the next table is laid, and the kitchen's box is for the caller.
    std::vector<ItemReawrdInfo> ClearTable();

    // To take home
    int Dishes(Plates::State kind) const;
    static ItemReawrdInfo WorthOf(Plates::State kind, int dishes);
    std::vector<ItemReawrdInfo> TakeDishes();

    // The picture
    static const std::vector<Rec<FoodActRewardInfo>>& PictureGifts();
    static std::vector<ItemReawrdInfo> GiftOf(const FoodActRewardInfo& gift);
    RewardCell::State StateOf(const FoodActRewardInfo& gift) const;
    bool HasPictureGift() const;
    void Take(const FoodActRewardInfo& gift);
    // They come into free places; what the picture has no place for is lost.
    void AddPieces(int pieces);
    std::vector<int> unseen;  // pieces that the player hasn't seen come

    // Forks to buy: a small pack and a large one, each a few times
    struct Pack {
        int gems, forks;
        int &bought, &most;
    };
    Pack PackOf(bool large) const;
    void Buy(bool large);
    // When a video brings the next one
    int64_t NextVideo() const;
    void Watched();

    using PassTrack::GiftOf;
    using PassTrack::StateOf;

protected:
    void Prepare(const ActivityServerInfo&) override;
    void Begun() override;
    void PayRest() override;
    std::vector<ItemReawrdInfo> Left() const override { return {{kFork, forks.Held()}}; }

private:
    void Check();
};
