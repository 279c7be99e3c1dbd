#pragma once

#include "game/calendar/Guests.h"
#include "game/calendar/MergeChain.h"
#include "game/calendar/PassTrack.h"
#include "game/calendar/StaminaPieces.h"
#include "game/calendar/Team.h"
#include "game/core/rows/ItemInfo.h"
#include "game/events/ice/IceWall.h"

struct KnockIceCubesRankRewardInfo {
    int index = 0;            // of the place; the last row is for all that come after
    std::string reward, num;  // "2075;2015", "20;300"
    RECORD(KnockIceCubesRankRewardInfo, index, reward, num);
};

struct KnockIceCubesData {
    int guidStep = 0;  // 1 while the first wall is a lesson
    int rewardGuid = 0;
    int kuangGuid = 0;
    int64_t openTime = 0;
    int addTili = 0;  // stamina for a hammer
    int useTili = 0;  // towards the next one
    int level = 0, isWuxian = 0;  // of the walls that come once, or of the others
    int cuizinum = 0;             // hammers
    int score = 0;
    int rewardLevel = 0;
    std::vector<int> getRewardList;
    std::vector<std::string> roleList;
    std::vector<int> knockedIceCubes;
    std::vector<Rec<GoodsItemInfo>> goodsList;
    std::vector<std::string> ranReward;
    int kuangNum = 0;        // icebergs that still have to reach the land
    int64_t kuangStartTime = 0;  // when the last one did
    int totalPoints = 0;     // in the team
    int isOpenRankingShow = 0;
    int teamId = 0, curRank = 0;
    int activity_id = 0;
    bool isGetRankReward = false;
    RECORD(KnockIceCubesData, guidStep, rewardGuid, kuangGuid, openTime, addTili, useTili, level, isWuxian, cuizinum, score,
           rewardLevel, getRewardList, roleList, knockedIceCubes, goodsList, ranReward, kuangNum, kuangStartTime, totalPoints,
           isOpenRankingShow, teamId, curRank, activity_id, isGetRankReward);

    PassTrack::Fields Track() { return {score, rewardLevel, getRewardList}; }

    void AfterLoad();
};

// Four days before the Snow Queen's larder. Spent stamina brings hammers, and each knocks a block out of a wall of ice, until all
// that is frozen in is free; then there is a larger wall. Icebergs that break off come to the land for half an hour. Knocks and
// merged penguins bring points, for stairs of gifts and in a small team.
class KnockIceCubesEvent : public PassEvent<KnockIceCubesData>, public Team {
public:
    static constexpr int kId = 53;
    static constexpr int kPointsToJoin = 20;  // a team
    static constexpr int kLearnt = 2;         // the mark after the first lesson's last
    static constexpr const char *kLesson = "knockicecubesguid", *kIcebergs = "247";

    static KnockIceCubesEvent& Instance();
    KnockIceCubesEvent();

    const std::vector<Rec<PassLevel>>& Levels() const override;
    bool HasReward() const override { return run && (AnyReady() || !PlacePrize().empty()); }
    StaminaPieces hammers{*this, {.price = 20, .onLand = 1.2f, .icon = "knockIceTili"}, [this] {
        return StaminaPieces::Purse{.gathered = run->useTili, .held = run->cuizinum, .price = run->addTili};
    }};
    const MergeChain penguins{*this, &KnockIceCubesData::roleList,
                              {.first = {11721}, .icon = "knockIceIcon", .pays = [this] { return !AllPassed(); },
                               .made = [this](const ItemInfo& info, Object&) { AddTotalPoints(info.eatExp); }}};
    const Guests icebergs{*this, {.family = kIcebergs, .next = [this] { return NextIceberg(); }, .comes = [this] { SendIceberg(); }}};

    IceWall Wall() const { return IceWall({run->level, run->isWuxian, run->knockedIceCubes, run->goodsList, run->ranReward}); }
    // Takes a hammer, and what is found is the player's.
    IceWall::Found Knock(int block);
    // The wall is down, and the next one stands: its prize is for the caller.
    std::vector<ItemReawrdInfo> LeaveWall();

    static std::vector<ItemReawrdInfo> PrizeOf(int place);
    // What the player's place is worth when all is over, until it is taken
    std::vector<ItemReawrdInfo> PlacePrize() const;
    std::vector<ItemReawrdInfo> TakePlacePrize();
    int64_t TimeToJoin() const;
    using Team::Look;

protected:
    void Prepare(const ActivityServerInfo& entry) override;
    void Begun() override;
    void ShowPopup() const override;
    void BoardStands() override { Look(); }
    void Ending() override;
    bool KnowsEnd() const override { return PlacesStand(); }
    void PayRest() override;
    std::vector<ItemReawrdInfo> Left() const override;

    Team::Fields Standing() const override { return {run->teamId, run->curRank, run->totalPoints}; }
    void SaveStanding() override { SaveTrack(); }
    int64_t TeamRun() const override { return OpenTime(); }
    bool Competes() const override { return IsOpen(); }
    bool MayJoin() const override;
    JoinTeamInfo Entry() const override;

private:
    bool IsLesson() const;
    void AddTotalPoints(int points);
    bool IsCurious() const;
    std::string NextIceberg() const;
    void SendIceberg();
};
