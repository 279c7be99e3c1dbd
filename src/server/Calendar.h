#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/Record.h"

// A timed event as designers plan it in events.json. Days are counted from a player's first sign-in: whoever comes later
// has a first day, too. Where players compare themselves, all have it at the same time.
struct PlannedEvent {
    int activity_number = 0;
    std::string description;
    int ready = 0;         // 0 announces no runs: the game can't play them yet
    double first = 0;      // day of the first run; may have decimals
    double every = 0;      // days from one run to the next; 0 for a single run
    std::string yearly;    // "12-23": a run begins on that day of every year instead
    double days = 0;       // length of a run
    int together = 0;      // 1 counts the days from the server's first hour, for everybody
    std::string activity_param;
    int scope = 1;         // 1 everywhere, 2 all but iOS, 3 iOS only
    double pace = 1;       // at which made-up rivals gather its points
    int most = 10000;      // points that a run can give the most eager: more aren't believed
    RECORD(PlannedEvent, activity_number, description, ready, first, every, yearly, days, together, activity_param, scope, pace, most);

    // The run that began last, if any, and the next few: Unix seconds, the earliest first.
    std::vector<int64_t> Starts(int64_t born, int64_t now) const;
    // The day on which a run begins, 0 being the first. What comes every so many weeks moves on through the week and the day, or
    // whoever plays on Sundays only, or always at three, would never meet it.
    double DayOf(int run) const;

private:
    bool MovesOn() const;
};
