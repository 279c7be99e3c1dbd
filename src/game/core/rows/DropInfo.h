#pragma once

#include "engine/data/Record.h"

// What may fall out of something: certain things, groups of random ones, and materials by role and statue level.
struct DropInfo {
    int dropId = 0;
    std::string desc;
    std::string fixedDrop;
    std::string randomDropNum;
    std::string randomDrop;
    std::string roleNum;
    std::string diaoXiangNum;
    std::string diaoXiangWeight;
    std::vector<std::string> roleCaiLiaos;
    std::vector<std::string> diaoXiangCaiLiaos;
    std::string seasondropstr;

    // The random groups of a season's stage, the first being 1.
    std::string GetSeasonDrops(int stage) const;

    RECORD(DropInfo, dropId, desc, fixedDrop, randomDropNum, randomDrop, roleNum, diaoXiangNum, diaoXiangWeight,
           roleCaiLiaos, diaoXiangCaiLiaos, seasondropstr);
};
