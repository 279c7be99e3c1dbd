#pragma once

#include <vector>

#include "game/core/ItemReawrdInfo.h"

// A popup that waits for its turn.
struct DlgInfo {
    int dlgId = 0;     // which one: its opener knows
    int data = 0;      // the story, task or event that it is about
    int actId = 101;   // the event that it belongs to
    std::vector<ItemReawrdInfo> itemReawrds = {};
};
