#pragma once

#include <vector>

#include "engine/data/Record.h"

// One of today's tasks
struct MonthlyPassTaskState {
    int id = 0;
    int completstar = 0;
    bool iscomplete = false;
    int completeNum = 0;
    RECORD(MonthlyPassTaskState, id, completstar, iscomplete, completeNum);
};

struct MonthlyPassInfo {
    int actid = 0;  // which of the passes it is
    int64_t opentime = 0;
    int curscore = 0;  // towards the next level
    int curlevel = 0;  // goes on after the last one
    int maxscoreuse = 0;  // points after the last level, in this week
    int rewardtimes = 0;  // surprises that they have brought
    std::vector<int> normallevelRewardStates, payviprewardStates;  // levels whose free, and whose golden gift is taken
    std::vector<int> activitylevels;  // those that are reached
    bool isvip = false;
    int remaintime = 0;  // how long it lasts, in seconds
    bool reducetimecd = false;  // things are built faster until it ends
    int activitylandscore = 0;  // points from the island that is open now
    bool hadCostume = false;  // its costume was won before it began
    std::vector<Rec<MonthlyPassTaskState>> monthlyPassTaskStates;
    RECORD(MonthlyPassInfo, actid, opentime, curscore, curlevel, maxscoreuse, rewardtimes, normallevelRewardStates, payviprewardStates,
           activitylevels, isvip, remaintime, reducetimecd, activitylandscore, hadCostume, monthlyPassTaskStates);
    void AfterLoad();
};

// How often one of the passes that take turns has come
struct MonthlyOpenTime {
    int id = 0;
    int opentimes = 0;
    bool iscomplete = false;  // its costume is won
    RECORD(MonthlyOpenTime, id, opentimes, iscomplete);
};

struct MonthlyPassState {
    Rec<MonthlyPassInfo> monthlyPassInfo;
    std::vector<Rec<MonthlyOpenTime>> monthlyOpenTimes;
    int activityid = 0;  // the last one that came
    RECORD(MonthlyPassState, monthlyPassInfo, monthlyOpenTimes, activityid);
};
