#pragma once

#include <string>
#include <vector>

#include "game/calendar/PassTrack.h"
#include "game/core/Hook.h"
#include "game/shop/passes/MonthlyPassState.h"

// What one of the passes has that the others haven't
struct MontyLyConfig {
    int activityid = 0;
    std::string rewardicon;  // the avatar that comes with the costume
    int dressId = 0;
    int titlelan = 0;
    RECORD(MontyLyConfig, activityid, rewardicon, dressId, titlelan);
};

// Something that counts for the pass. Tasks with stars have three thresholds, each with its points.
struct MonthlyTask {
    enum Type { Gems = 1, Coins, Stamina, Orders, Goods, DailyList, Merges };
    int taskid = 0;
    int type = 0;
    std::string needcost, rewardscore;
    int taskname = 0;
    std::string taskicon;
    RECORD(MonthlyTask, taskid, type, needcost, rewardscore, taskname, taskicon);

    bool HasStars() const { return type < DailyList; }
    int Needed(int star) const;
    int Points(int star) const;
};

// The monthly pass: whatever the player does anyway counts for today's tasks, and these for forty levels with a gift each, and a
// golden one for who has bought it. After the last level, points bring surprises. Each month another friend walks another way.
class MonthlyPass : public TimedEvent, public PassTrack {
public:
    static constexpr int kId = 3000;  // the calendar's number for those that take turns
    static constexpr int kTrial = 84;  // the first of them, for players with whom the server tries it
    static constexpr int kLevels = 40, kForSurprise = 1000, kMostAWeek = 10000;
    static constexpr int kStaminaLevel = 3;  // its golden gift comes anew every day
    static constexpr int kFasterBuilding = 9985;

    static MonthlyPass& Instance();
    MonthlyPass();

    const MonthlyPassInfo* Run() const { return HasRun() ? state->monthlyPassInfo.get() : nullptr; }
    Rec<MontyLyConfig> Config() const;
    std::string PointsId() const;  // their icon, and the tag of the place into which they fly
    const std::vector<Rec<PassLevel>>& Levels() const override;
    // Today's golden stamina can be taken. Tomorrow it is gone, and another one comes.
    bool StaminaWaits() const { return Run() && StateOf(kStaminaLevel - 1, true) == RewardCell::Ready; }
    // Which one has this golden gift, by the number that the table gives it
    static int LevelWith(const std::string& golden);
    void AddPoints(int points) override;
    // Star levels of islands count, too.
    void AddIslandPoints(int points);
    void ForgetIsland();
    // For testers: all of it is gone, and nothing of it is paid out.
    void ChangCurrBg();
    // The island that is open now, as its own part of the game tells
    struct Island {
        int id = 0;
        int points = 0;  // that all its levels bring
        std::string scene;
    };
    static inline Hook<void(Island& island)> islandNow;

    // What points bring after the last level, and what it may be
    static const std::vector<int>& Surprises();
    ItemReawrdInfo TakeSurprise();

    static Rec<MonthlyTask> TaskOf(int id);
    void Count(int type, int count);
    // Today's are over.
    void DrawTasks();

    bool HasReward() const override;
    std::pair<int, int> Goal() const override;

    Saved<Rec<MonthlyPassState>> state{"monthlypassdata", WhenMissing::CreateEmpty, {80, "monthlyPassState", "", WhenAbsent::Clear}};

protected:
    int64_t OpenTime() const override;
    int64_t Length() const override;
    int64_t WindowOf(int id) const override;
    void MoveStart(int64_t now) override;
    void Begin(int64_t start, const ActivityServerInfo& entry) override;
    void FollowTables() override;
    void PayRest() override;
    void Forget() override;
    int TrackOf() const override { return kId; }
    Fields State() const override;
    void SaveTrack() override;

private:
    // The one whose turn it is; 0 when all costumes are won.
    int NextTurn() const;
    void PassLevels();
    bool Count(MonthlyPassTaskState& task, const MonthlyTask& row, int count);
    void ReplaceDone();
};
