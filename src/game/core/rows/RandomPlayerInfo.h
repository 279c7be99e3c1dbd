/*
 * Carries an invented opponent's id, name and two image strings.
 */
#pragma once

#include "engine/data/Record.h"

// A made-up rival.
struct RandomPlayerInfo {
    int id = 0;
    std::string name;
    std::string headImg;
    std::string headKImg;

    RECORD(RandomPlayerInfo, id, name, headImg, headKImg);
};
