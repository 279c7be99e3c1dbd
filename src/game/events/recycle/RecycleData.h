#pragma once

#include <string>
#include <vector>

#include "engine/data/Record.h"

// One errand of the tidy-up week.
struct RecycleTask {
    int taskId = 0;
    bool completesate = false;  // traded
    int freshTime = 0;          // how often the player has paid for another one since the morning
    bool isFirstOpen = false;   // the player was told that it can be traded
    RECORD(RecycleTask, taskId, completesate, freshTime, isFirstOpen);
};

// A week's run: two statues whose things are wanted, an errand of each size, and the points so far.
struct RecycleData {
    int lineid1 = 0, lineid2 = 0;
    int icon1 = 0, icon2 = 0;
    int64_t openTime = 0;  // its Tuesday's midnight; 0 when it is settled
    int lastTime = 0;
    int cureScore = 0;
    std::vector<int> getscrorerewards;
    Rec<RecycleTask> task1, taks2, task3;
    RECORD(RecycleData, lineid1, lineid2, icon1, icon2, openTime, lastTime, cureScore, getscrorerewards, task1, taks2, task3);
};

// Whether the player still cares for it
struct RecycleOpenParameters {
    int opentimes = 0;
    int notCanYu = 0;      // runs without a single point, one after another
    int notopentime = 0;   // Tuesdays on which it stayed away
    int64_t lastopentime = 0;  // the last of them
    RECORD(RecycleOpenParameters, opentimes, notCanYu, notopentime, lastopentime);
};

// What an errand asks for, and what it gives. "A,2,3" are three things of the second step of the first statue's family;
// B is the second statue, anything else the one that the player works towards. D are boxes.
struct RecycleConfig {
    int id = 0;
    int grade = 0;
    std::string needitem1, needitem2, needitem3;
    std::string reward1;
    std::string reward2;  // an item and its number
    int reward3 = 0;      // points
    RECORD(RecycleConfig, id, grade, needitem1, needitem2, needitem3, reward1, reward2, reward3);
};

// A gift for points, for each stage of the season.
struct RecycleReward {
    int id = 0;
    int needScore = 0;
    std::string seasonreards, seansonnum;
    RECORD(RecycleReward, id, needScore, seasonreards, seansonnum);
};
