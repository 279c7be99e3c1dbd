#pragma once

#include "game/core/ItemReawrdInfo.h"
#include "game/core/Saved.h"
#include "game/core/rows/DailyTaskInfo.h"
#include "game/life/tasks/Goals.h"

// What the player's days have brought: today's tasks, and a row of seven chests. Each day whose tasks are all done
// unlocks the next one.
struct DailyStateInfo {
    static constexpr int chests = 7;
    enum ChestState { Locked, Claimable, Taken };

    int rewardDay = 0;  // chests unlocked so far
    bool _taskAllComplete = false;
    std::vector<int> rewards = std::vector<int>(chests);
    std::vector<Rec<DailyTaskInfo>> m_dailyTaskList;
    std::vector<std::string> dailyRewards{"1980", "1740", "1990", "2140", "2040", "2114", "1710"};
    RECORD(DailyStateInfo, rewardDay, _taskAllComplete, rewards, m_dailyTaskList, dailyRewards);
    void AfterLoad();
};

// The tasks of the day: one of each group, drawn anew every morning.
class DailyTaskModel : public Goals {
public:
    static DailyTaskModel& Instance();

    Saved<Rec<DailyStateInfo>> dailyStateInfo{
        "DailyStateInfo", WhenMissing::CreateEmpty, {3, "dailyStateInfo", "", WhenAbsent::Clear}};

    bool isNew = false;  // today's tasks are here, and the player hasn't looked yet

    // Tasks and chests
    int GetRewardNum() const override;
    bool DailyTaskAllComplete() const { return CountOf(Goal::Running) == 0; }
    int TextOf(const Goal& goal) const override;
    // Whoever comes to the tasks in the middle of a day gets today's at once.
    void InitDailyList();
    // The chest that is next in turn, or has just been unlocked.
    int CurrentChest() const;
    // What a day gives now: its chest, or what an event puts in its place.
    ItemReawrdInfo GiftOf(int day) const;
    // The item, for whoever hands it over; "" when it can't be taken.
    std::string TakeChest(int day);

private:
    DailyTaskModel();
    void BeginDay();
    List Tasks() const override;
    int ActionOf(const Goal& goal) const override;
    const std::map<int, Ways>& Places() const override;
    bool Open() const override;
    void Save() override { dailyStateInfo.SaveSoon(); }
    void Changed() override;
    void Claimed(const Goal& goal) override;
};
