#pragma once

#include <cstdint>

#include "game/core/ItemReawrdInfo.h"
#include "game/core/Saved.h"
#include "game/core/rows/WeeklyTaskInfo.h"
#include "game/life/tasks/Goals.h"

// The week's tasks and its five gifts, which open as the points of claimed tasks add up.
struct WeeklyStateInfo {
    static constexpr int gifts = 5;
    static constexpr int pointsOf(int gift) { return 40 * (gift + 1); }

    int64_t lastFreshTime = 0;
    std::vector<int> rewards = std::vector<int>(gifts);  // 1 taken
    std::vector<Rec<WeeklyTaskInfo>> m_weeklyTaskList;
    std::vector<std::string> weeklyRewards{"2078", "1990", "1700", "1740", "2115"};
    std::vector<int> weeklyRewardNum{50, 2, 2, 1, 1};
    int pointNum = 0;
    RECORD(WeeklyStateInfo, lastFreshTime, rewards, m_weeklyTaskList, weeklyRewards, weeklyRewardNum, pointNum);
    void AfterLoad();
};

// The tasks of the week, drawn anew on Mondays.
class WeeklyTaskModel : public Goals {
public:
    static WeeklyTaskModel& Instance();

    Saved<Rec<WeeklyStateInfo>> weeklyStateInfo{
        "WeeklyStateInfo", WhenMissing::CreateEmpty, {5, "weeklyStateInfo", "", WhenAbsent::Clear}};

    int TextOf(const Goal& goal) const override;
    int Points() const;
    static int PointsOf(const Goal& goal);
    // For whoever comes to the tasks in the middle of a week.
    void InitWeeklyList();
    // What its points bring now: its own, or what an event puts in its place.
    ItemReawrdInfo GiftOf(int gift) const;
    // True once its points are reached, and only once, for whoever hands it over.
    bool TakeGift(int gift);

private:
    WeeklyTaskModel();
    void BeginWeek();
    void ChooseGifts();
    List Tasks() const override;
    int ActionOf(const Goal& goal) const override;
    const std::map<int, Ways>& Places() const override;
    bool Open() const override;
    int NeededAtOnce(const Goal&) const override { return 1; }  // a week brings more of everything
    void Save() override { weeklyStateInfo.SaveSoon(); }
};
