/*
 * Walks a trail whose state belongs to the derived class: tickets and taken ids come by reference
 * through Walk and are stored by SaveTrail. NextStep is the centre of it, since the price, the end
 * of the trail and the step to pay for all follow from its index. Callers read RewardsOf before
 * Step, because Step moves that index on.
 */
#include "game/calendar/Trail.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/GameData.h"
#include "game/core/Tables.h"
#include "game/core/rows/BookRows.h"

void Trail::AddTickets(int num) {
    Walk().tickets = std::max(0, Walk().tickets + num);
    SaveTrail();
}

bool Trail::IsTaken(const TrailStep& step) const { return Holds(Walk().taken, step.id); }

bool Trail::IsReachable(const TrailStep& step) const {
    // A step without conditions may split into one empty entry, which counts as fulfilled.
    return !IsTaken(step) && std::ranges::all_of(Split(step.needPreIds, ','), [this](const std::string& before) {
        return before.empty() || Holds(Walk().taken, before);
    });
}

size_t Trail::NextStep() const {
    auto steps = Steps();
    // A choice counts only where ways part and while it can still be reached; once taken it drops
    // out by itself, and the first reachable step follows.
    auto chosen = std::ranges::find_if(steps, [this](const auto& step) { return step->id == m_chosen && !step->needPreIds.empty() && IsReachable(*step); });
    if (chosen == steps.end())
        chosen = std::ranges::find_if(steps, [this](const auto& step) { return IsReachable(*step); });
    return size_t(chosen - steps.begin());
}

// The end is tested before the index is used, as NextStep then equals the number of steps.
bool Trail::CanStep() const { return IsWalkable() && !IsTrailDone() && Tickets() >= PriceOf(*Steps()[NextStep()]); }

std::vector<ItemReawrdInfo> Trail::Step() {
    Rec<TrailStep> step = Steps().at(NextStep());
    Walk().tickets -= PriceOf(*step);
    Walk().taken.push_back(step->id);
    // Asked after the step has joined the taken ones, so that the last step itself brings the
    // arrival gifts.
    auto besides = IsTrailDone() ? Arrive() : std::vector<ItemReawrdInfo>();
    SaveTrail();
    return besides;
}

int Trail::PriceOf(const TrailStep& step) { return ToInt(EntryAt(Split(step.needItem, ','), 1)); }

// What the next friend is waiting for, or a present for those who have all of them: "A1" is the smallest.
static int ForFriend(const std::string& code) {
    constexpr int kAllFriends = 14, kPresents = 2440, kMost = 3;
    // With "A2" and friends at 5, the second row of type 6 is sought; with 14 friends or no such
    // row it is 2440 + 2 = 2442.
    int size = std::clamp(ToInt(code.substr(1)), 1, kMost), friends = GameData::Instance().playInfo->roleLevel, found = 0;
    if (friends < kAllFriends)
        for (const auto& row : BookRows::GetTuJianBuyBigType(1))
            if (row->type == friends + 1 && ++found == size)
                return ToInt(row->itemId);
    return kPresents + size;
}

std::vector<ItemReawrdInfo> Trail::RewardsOf(const TrailStep& step) {
    if (step.type == TrailStep::Fixed)
        return GiftTrack::ParseRewards(step.reward1);
    std::vector<ItemReawrdInfo> hidden;
    for (const std::string& reward : {step.reward1, step.reward2, step.reward3}) {
        auto parts = Split(reward, ',');
        hidden.push_back({step.type == TrailStep::Balls ? ToInt(parts.at(0)) : ForFriend(parts.at(0)), ToInt(parts.at(1))});
    }
    return hidden;
}
