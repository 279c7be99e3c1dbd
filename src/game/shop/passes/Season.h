#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "game/calendar/TimedEvent.h"
#include "game/core/Saved.h"
#include "game/ui/RewardCell.h"

struct SeasonRewardInfo;

struct SeasonInfo {
    int64_t startTime = 0;       // of the cycle in which the stage lies; 0 without a stage that runs
    int stage = 0;               // from 1; 0 before the first one. Gifts everywhere belong to it until the next one begins
    std::vector<int> stageList;  // how many days each lasts
    int stageLeftTime = 0;       // seconds, when it began for the player
    int cycleDay = 0;            // days until they begin anew
    std::vector<int> openSeasonIds;             // stages that the player has seen
    std::vector<std::string> seasonRewardList;  // the season's things that they have made
    std::vector<int> getFreeRewardList, getVipRewardList;
    int isBuyQuan = 0;
    int getDailyTime = 0;  // days whose gift is taken
    bool hadAvatar = false;  // from an earlier year
    RECORD(SeasonInfo, startTime, stage, stageList, stageLeftTime, cycleDay, openSeasonIds, seasonRewardList, getFreeRewardList,
           getVipRewardList, isBuyQuan, getDailyTime, hadAvatar);
    void AfterLoad();

    // When the stage began, and how long it lasts
    int64_t Began() const;
    int64_t Length() const;
    // The stage that the calendar has for now; false when it has none.
    bool TakeUp(int64_t start, const std::string& days);
};

// The seasons of the year. Each has seven things, made one out of the other, and each of them opens a column of gifts: one for
// everybody, and one for who has the season's pass. Gifts and chests everywhere else belong to the season that it is, too.
class Season : public TimedEvent {
public:
    static constexpr int kId = 201, kTrial = 93, kFirstLevel = 10;
    static constexpr int kFamilies = 40;      // the things of stage 1 are family 41
    static constexpr int kAvatars = 2820000;  // as rewards, the seasons' avatars have these numbers and their stage
    static constexpr int kMade = 8, kEnded = 34;  // popups
    static constexpr int kFirstChest = 2401, kLastChest = 2435, kChests = 5;  // for each stage

    struct Column {
        std::string thing;  // that opens it; the first one is open from the start
        std::vector<ItemReawrdInfo> free, paid;
    };

    static Season& Instance();
    // In which stage that chest's things are made; 0 for everything else
    static int StageOfChest(int itemId);
    // Whether it is one of the calendar's now, also for who can't take part yet
    static bool HasStageNow();
    Season();

    Rec<SeasonRewardInfo> Row() const;
    std::vector<Column> Columns() const;
    RewardCell::State StateOf(int column, bool paid) const;
    // The golden row's first gift comes anew every day. So many of them wait.
    int DailyGifts() const;
    int DailyShown() const;  // at least one
    // Notes that it is taken; who calls hands it over. Of the daily ones, as many as they have shown.
    void Take(int column, bool paid, int daily);

    bool HasPass() const { return seasonInfo->isBuyQuan; }
    void BuyPass();
    int ThingsMade() const { return int(seasonInfo->seasonRewardList.size()); }
    // Something was made. What belongs to the season counts once.
    void AddSeasonReward(const ItemInfo& item);
    // What it has brought
    int StaminaFor(const std::string& thing) const;

    bool HasReward() const override;
    std::pair<int, int> Goal() const override;

    Saved<Rec<SeasonInfo>> seasonInfo{"SaveSeasonInfo", WhenMissing::CreateEmpty, {33, "seasonInfo", "", WhenAbsent::Clear}};

protected:
    int64_t OpenTime() const override { return seasonInfo->startTime ? seasonInfo->Began() : 0; }
    int64_t Length() const override { return seasonInfo->Length(); }
    int64_t WindowOf(int id) const override;
    void MoveStart(int64_t now) override;
    void Begin(int64_t start, const ActivityServerInfo& entry) override;
    void Begun() override;
    void PayRest() override;
    void Forget() override;

private:
    int DaysEarned() const;
    void SaveGifts();
};
