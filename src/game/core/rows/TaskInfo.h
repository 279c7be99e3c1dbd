#pragma once

#include "engine/data/Record.h"

// A main task: what counts for it, how often, and what it pays.
struct TaskInfo {
    // Types for which several parts of the game work
    enum Type { Make = 1, MeetFriend = 2, WakeStatue = 3, Fell = 6, BuildFarm = 15, BuildStreet = 33 };

    int taskId = 0;
    std::string taskIcon;
    int taskType = 0;
    std::string canshu;
    int jindu = 0;
    std::string namestr;
    int sortIndex = 0;
    std::string rewards;
    int descType = 0;
    std::string descStr;
    std::string wish;  // the line that says why, where it isn't the last of the story that hands the task out

    RECORD(TaskInfo, taskId, taskIcon, taskType, canshu, jindu, namestr, sortIndex, rewards, descType, descStr, wish);
};
