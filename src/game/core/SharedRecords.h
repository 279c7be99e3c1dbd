#pragma once

#include "engine/data/Record.h"

// How often an event has run with one of its themes. Events with several themes choose their next one by these.
struct OpenTimesInfo {
    int id = 0;
    int opentimes = 0;
    bool complete = false;
    RECORD(OpenTimesInfo, id, opentimes, complete);

    // Counts one more run of a theme.
    static void Opened(std::vector<Rec<OpenTimesInfo>>& list, int id);
};

// Numbers as one value of a saved map.
struct ListDataClass {
    std::vector<int> data;
    RECORD(ListDataClass, data);
};

// Numbers as one row of a saved list.
struct ListInfo {
    std::vector<int> list;
    RECORD(ListInfo, list);
};
