#pragma once

#include "engine/data/Record.h"

// One timed event in the server's calendar, kept as it was sent.
struct ActivityServerInfo {
    int activity_number = 0;  // the event's id
    int id = 0;
    std::string description;
    int is_always_valid = 0;
    std::string activity_time;   // Unix seconds at which its runs begin, joined by commas, in any order
    int status = 0;
    std::string activity_param;  // as its event reads it
    int scope = 0;
    RECORD(ActivityServerInfo, activity_number, id, description, is_always_valid, activity_time, status, activity_param,
           scope);

    // Whether it counts on this platform: 1 is for all, 2 for this one, 3 for the other.
    bool GetScopeOpen() const { return scope == 1 || scope == 2; }
};
