#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/core/Clock.h"
#include "game/core/Unseen.h"

// An event has one run at a time. One that only another version knows waits, unseen, until a version knows it; then it goes on, and
// one that was begun meanwhile follows it, for as long as it still had: neither may have been paid for in vain. An event asks for
// this when its record has been read and when a run is over, and saves the record when it is told so.
//     if (ChooseRun(info, info->run, &BakeryInfo::openTime, LengthOf, IsKnown))
//         info.Save();
template <class Run, class Length, class Test>
bool ChooseRun(SaveSlot& record, Rec<Run>& now, int64_t Run::*start, Length length, Test isKnown) {
    constexpr size_t kMost = 3;  // that wait: each pays what it has earned, and a damaged save may hold any number
    const Unseen beside(record, "runs");
    std::vector<Rec<Run>> runs = beside.Kept<Rec<Run>>();
    const bool waited = !runs.empty();
    const Rec<Run> before = now;
    if (before)
        runs.push_back(before);
    std::erase_if(runs, [=](const Rec<Run>& run) { return (*run).*start == 0; });
    std::ranges::stable_sort(runs, {}, [=](const Rec<Run>& run) { return (*run).*start; });
    const auto first = std::ranges::find_if(runs, [&](const Rec<Run>& run) { return isKnown(*run); });
    now = first == runs.end() ? nullptr : *first;
    if (now)
        runs.erase(first);
    if (now && before && now != before && isKnown(*before))
        (*before).*start += std::clamp<int64_t>((*now).*start + length(*now) - Clock::Now(), 0, length(*now));
    runs.resize(std::min(runs.size(), kMost));
    const bool changes = waited || !runs.empty();
    if (changes)
        beside.Keep(std::move(runs));
    return changes;
}
