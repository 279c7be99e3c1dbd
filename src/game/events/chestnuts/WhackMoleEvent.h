#pragma once

#include "game/calendar/MergeChain.h"
#include "game/calendar/PassTrack.h"
#include "game/calendar/StaminaPieces.h"
#include "game/events/chestnuts/Burrows.h"

struct WhackMoleRewardInfo {
    int id = 0;
    int reward = 0;  // chestnuts
    std::vector<std::string> rewardList;
    RECORD(WhackMoleRewardInfo, id, reward, rewardList);
};

struct WhackMoleData {
    int64_t openTime = 0;
    bool isBuy = false;
    int useTili = 0;   // towards the next hammer
    int cuiziNum = 0;  // hammers
    int level = 0;
    std::vector<std::string> roleList;  // what was merged of the mole's railway
    int jifenSum = 0;
    int rewardLevel = 0;
    std::vector<int> freeReward, vipReward;
    int getLiziNum = 0;  // chestnuts
    std::vector<int> liziReward;
    std::vector<int> hasLiziLevel;  // levels that hide one
    Rec<WhackMoleTaskInfo> shakenInfo = std::make_shared<WhackMoleTaskInfo>();
    std::vector<std::string> rewardPool;
    std::vector<int> shakenState;
    int64_t lastfreecuizi = 0;
    int guid = 0;
    std::string hat;  // what the player merged last: the mole wears it
    RECORD(WhackMoleData, openTime, isBuy, useTili, cuiziNum, level, roleList, jifenSum, rewardLevel, freeReward, vipReward, getLiziNum,
           liziReward, hasLiziLevel, shakenInfo, rewardPool, shakenState, lastfreecuizi, guid, hat);

    PassTrack::Fields Track() { return {jifenSum, rewardLevel, freeReward, &vipReward, &isBuy}; }
};

// Four days in the chestnut wood. Spent stamina brings hammers, with which one knocks at burrows until the mole opens; things
// and chestnuts are found on the way. A log gives gifts for chestnuts, and a track for points.
class WhackMoleEvent : public PassEvent<WhackMoleData> {
public:
    static constexpr int kId = 56;
    static constexpr const char* kMolehills = "267";

    static WhackMoleEvent& Instance();
    WhackMoleEvent();

    const std::vector<Rec<PassLevel>>& Levels() const override;
    bool HasReward() const override;
    bool Calls() const override { return HasReward() || hammers.HasFree(); }
    StaminaPieces hammers{*this, {.price = 50, .onLand = 1.5f, .daily = 2, .icon = "whackMoleTili"},
                          [this] { return StaminaPieces::Purse{run->useTili, run->cuiziNum, &run->lastfreecuizi}; }};
    const MergeChain railway{*this, &WhackMoleData::roleList, {.first = {12421}, .icon = "whackMoleIcon",
                                                               .pays = [this] { return !AllPassed(); }}};

    Burrows Wood() const { return Burrows({run->level, run->hasLiziLevel, *run->shakenInfo, run->rewardPool, run->shakenState}); }
    // Takes a hammer, and what is found counts at once. A thing is for the caller to hand over.
    Burrows::Found Knock(int door);
    // The mole was found: the next level begins, and its prize is for the caller.
    std::vector<ItemReawrdInfo> LeaveLevel();

    static const std::vector<Rec<WhackMoleRewardInfo>>& Store();
    RewardCell::State StateOf(const WhackMoleRewardInfo& gift) const;
    // Those that are ready, noted as taken
    std::vector<ItemReawrdInfo> TakeStored();

    using PassTrack::StateOf;

protected:
    void Prepare(const ActivityServerInfo&) override;
    void Begun() override;
    void PayRest() override;
    std::vector<ItemReawrdInfo> Left() const override;

private:
    // A damaged level begins anew.
    void Mend();
};
