#pragma once

#include "game/calendar/ButtonCount.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/Team.h"
#include "game/core/rows/ArenaRankInfo.h"
#include "game/core/rows/ArenaRewardInfo.h"

class BaseItem;

struct ArenaActivityInfo {
    int actiyityId = 0;  // which of the four leagues; 0 for none
    int64_t openTime = 0;
    int curScores = 0;
    int teamId = 0;
    int activity_id = 0;        // the server's number for it
    bool isGetRewards = false;  // the prize for the place is taken,
    int curRank = 0;
    bool isLevelChange = false;  // and the player has gone up, down or stayed
    std::vector<int> scoreRewardList;
    int lastRank = 0;  // where the player saw their balloon last
    int level = 0;
    int lastTime = 0;
    RECORD(ArenaActivityInfo, actiyityId, openTime, curScores, teamId, activity_id, isGetRewards, curRank, isLevelChange, scoreRewardList,
           lastRank, level, lastTime);
};

// Three days in which one kind of work counts: building, merging, chests or stamina. Points bring gifts, and with some of them
// the player joins a team. When the time is up its first ones rise to the next of seven leagues, and its last ones sink.
class ArenaEvent : public EventOf<ArenaActivityInfo>, public GiftTrack, public Team, public ButtonCount {
public:
    enum Id { Build = 111, Merge, Chest, Stamina };
    static constexpr int kLevels = 7, kPrizes = 10;

    static ArenaEvent& Instance();
    ArenaEvent();

    // The player's league, between the seasons, too
    static int Level();
    static Rec<ArenaRewardInfo> LeagueOf(int level);
    // Its rules in this season
    Rec<ArenaRankInfo> Rules() const;
    bool InTeam() const { return run && run->teamId != 0; }
    // There is still time to join a team.
    bool MayJoin() const override;
    // Seconds; 0 also for who is in one
    int64_t TimeToJoin() const;
    int64_t ShownTime() const override { return TimeToJoin() > 0 ? TimeToJoin() : LeftTime(); }
    using Team::Look;
    // Under which the server puts teams together
    int TeamNumber() const;

    std::vector<ItemReawrdInfo> PrizeOf(int place) const;
    // When a season is over, the prize for the place comes first, for the caller to hand over; then the league that follows.
    bool HasPrize() const;
    std::vector<ItemReawrdInfo> TakePrize();
    bool MovesOn() const;
    // Gives by how much.
    int MoveOn();

    int Points() const override { return run ? run->curScores : 0; }
    void AddPoints(int points) override;
    bool HasReward() const override { return run && (AnyReady() || MovesOn()); }
    bool Calls() const override { return run && AnyReady(); }
    // A place in a team, as long as there is time to join one; then the next gift
    std::pair<int, int> Goal() const override;
    int Counted() override { return run ? run->curRank : 0; }  // the player's place

protected:
    int64_t OpenTime() const override { return run && run->actiyityId ? run->openTime : 0; }
    void Prepare(const ActivityServerInfo& entry) override;
    void BoardStands() override { Report(); }
    void FollowTables() override {
        if (HasRun())
            GiftTrack::FollowTables(run->curScores);
    }
    bool KnowsEnd() const override { return PlacesStand(); }
    void PayRest() override;

    std::vector<Gift> OwnGifts() const override;
    int TrackOf() const override { return Build; }
    std::vector<int>& Taken() const override { return run->scoreRewardList; }
    void SaveTrack() override;

    Fields Standing() const override { return {run->teamId, run->curRank, run->curScores}; }
    void SaveStanding() override { SaveTrack(); }
    int64_t TeamRun() const override { return OpenTime(); }
    bool Competes() const override { return IsOpen(); }
    JoinTeamInfo Entry() const override;

private:
    void Mend();
    bool Pays(const BaseItem& item) const;
    void Earn(int league, int stars, BaseItem& item);
};
