#pragma once

#include <string>

// What a small task beside the story asks for and pays, whichever list it stands in.
struct Goal {
    enum State { Done, Running, Claimed };

    std::string icon;
    int needNum = 0;
    std::string rewards;
    int completeNum = 0;
    int isReward = Running;
};
