#pragma once

#include "game/calendar/ButtonCount.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/rows/RandomPlayerInfo.h"

struct CatRacingLevelInfo {
    int id = 0;               // ten for each race
    int needTili = 0;         // to the finish
    std::string refreshTime;  // minutes between which the rivals move on
    std::string playerOne, playerTwo, playerThree, playerFour;  // how far they have come by then
    std::string rankOne, seasonOne, rankTwo, seasonTwo, rankThree, seasonThree;  // prizes, and one more for each stage of the season
    RECORD(CatRacingLevelInfo, id, needTili, refreshTime, playerOne, playerTwo, playerThree, playerFour, rankOne, seasonOne, rankTwo,
           seasonTwo, rankThree, seasonThree);
};

struct CatRacingData {
    int64_t openTime = 0;
    int level = 0;                             // the race, from 1
    std::vector<Rec<RandomPlayerInfo>> playerList;  // the rivals of all races, four for each
    int useTili = 0;
    bool guid = false;                         // the player has seen how it works
    int64_t startTime = 0;                     // of this race
    int needTili = 0;
    bool playNameAni = false;                  // its runners haven't been introduced yet
    std::vector<int> randomTime;               // minutes after which the rivals move on,
    std::vector<int> playero, playert, playerf, players;  // and where each is from then on
    std::vector<int> getReward;                // who has finished, in this order
    std::vector<int> lastTili = std::vector<int>(5);  // where the player saw everybody last
    bool gameOver = false;
    RECORD(CatRacingData, openTime, level, playerList, useTili, guid, startTime, needTili, playNameAni, randomTime, playero, playert,
           playerf, players, getReward, lastTili, gameOver);
};

// Five cats race for a day. The player's runs with every bit of stamina, the others keep to a timetable that is drawn when a
// race begins. Whoever comes home wins a box, and then the next race begins.
class CatRacingEvent : public EventOf<CatRacingData>, public ButtonCount {
public:
    static constexpr int kId = 63, kRivals = 4, kPlayer = 5;
    struct Runner {
        int id = 0;  // the player, or a rival from 1
        std::string name, headImg, headKImg;
        int useTili = 0;
        int ranking = 0;  // 0 while on the way
    };

    static CatRacingEvent& Instance();
    CatRacingEvent();

    static int Races();
    // Whoever is home in that order, then the others as they run. Who gets there between two looks is noted now, and the player
    // before all rivals.
    std::vector<Runner> Standings();
    // The player's, in a race that they have finished; else 0.
    int Place() const;
    std::vector<ItemReawrdInfo> PrizeOf(int place) const;
    // The prize is for the caller to hand over. The next race has begun, if there is one.
    std::vector<ItemReawrdInfo> TakePrize();
    // Where a cat was when the player saw it last. From now on it is where it runs.
    int Seen(const Runner& runner);

    bool HasReward() const override { return Place() > 0; }
    std::pair<int, int> Goal() const override;
    int Counted() override;  // the player's place by now

protected:
    int64_t OpenTime() const override { return run && !run->gameOver ? run->openTime : 0; }
    bool HasPlayed(int64_t start) const override;
    void Prepare(const ActivityServerInfo&) override;
    void BoardStands() override;
    void PayRest() override;

private:
    void DrawRivals();
    void BeginRace();
    int StaminaOf(int rival) const;
    void Run(int stamina);
};
