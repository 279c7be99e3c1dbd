#pragma once

#include <cstdint>
#include <vector>

// What is remembered of events also when their run is gone, by their numbers in the calendar
class RunMemory {
public:
    // That run, or a later one, has begun before: the device's clock was put back. So has one that lies within the last, which
    // was so long: a newer calendar has moved it.
    static bool HasBegun(int event, int64_t start, int64_t length);
    static void Begin(int event, int64_t start);
    // The points that a track asks for now, step by step. Gives those that it asked for when it was played last, if a newer
    // game has others.
    static std::vector<int> FollowTables(int event, const std::vector<int>& needs);
    // The points that a run has on the track that it follows now: `moved` there from the one before, unless it comes back to one
    // that it had left, as when two devices with different tables take turns. Then those that it had there hold, with all that was
    // earned since.
    static int Change(int event, const std::vector<int>& before, const std::vector<int>& needs, int points, int moved);
    // It has earned nothing yet.
    static void BeginTrack(int event);
    // The same where each step counts its own points: what was gathered for this one keeps its part of the bar.
    static int KeepPart(int event, const std::vector<int>& needs, int step, int points);
};
