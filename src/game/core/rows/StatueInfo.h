/*
 * Holds plain data, one row for each pairing of a statue type and a star; numbers start at 0.
 */
#pragma once

#include "engine/data/Record.h"

// A statue at one of its stars.
struct StatueInfo {
    int statueType = 0;
    int star = 0;
    std::string itemId;
    int needExp = 0;
    int needTiLi = 0;
    int cdTime = 0;  // hours
    int addExp = 0;
    int dropId = 0;
    std::vector<std::string> rewardList;
    int animalId = 0;
    int dropAniamlNum = 0;
    int animalId2 = 0;
    int dropAnimalNum2 = 0;
    std::vector<std::string> redAnimalList;
    float redDopPro = 0;

    // Names the fields in the order of their declaration; a new field belongs in both places.
    RECORD(StatueInfo, statueType, star, itemId, needExp, needTiLi, cdTime, addExp, dropId, rewardList, animalId,
           dropAniamlNum, animalId2, dropAnimalNum2, redAnimalList, redDopPro);
};
