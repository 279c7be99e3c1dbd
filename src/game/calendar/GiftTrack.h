#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/core/Clock.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/ui/RewardCell.h"

// Something else may take the place of what a track gives on one of its levels, for as long as another event wants it so.
// Whoever shows, describes or pays a gift asks here first.
struct Replaced {
    // Fills in what is given instead. Levels count from 1; an event is known by its first number in the calendar.
    static inline Hook<void(int event, int level, bool golden, std::vector<ItemReawrdInfo>& gift)> gift;
    static std::vector<ItemReawrdInfo> Or(std::vector<ItemReawrdInfo> own, int event, int level, bool golden = false);
};

// Gifts that points reach one after another. Points are never spent; a gift that is taken is remembered by the points that
// it needs, so no two need the same. `FollowTables` sees to it when these change.
class GiftTrack {
public:
    static constexpr int kMostPoints = 100000;  // of any run
    struct Gift {
        int needed = 0;
        std::vector<ItemReawrdInfo> rewards = {};
    };
    virtual ~GiftTrack() = default;

    // As they are given now
    std::vector<Gift> Gifts() const;
    virtual int Points() const = 0;
    virtual void AddPoints(int points) = 0;
    RewardCell::State StateOf(const Gift& gift) const;
    bool AnyReady() const;
    bool AllTaken() const;
    // The points of the next gift, or of the last one.
    int Next() const;
    // How many the points have reached, taken or not
    int Reached() const;
    // Notes that it is taken; who calls hands it over.
    virtual void Take(const Gift& gift);
    // Takes and hands over all that are ready.
    void PayAll();

    // Those that a table's rows tell (EventItems.h has two kinds of rows)
    template <class Row>
    static std::vector<Gift> GiftsOf(const std::vector<Rec<Row>>& rows) {
        std::vector<Gift> gifts;
        for (const Rec<Row>& row : rows)
            gifts.push_back(row->AsGift());
        return gifts;
    }
    // "1720,1;2078,30"
    static std::vector<ItemReawrdInfo> ParseRewards(const std::string& text);
    // A table's column that has an entry for each stage of the season.
    static std::string ForSeason(const std::vector<std::string>& stages);

    // Points or gifts of some event have changed.
    static inline Hook<void()> changed;

protected:
    // Its own, in rising order
    virtual std::vector<Gift> OwnGifts() const = 0;
    // The event whose track it is
    virtual int TrackOf() const = 0;
    virtual std::vector<int>& Taken() const = 0;
    virtual void SaveTrack() = 0;
    // A newer game may ask for other points: what was taken stays taken, and what was reached is reached.
    void FollowTables(int& points);
};

// An event whose run has such a track: its record has `jifenSum` and `getRewardList`, or names its points otherwise.
//     struct BakeryInfo { int64_t openTime = 0; int jifenSum = 0; std::vector<int> getRewardList; RECORD(…); };
//     class BakeryEvent : public TrackEvent<BakeryInfo> { … std::vector<Gift> OwnGifts() const override; };
template <IsRecord Run, int Run::*kPoints = &Run::jifenSum>
class TrackEvent : public EventOf<Run>, public GiftTrack {
public:
    TrackEvent(TimedEvent::Plan plan, const std::string& key, DocumentMember::Place place)
        : EventOf<Run>(std::move(plan), key, std::move(place)) {
        run.onRead.Add([this] {
            if (run)
                (*run).*kPoints = std::clamp((*run).*kPoints, 0, kMostPoints);
        });
        run.onRead.Add(Heard::Last, [this] { FollowTables(); });  // when the event has checked its own
    }
    using EventOf<Run>::run;

    int Points() const override { return run ? (*run).*kPoints : 0; }
    bool HasReward() const override { return run && AnyReady(); }
    std::pair<int, int> Goal() const override { return {Points(), Next()}; }
    void AddPoints(int points) override {
        if (points < 1 || !this->IsOpen())
            return;
        int before = GiftTrack::Reached();
        (*run).*kPoints += points;
        SaveTrack();
        TimedEvent::Reached(before, GiftTrack::Reached());
    }

protected:
    int TrackOf() const override { return this->GetPlan().ids.front(); }
    std::vector<int>& Taken() const override { return run->getRewardList; }
    void SaveTrack() override {
        run.Save();
        changed();
    }
    void FollowTables() override {
        if (this->HasRun())
            GiftTrack::FollowTables((*run).*kPoints);
    }
    void PayRest() override { PayAll(); }
};

// The same for a run that is over as soon as everything is done. Its record has `isOver` besides, and stays until the next
// run, which comes when this one's time is up.
template <IsRecord Run>
class GoalEvent : public TrackEvent<Run> {
public:
    using TrackEvent<Run>::TrackEvent;
    using TrackEvent<Run>::run;

protected:
    int64_t OpenTime() const override { return run && !run->isOver ? run->openTime : 0; }
    bool HasPlayed(int64_t start) const override {
        return run && (run->openTime == start || Clock::Since(run->openTime) < this->Length());
    }
    void Forget() override {
        run->isOver = true;
        this->SaveTrack();
    }
};
