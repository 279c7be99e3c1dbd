#pragma once

#include "engine/data/Record.h"

// A habitat of the zoo.
struct ZooRoomConfig {
    std::string itemId;
    std::string activeId;
    std::string rewardId;

    RECORD(ZooRoomConfig, itemId, activeId, rewardId);
};
