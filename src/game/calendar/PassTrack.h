#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "game/calendar/GiftTrack.h"
#include "game/core/ItemReawrdInfo.h"

// A level of a track
struct PassLevel {
    int id = 0;
    int needJf = 0;                       // for this level alone
    std::string rewardItem1, rewardNum1;  // free, and
    std::string rewardItem2, rewardNum2;  // golden; one for all stages of the season, or one for each: "1720,2401"
    std::vector<std::string> rewardList;  // or free things that come together, for each stage: "1720,1;2078,30"
    RECORD(PassLevel, id, needJf, rewardItem1, rewardNum1, rewardItem2, rewardNum2, rewardList);
};

// Levels with a gift for everybody, and perhaps a golden one for who has the pass. Points pass one level at a time; what is
// left over counts for the next.
class PassTrack {
public:
    // Every frame for the avatar can be a reward: this number and its own. A reward of 1 in the table is the event's.
    static constexpr int kFrames = 2800000;

    // Where a run keeps them
    struct Fields {
        int &points, &level;
        std::vector<int>& free;  // levels whose gift is taken
        std::vector<int>* paid = nullptr;  // and with a golden row
        bool* pass = nullptr;
    };
    virtual ~PassTrack() = default;

    virtual const std::vector<Rec<PassLevel>>& Levels() const = 0;
    virtual void AddPoints(int points) = 0;
    // None in a row that the track doesn't have
    std::vector<ItemReawrdInfo> GiftOf(int level, bool paid) const;
    RewardCell::State StateOf(int level, bool paid) const;
    void Claim(int level, bool paid);
    bool AnyReady() const;
    // Takes and hands over all that are ready.
    void PayAll();
    void BuyPass();
    // One that was paid for when its run was over already opens the next run's golden row. Where it has a price in money, it waits
    // only as long as a run can still be joined.
    static void OwePass(int event, const std::string& priceKey = {});
    static bool TakeOwedPass(int event);
    // Gives gems for one that waits in vain. False when there is none.
    static bool PayBack();
    bool SellsPass() const { return State().pass; }
    bool HasPass() const { return SellsPass() && *State().pass; }

    bool AllPassed() const { return State().level >= int(Levels().size()); }
    // Points that count for the next level, and how many it needs; 0 after the last.
    int LevelsReached() const;
    std::pair<int, int> NextLevel() const;
    // Levels that are passed, and the part of the next
    float Progress() const;

protected:
    // The event whose track it is
    virtual int TrackOf() const = 0;
    virtual Fields State() const = 0;
    virtual void SaveTrack() = 0;
    // The avatar's frame that such a track may give
    virtual int Frame() const { return 0; }
    void Pass(int points);
    // The same, for as many levels as they reach
    void Climb(int points);
    // A newer game may ask for other points: the next level's bar keeps its part.
    void FollowTables();
};

// An event whose run has such a track. Its record says which of its fields are the track's:
//     PassTrack::Fields Track() { return {jifenSum, curLevel, getRewardList}; }
template <IsRecord Run>
class PassEvent : public EventOf<Run>, public PassTrack {
public:
    PassEvent(TimedEvent::Plan plan, const std::string& key, DocumentMember::Place place)
        : EventOf<Run>(std::move(plan), key, std::move(place)) {
        run.onRead.Add([this] {
            if (!run)
                return;
            State().level = std::clamp(State().level, 0, int(Levels().size()));
            State().points = std::clamp(State().points, 0, GiftTrack::kMostPoints);
        });
        run.onRead.Add(Heard::Last, [this] { FollowTables(); });  // when the event has checked its own
    }
    using EventOf<Run>::run;

    bool HasReward() const override { return run && AnyReady(); }
    std::pair<int, int> Goal() const override { return run ? NextLevel() : std::pair(0, 0); }
    void AddPoints(int points) override {
        if (points < 1 || !this->IsOpen())
            return;
        int before = State().level;
        Pass(points);
        SaveTrack();
        this->Reached(before, State().level);
    }

protected:
    int TrackOf() const override { return this->GetPlan().ids.front(); }
    void Begin(int64_t start, const ActivityServerInfo& entry) override {
        EventOf<Run>::Begin(start, entry);
        if (SellsPass() && TakeOwedPass(this->GetPlan().ids.front()))
            BuyPass();
    }
    Fields State() const override { return run->Track(); }
    void SaveTrack() override {
        run.Save();
        GiftTrack::changed();
    }
    void FollowTables() override {
        if (run)
            PassTrack::FollowTables();
    }
    // What a large merge had left over for further levels was earned in time.
    void Ending() override {
        Climb(0);
        SaveTrack();
    }
    void PayRest() override { PayAll(); }
};
