/*
 * Keeps one saved record for each event: when its last run began, which steps its track asked for,
 * and how many points it would have on tracks left behind. FollowTables notices that the steps
 * have changed and gives the old ones, which Change can take as `before` when it settles the
 * points on the new track.
 */
#include "game/calendar/RunMemory.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/Saved.h"

namespace {
struct LeftTrack {
    std::vector<int> needs;
    int points = 0;
    RECORD(LeftTrack, needs, points);
};
struct EventMemory {
    int event = 0;
    int64_t start = 0;            // of its last run, in the calendar
    std::vector<int> needs;       // of its track
    int arrived = 0;              // with so many points the run came to it
    std::vector<LeftTrack> left;  // others that it has followed, with what it would have there
    RECORD(EventMemory, event, start, needs, arrived, left);

    void AfterLoad() {
        arrived = std::clamp(arrived, 0, GiftTrack::kMostPoints);
        for (LeftTrack& track : left)
            track.points = std::clamp(track.points, 0, GiftTrack::kMostPoints);
        std::erase_if(left, [](const LeftTrack& track) { return track.needs.empty(); });  // it would pass for any
    }
};
}
static Saved<std::vector<EventMemory>> s_events{"eventMemory", WhenMissing::CreateEmpty, {115, "eventMemory"}};

// Adds an empty record for a new event. The reference holds only until another is added, for the
// vector may move.
static EventMemory& Of(int event) {
    auto known = std::ranges::find(s_events, event, &EventMemory::event);
    return known != s_events.end() ? *known : s_events.emplace_back(EventMemory{.event = event});
}

// A track may go on and on: it is known by the part that both lists have.
static bool AreSame(const std::vector<int>& one, const std::vector<int>& other) {
    const auto both = ptrdiff_t(std::min(one.size(), other.size()));
    return std::equal(one.begin(), one.begin() + both, other.begin());
}

bool RunMemory::HasBegun(int event, int64_t start, int64_t length) {
    const int64_t last = Of(event).start;
    // With a last start of 1000 and a length of 100, 1050 has begun and 1100 has not. A last start
    // that is still ahead of a clock known to be true doesn't count.
    return (start <= last || start < last + length) && !(last > Clock::Now() && Clock::KnowsTrueTime());
}

void RunMemory::Begin(int event, int64_t start) {
    Of(event).start = start;
    s_events.Save();
}

std::vector<int> RunMemory::FollowTables(int event, const std::vector<int>& needs) {
    EventMemory& known = Of(event);
    const std::vector<int> before = known.needs;
    if (before != needs) {
        known.needs = needs;
        s_events.Save();
    }
    // Empty also the first time, when nothing was known, and when the list only grew.
    return AreSame(before, needs) ? std::vector<int>() : before;
}

int RunMemory::Change(int event, const std::vector<int>& before, const std::vector<int>& needs, int points, int moved) {
    EventMemory& known = Of(event);
    // Goes by the old `arrived`, so it comes before that is set: arrived with 50 and now at 80,
    // every track left behind gains 30.
    for (LeftTrack& track : known.left)
        track.points += std::max(0, points - known.arrived);
    auto isHere = [&needs](const LeftTrack& track) { return AreSame(track.needs, needs); };
    auto here = std::ranges::find_if(known.left, isHere);
    // Read before the erase below, which would leave `here` dangling.
    known.arrived = here == known.left.end() ? moved : here->points;
    std::erase_if(known.left, isHere);
    if (points > 0)
        known.left.push_back({before, points});
    s_events.Save();
    return known.arrived;
}

void RunMemory::BeginTrack(int event) {
    EventMemory& known = Of(event);
    if (known.arrived == 0 && known.left.empty())
        return;
    known.arrived = 0;
    known.left.clear();
    s_events.Save();
}

int RunMemory::KeepPart(int event, const std::vector<int>& needs, int step, int points) {
    const std::vector<int> before = FollowTables(event, needs);
    const auto at = size_t(step);
    // Keeps the division from 0. `before` is empty when the tables agree, and then the points stay
    // as they are.
    const bool both = at < std::min(before.size(), needs.size()) && before[at] > 0;
    // A step that went from 100 to 150 turns 40 points into 60.
    return both ? int(int64_t(points) * needs[at] / before[at]) : points;
}
