#pragma once

#include "game/calendar/MergeChain.h"
#include "game/calendar/PassTrack.h"
#include "game/calendar/StaminaPieces.h"
#include "game/core/SharedRecords.h"

struct DiceMapInfo {
    int chapter = 0;
    int index = 0;   // the square, from 0
    int itemId = 0;  // what lies there; 0 for nothing
    int itemnum = 0;
    RECORD(DiceMapInfo, chapter, index, itemId, itemnum);
};

struct DiceChapterInfo {
    int id = 0;
    int life = 0;       // how many frights cure the mountain
    int effectnum = 0;  // from here on it trembles
    std::string fixrewards, seasonrewards;  // its prize, and one thing more for each stage of the season
    RECORD(DiceChapterInfo, id, life, effectnum, fixrewards, seasonrewards);
};

struct DiceData {
    int activityId = 0;
    int64_t openTime = 0;
    int enterguid = 0;   // where the first lesson stands
    int childid = 0;     // the shore that is played for; 0 for none
    int partsbefore = 0; // of the shore, that the player had when the run began
    int chapternum = 0;  // from 0; the last one comes again and again
    int dicenum = 0;
    int dicscore = 0;    // stamina towards the next dice
    int linescore = 0;   // points for the next gift
    int currentIndex = 0;
    int currentminelife = 0;
    int scoreLine = 0;   // sets that are complete
    bool ispay = false;
    std::vector<int> fixrewards, buyrewards;     // levels whose free, and whose paid gift is taken
    std::vector<std::string> completeLineItems;  // what was made of the sets
    int currentScoreState = 0;                   // levels that are passed
    int64_t lastfreedice = 0;
    std::vector<std::string> landed;  // what the last throw has brought and the player hasn't seen yet: "2015,50"
    RECORD(DiceData, activityId, openTime, enterguid, childid, chapternum, dicenum, dicscore, linescore, currentIndex, currentminelife,
           scoreLine, ispay, fixrewards, buyrewards, completeLineItems, currentScoreState, lastfreedice, landed, partsbefore);

    PassTrack::Fields Track() { return {linescore, currentScoreState, fixrewards, &buyrewards, &ispay}; }
};

// A mountain has swallowed a king's picnic, and has got hiccups. Spent stamina turns into dice, which are thrown on a road around
// it. What lies where the token stops is the player's; frights make the mountain cough up what it has swallowed, and that is
// merged to three sets. Each step and each merge brings points for a track. At times the same is played by the sea, for a shore.
class DiceEvent : public PassEvent<DiceData> {
public:
    static constexpr int kId = 46, kByTheSea = 1100, kBay = 1101, kPier = 1102;
    static constexpr int kSquares = 24, kSets = 3, kPairOfDice = 11011, kLuckyDice = 11051;
    static constexpr const char* kFrights = "218";
    static constexpr const char* kTroves = "249";

    struct Throw {
        int number = 0;  // 0 when none can be made
        int from = 0;
        int fright = 0;  // the item that has frightened the mountain
        bool pair = false;  // two more dice lay there
    };

    static DiceEvent& Instance();
    DiceEvent();

    static constexpr int kFirstPlan = 11831;  // of the shore's four parts
    bool IsByTheSea() const { return run && run->childid; }
    const std::vector<Rec<PassLevel>>& Levels() const override;
    void AddPoints(int points) override;
    bool Calls() const override { return PassEvent::Calls() || dice.HasFree(); }

    // The road
    StaminaPieces dice{*this, {.price = 100, .most = 30, .extra = 1, .daily = 2, .icon = "diceicon"},
                       [this] { return StaminaPieces::Purse{run->dicscore, run->dicenum, &run->lastfreedice}; }};
    std::vector<Rec<DiceMapInfo>> Squares() const;
    // All that follows from it is saved when it returns. Whoever shows it tells `GiftTrack::changed` when the token is there.
    Throw Roll();
    std::vector<ItemReawrdInfo> Landed() const;
    // What the last throw has brought, for the caller to hand over
    std::vector<ItemReawrdInfo> TakeLanded();

    // The mountain
    const DiceChapterInfo& Chapter() const;
    static int HarmOf(int fright);
    std::vector<ItemReawrdInfo> CoughsUp(int fright) const;
    bool IsCured() const { return HasRun() && run->currentminelife < 1; }
    std::vector<ItemReawrdInfo> ChapterPrize() const;
    // The prize is for the caller to hand over. The next chapter has begun.
    std::vector<ItemReawrdInfo> TakeChapterPrize();

    // What it had swallowed
    const MergeChain& Set() const;
    bool IsSetDone() const;
    // The next set begins; true when that was the last one, whose prize is for the caller to hand over.
    bool PutTogether();

    Saved<std::vector<Rec<OpenTimesInfo>>> shores{"diceopentimes", WhenMissing::Skip, {90, "diceopentimes"}};

    // What its button says until the player has come to see
    int Greeting() const;
    // The rock gives it, where the run's shore will be.
    int SmallChest() const { return run->childid == kBay ? 11801 : 11804; }

protected:
    int64_t WindowOf(int id) const override;
    void Prepare(const ActivityServerInfo& entry) override;
    void Begun() override;
    void BoardStands() override;
    // It is there for whoever comes by its button, and shows itself only at the end.
    void ShowPopup() const override;
    int Story() const override;
    void Ending() override;
    void PayRest() override;
    std::vector<ItemReawrdInfo> Left() const override;
    int TrackOf() const override { return IsByTheSea() ? kByTheSea : kId; }

private:
    void TakeWhole() const;
    void ReplacePlan(int level, std::vector<ItemReawrdInfo>& gift) const;
    MergeChain::Rules RulesOf(int first);
    const MergeChain m_picnic{*this, &DiceData::completeLineItems, RulesOf(11021)};
    const MergeChain m_bath{*this, &DiceData::completeLineItems, RulesOf(11031)};
    const MergeChain m_king{*this, &DiceData::completeLineItems, RulesOf(11041)};
    const MergeChain m_passenger{*this, &DiceData::completeLineItems, RulesOf(11821)};
    const MergeChain m_lamp{*this, &DiceData::completeLineItems, RulesOf(11841)};
};
