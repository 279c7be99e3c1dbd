/*
 * Works out where points stand on a track, which gifts they open, and how both carry over when the
 * tables change. A gift's state isn't stored: StateOf derives it from the points and the list of
 * taken needs, and AnyReady, AllTaken and PayAll build on it. FollowTables moves points and taken
 * needs by the same rule, so they go on matching the gifts.
 */
#include "game/calendar/GiftTrack.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/calendar/RunMemory.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/ui/Rewards.h"

std::vector<ItemReawrdInfo> Replaced::Or(std::vector<ItemReawrdInfo> own, int event, int level, bool golden) {
    gift(event, level, golden, own);
    return own;
}

std::vector<GiftTrack::Gift> GiftTrack::Gifts() const {
    auto gifts = OwnGifts();
    for (size_t i = 0; i < gifts.size(); ++i)
        gifts[i].rewards = Replaced::Or(std::move(gifts[i].rewards), TrackOf(), int(i) + 1);
    return gifts;
}

int GiftTrack::Reached() const {
    // What a gift holds doesn't matter for the count, so replacements aren't asked for.
    auto gifts = OwnGifts();
    return int(std::ranges::count_if(gifts, [this](const Gift& gift) { return Points() >= gift.needed; }));
}

RewardCell::State GiftTrack::StateOf(const Gift& gift) const {
    if (Holds(Taken(), gift.needed))
        return RewardCell::Taken;
    return Points() < gift.needed ? RewardCell::Waiting : RewardCell::Ready;
}

bool GiftTrack::AnyReady() const {
    auto gifts = Gifts();
    return std::any_of(gifts.begin(), gifts.end(), [this](const Gift& gift) { return StateOf(gift) == RewardCell::Ready; });
}

bool GiftTrack::AllTaken() const {
    auto gifts = Gifts();
    // A track without gifts counts as all taken.
    return std::all_of(gifts.begin(), gifts.end(), [this](const Gift& gift) { return StateOf(gift) == RewardCell::Taken; });
}

int GiftTrack::Next() const {
    int last = 0;
    // With needs of 10, 30 and 60, 30 points give 60, since a need just met is passed over. Beyond
    // 60 it stays 60, and without gifts it is 0.
    for (const Gift& gift : Gifts())
        if (last = gift.needed; last > Points())
            break;
    return last;
}

void GiftTrack::Take(const Gift& gift) {
    if (StateOf(gift) != RewardCell::Ready)
        return;
    Taken().push_back(gift.needed);
    SaveTrack();
}

// Where points stand on a track, at the same place of another
static int Moved(int points, const std::vector<int>& before, const std::vector<int>& now) {
    // Steps are the needs already met. From {10, 30} to {20, 60}, 20 points are halfway to the
    // second gift and become 40, while a taken need of 10 becomes exactly 20.
    const size_t steps = size_t(std::ranges::upper_bound(before, points) - before.begin()), both = std::min(before.size(), now.size());
    auto at = [](const std::vector<int>& track, size_t step) { return step ? track[step - 1] : 0; };
    // Past the last step that both tracks have, the distance to it is kept: 35 becomes 65 in the
    // same example.
    if (steps >= both)
        return points + at(now, both) - at(before, both);
    const int from = at(before, steps), to = at(now, steps);
    return to + int(int64_t(points - from) * (now[steps] - to) / std::max(1, before[steps] - from));
}

void GiftTrack::FollowTables(int& points) {
    std::vector<int> needs;
    for (const Gift& gift : OwnGifts())
        needs.push_back(gift.needed);
    if (points == 0)
        RunMemory::BeginTrack(TrackOf());
    const std::vector<int> before = RunMemory::FollowTables(TrackOf(), needs);
    if (before.empty())
        return;
    for (int& taken : Taken())
        taken = Moved(taken, before, needs);
    // The points offered here are at least the old ones, even where the new track asks for less.
    points = RunMemory::Change(TrackOf(), before, needs, points, std::max(points, Moved(points, before, needs)));
    SaveTrack();
}

void GiftTrack::PayAll() {
    std::vector<ItemReawrdInfo> rewards;
    for (const Gift& gift : Gifts())
        if (StateOf(gift) == RewardCell::Ready) {
            // The loop runs over a copy, so noting a gift doesn't disturb it. All are noted before
            // the rewards go out together.
            Take(gift);
            std::ranges::copy(gift.rewards, std::back_inserter(rewards));
        }
    if (!rewards.empty())
        Rewards::Give(rewards);
}

std::vector<ItemReawrdInfo> GiftTrack::ParseRewards(const std::string& text) {
    std::vector<ItemReawrdInfo> rewards;
    for (const std::string& pair : Split(text, ';'))
        if (auto parts = Split(pair, ','); parts.size() == 2)
            rewards.push_back({ToInt(parts[0]), ToInt(parts[1])});
    return rewards;
}

std::string GiftTrack::ForSeason(const std::vector<std::string>& stages) {
    // A negative stage reads the first entry.
    return EntryAt(stages, std::max(0, PlayerView::Now().seasonStage()));
}
