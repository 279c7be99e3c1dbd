/*
 * Turns points into levels, and passed levels into a free gift and, with the pass, a golden one.
 * State() hands out references into the run, so a change lands there at once but is kept only by
 * SaveTrack, which Pass and Climb leave to their caller. Passes paid for too late wait in the
 * Store until a run takes them or PayBack turns them into gems.
 */
#include "game/calendar/PassTrack.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/calendar/RunMemory.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/GameModelManager.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ShopRows.h"
#include "game/ui/PaidTwice.h"
#include "game/ui/Rewards.h"

// An empty column reads as 1: one piece for a number, and for an item the id that GiftOf swaps for
// the event's own reward.
static int Now(const std::string& list) { return ToInt(GiftTrack::ForSeason(Split(list.empty() ? "1" : list, ','))); }

std::vector<ItemReawrdInfo> PassTrack::GiftOf(int level, bool paid) const {
    const PassLevel& row = *Levels().at(size_t(level));
    if (paid && !SellsPass())
        return {};
    std::vector<ItemReawrdInfo> own = row.rewardList.empty()
        ? std::vector{ItemReawrdInfo{Now(paid ? row.rewardItem2 : row.rewardItem1), Now(paid ? row.rewardNum2 : row.rewardNum1)}}
        : GiftTrack::ParseRewards(GiftTrack::ForSeason(row.rewardList));
    // A Frame() of 12 gives item 2800012; 0 gives the box.
    for (ItemReawrdInfo& reward : own)
        if (reward.itemId == 1)
            reward.itemId = Frame() ? kFrames + Frame() : ItemIds::kRoyalBox;  // for who had the frame before
    return Replaced::Or(std::move(own), TrackOf(), level + 1, paid);
}

RewardCell::State PassTrack::StateOf(int level, bool paid) const {
    Fields run = State();
    // HasPass is also false for a track without a golden row, so run.paid isn't touched there.
    if (paid && !HasPass())
        return RewardCell::Locked;
    if (Holds(paid ? *run.paid : run.free, Levels()[size_t(level)]->id))
        return RewardCell::Taken;
    return level < run.level ? RewardCell::Ready : RewardCell::Waiting;
}

void PassTrack::Claim(int level, bool paid) {
    (paid ? *State().paid : State().free).push_back(Levels()[size_t(level)]->id);
    SaveTrack();
}

// A damaged record may speak of more levels than there are.
int PassTrack::LevelsReached() const { return std::min(State().level, int(Levels().size())); }

bool PassTrack::AnyReady() const {
    for (int level = 0; level < LevelsReached(); ++level)
        if (StateOf(level, false) == RewardCell::Ready || StateOf(level, true) == RewardCell::Ready)
            return true;
    return false;
}

void PassTrack::PayAll() {
    std::vector<ItemReawrdInfo> rewards;
    for (int level = 0; level < LevelsReached(); ++level)
        for (bool paid : {false, true})
            if (StateOf(level, paid) == RewardCell::Ready) {
                std::ranges::copy(GiftOf(level, paid), std::back_inserter(rewards));
                // Marked as taken before anything is handed over, so no gift is still ready when
                // Rewards::Give runs.
                Claim(level, paid);
            }
    Rewards::Give(rewards);
}

void PassTrack::BuyPass() {
    *State().pass = true;
    SaveTrack();
}

// Their events, and what was paid in money: "3000;46,4.99;"
constexpr const char* kOwed = "owedPasses";

static int NumberOf(const std::string& owed) { return ToInt(Split(owed, ',').front()); }
static std::string PriceOf(const std::string& owed) {
    const std::vector<std::string> pieces = Split(owed, ',');
    return pieces.size() > 1 ? pieces[1] : "";
}

// The first that fits; an empty text for none
template <class Fits>
static std::string TakeOwed(Fits fits) {
    std::vector<std::string> all = Split(Store::Text(kOwed), ';');
    auto found = std::ranges::find_if(all, fits);
    if (found == all.end())
        return {};
    // Only this entry leaves the stored list; a second one for the same event stays for later.
    const std::string taken = *found;
    all.erase(found);
    Store::SetText(kOwed, Join(all, ";"));
    return taken;
}

void PassTrack::OwePass(int event, const std::string& priceKey) {
    Store::SetText(kOwed, Store::Text(kOwed) + ToText(event) + (priceKey.empty() ? "" : "," + priceKey) + ";");
}

bool PassTrack::TakeOwedPass(int event) {
    return !TakeOwed([=](const std::string& owed) { return NumberOf(owed) == event; }).empty();
}

// What only a newer game knows waits for it.
bool PassTrack::PayBack() {
    // Takes one entry at most per call. Those of unknown or still awaited events, or without a
    // product for their price, stay stored.
    const std::string owed = TakeOwed([](const std::string& one) {
        const TimedEvent* event = TimedEvent::Of(NumberOf(one));
        return event && !event->IsAwaited() && ShopRows::GetProduct("android", PriceOf(one));
    });
    if (!owed.empty())
        GiveGemsFor(PriceOf(owed));
    return !owed.empty();
}

void PassTrack::Pass(int points) {
    if (AllPassed())
        return;
    Fields run = State();
    run.points += points;
    // One level at most per call: with 100 needed, 250 points give one level and leave 150 for the
    // next.
    if (int needed = Levels()[size_t(run.level)]->needJf; run.points >= needed) {
        run.points -= needed;
        ++run.level;
    }
}

void PassTrack::Climb(int points) {
    Pass(points);
    // Pass(0) adds nothing and spends what is left over: 150 points against 100 pass one more
    // level and leave 50.
    while (!AllPassed() && NextLevel().first >= NextLevel().second)
        Pass(0);
}

void PassTrack::FollowTables() {
    std::vector<int> needs;
    for (const Rec<PassLevel>& level : Levels())
        needs.push_back(level->needJf);
    const int before = State().points;
    State().points = RunMemory::KeepPart(TrackOf(), needs, LevelsReached(), before);
    if (State().points != before)
        SaveTrack();
}

// A dialog may outlive the run.
static bool IsGone(const PassTrack& track) {
    const auto* event = dynamic_cast<const TimedEvent*>(&track);
    return event && !event->HasRun();
}

std::pair<int, int> PassTrack::NextLevel() const {
    // IsGone is asked first, since an event's State() reads through its run.
    return IsGone(*this) || AllPassed() ? std::pair(0, 0) : std::pair(State().points, Levels()[size_t(State().level)]->needJf);
}

float PassTrack::Progress() const {
    if (IsGone(*this))
        return 0;
    auto [points, needed] = NextLevel();
    // Capped at 0.99 so that leftover points don't look like a passed level: level 2 with 150 of
    // 100 gives 2.99. After the last level needed is 0, and nothing is divided.
    return float(LevelsReached()) + (needed ? std::min(float(points) / float(needed), 0.99f) : 0);
}
