#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "game/calendar/GiftTrack.h"
#include "game/core/ItemReawrdInfo.h"

// A level of a track with two rows
struct PassLevel {
    int id = 0;
    int needJf = 0;                       // for this level alone
    std::string rewardItem1, rewardNum1;  // free, and
    std::string rewardItem2, rewardNum2;  // golden; one for all stages of the season, or one for each: "1720,2401"
    RECORD(PassLevel, id, needJf, rewardItem1, rewardNum1, rewardItem2, rewardNum2);
};

// Levels with a gift for everybody and a golden one for who has the pass. Points pass one level at a time; what is left
// over counts for the next.
class PassTrack {
public:
    // A reward of 1 in the table is a frame for the avatar; it is paid as a currency of this number.
    static constexpr int kFrames = 2800000;

    virtual ~PassTrack() = default;

    virtual const std::vector<Rec<PassLevel>>& Levels() const = 0;
    ItemReawrdInfo RewardOf(int level, bool paid) const;
    RewardCell::State StateOf(int level, bool paid) const;
    void Claim(int level, bool paid);
    bool AnyReady() const;
    // Takes and hands over all that are ready.
    void PayAll();
    void BuyPass();
    // One that was paid for when its run was over already opens the next run's golden row.
    static void OwePass(int event);
    static bool TakeOwedPass(int event);
    bool HasPass() const { return State().pass; }

    bool AllPassed() const { return State().level >= int(Levels().size()); }
    // Points that count for the next level, and how many it needs; 0 after the last.
    std::pair<int, int> NextLevel() const;
    // Levels that are passed, and the part of the next
    float Progress() const;

protected:
    struct Fields {
        int &points, &level;
        std::vector<int> &free, &paid;  // levels whose gift is taken
        bool& pass;
    };
    virtual Fields State() const = 0;
    virtual void SaveTrack() = 0;
    // The avatar's frame that such a track may give
    virtual int Frame() const { return 0; }
    void Pass(int points);
};

// An event whose run has such a track: its record has `jifenSum`, `curLevel`, `getRewardListo`, `getRewardListt` and
// `isbuyJQ`.
template <IsRecord Run>
class PassEvent : public EventOf<Run>, public PassTrack {
public:
    PassEvent(TimedEvent::Plan plan, const std::string& key, DocumentMember::Place place)
        : EventOf<Run>(std::move(plan), key, std::move(place)) {
        run.onRead.Add(0, [this] {
            if (run)
                State().level = std::clamp(State().level, 0, int(Levels().size()));
        });
    }
    using EventOf<Run>::run;

    bool HasReward() const override { return run && AnyReady(); }
    std::pair<int, int> Goal() const override { return run ? NextLevel() : std::pair(0, 0); }
    void AddPoints(int points) {
        if (points < 1 || !this->IsOpen())
            return;
        Pass(points);
        SaveTrack();
    }

protected:
    void Begin(int64_t start, const ActivityServerInfo& entry) override {
        EventOf<Run>::Begin(start, entry);
        if (TakeOwedPass(this->GetPlan().ids.front()))
            BuyPass();
    }
    Fields State() const override {
        return {run->jifenSum, run->curLevel, run->getRewardListo, run->getRewardListt, run->isbuyJQ};
    }
    void SaveTrack() override {
        run.Save();
        GiftTrack::changed();
    }
    void PayRest() override { PayAll(); }
};
