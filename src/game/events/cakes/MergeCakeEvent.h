#pragma once

#include "game/calendar/PassTrack.h"
#include "game/calendar/StaminaPieces.h"
#include "game/events/cakes/CakeBoard.h"

struct MergeCakeData {
    int64_t openTime = 0;
    int useTili = 0;   // towards the next cake
    int cakenum = 0;   // in hand
    int jifenSum = 0;
    int rewardLevel = 0;
    bool isBuy = false;
    std::vector<int> freeReward, vipReward;  // levels whose free, and whose paid reward is taken
    std::vector<std::string> roleList;       // cakes of the first chain that were baked
    std::vector<Rec<CakeItemInfo>> cakesList;
    std::vector<int> emptyGezi;
    int guidStep = 0;
    RECORD(MergeCakeData, openTime, useTili, cakenum, jifenSum, rewardLevel, isBuy, freeReward, vipReward, roleList, cakesList,
           emptyGezi, guidStep);

    PassTrack::Fields Track() { return {jifenSum, rewardLevel, freeReward, &vipReward, &isBuy}; }
};

// Three days in a bakery. Spent stamina bakes cakes, which are merged on a table, and merges bring points for a track. What is
// left in hand becomes coins, and whatever on the table is worth something is paid.
class MergeCakeEvent : public PassEvent<MergeCakeData> {
public:
    static constexpr int kId = 65;

    static MergeCakeEvent& Instance();
    MergeCakeEvent();

    const std::vector<Rec<PassLevel>>& Levels() const override;
    CakeBoard Board() const { return {run->cakesList, run->emptyGezi, run->roleList}; }
    StaminaPieces cakes{*this, {.price = 40, .onLand = 1.5f, .icon = "mergeCakeTili"},
                        [this] { return StaminaPieces::Purse{run->useTili, run->cakenum}; }};

    // Moves of the player, saved at once. A cake in hand comes onto the table: its cell, or -1.
    int Bake(CakeBoard::Outcome& outcome);
    CakeBoard::Outcome PutDown(int from, int to);
    // The reward is for the caller to hand over.
    CakeBoard::Outcome CashIn(int cell, ItemReawrdInfo& reward);

protected:
    void Prepare(const ActivityServerInfo&) override;
    void Begun() override;
    void PayRest() override;
    std::vector<ItemReawrdInfo> Left() const override;
};
