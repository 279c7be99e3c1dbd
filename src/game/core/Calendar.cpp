/*
 * Answers which runs of a server event are under way. Find drops events that are unlisted or out
 * of scope, Starts parses and sorts their times, and AllBegun keeps those whose window contains
 * the present.
 */
#include "game/core/Calendar.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/core/CommondInfo.h"

bool Calendar::IsKnown() { return !CommondInfo::activityDic.Empty(); }

Rec<ActivityServerInfo> Calendar::Find(int id) {
    Rec<ActivityServerInfo> event = CommondInfo::activityDic.Get(id);
    return event && event->GetScopeOpen() ? event : nullptr;
}

std::vector<int64_t> Calendar::Starts(const ActivityServerInfo& event) {
    std::vector<int64_t> starts;
    for (const std::string& start : Split(event.activity_time, ','))
        if (int64_t time = ToInt64(start); time > 0)
            starts.push_back(time);
    std::sort(starts.begin(), starts.end());
    return starts;
}

std::vector<int64_t> Calendar::AllBegun(int id, int64_t window) {
    Rec<ActivityServerInfo> event = Find(id);
    if (!event)
        return {};
    std::vector<int64_t> starts = Starts(*event);
    // The start is included and the end is not: 500 with a window of 100 counts from 500 to 599.
    std::erase_if(starts, [=, now = Clock::Now()](int64_t start) { return start > now || now >= start + window; });
    return starts;
}

int64_t Calendar::Begun(int id, int64_t window) {
    std::vector<int64_t> starts = AllBegun(id, window);
    // The front is the earliest, because erasing keeps the sorted order.
    return starts.empty() ? 0 : starts.front();
}
