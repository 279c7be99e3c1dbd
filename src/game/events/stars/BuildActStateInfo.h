#pragma once

#include <cstdint>
#include <vector>

#include "game/core/rows/BuildActInfo.h"

// One run of a star event, and what is left of it afterwards.
struct BuildActStateInfo {
    enum State { Never, Running, Complete, Over };

    std::vector<Rec<BuildActInfo>> m_buildActList;  // its levels, none dearer than now or when it began, with what is claimed
    int actId = 101;
    int64_t startTime = 0;
    int nowLevel = 0;  // levels that are reached
    int starNum = 0;   // towards the next one
    int isbuyJQ = 0;   // the pass, which opens the paid row
    int actState = Never;
    int isRed = 0;
    int64_t buyTime = 0;
    int isOpenBuyPage = 0;  // the event's offer was shown,
    int isBuyOver = 0;      // or bought
    int tiliPanel = 0;      // levels whose stamina gift is taken
    float lastPro = 0;      // where the bar stood when the player last saw it
    int season = -1;
    int boxType = 0;  // which of two offers belongs to a run of the chest event
    int orderExtraState = 0;
    int64_t orderExtraTime = 0;
    int isbuyOrderExtra = 0;

    RECORD(BuildActStateInfo, m_buildActList, actId, startTime, nowLevel, starNum, isbuyJQ, actState, isRed, buyTime,
           isOpenBuyPage, isBuyOver, tiliPanel, lastPro, season, boxType, orderExtraState, orderExtraTime, isbuyOrderExtra);

    // A run has all levels; once these were ten.
    void AfterLoad();
};
