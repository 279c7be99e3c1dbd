#pragma once

#include "engine/data/Record.h"

// A factory at one of its star levels.
struct CastleInfo {
    int sortId = 0;
    int type = 0;
    std::string itemId;
    int starLevel = 0;
    int levelUpNum = 0;  // rebuilds up to the next star, -1 at the last one
    int chanChuNum = 0;  // productions up to a rebuild, -1 for no end
    int tili = 0;
    int dorpIdNormal = 0;
    int dropIdLast = 0;
    std::vector<std::string> levelUpTimes;  // seconds
    std::vector<std::string> levelUpExps;
    int addExp = 0;

    RECORD(CastleInfo, sortId, type, itemId, starLevel, levelUpNum, chanChuNum, tili, dorpIdNormal, dropIdLast,
           levelUpTimes, levelUpExps, addExp);
};
