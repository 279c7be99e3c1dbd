// What runs keep through new tables, and what is remembered when they are gone.
#include "EventTest.h"
#include "game/events/candy/CandySprintEvent.h"
#include "game/events/cave/PotholingEvent.h"
#include "game/events/fireworks/FireworksEvent.h"
#include "game/shop/passes/MonthlyPass.h"

namespace {
// Checks how runs that were saved under one table of gifts are carried over to another. The events
// are singletons that outlive a test, so TearDown clears the runs that the tests put into them
// before the base class cleans up.
class RunMemoryTest : public EventTest {
protected:
    void TearDown() override {
        FireworksEvent::Instance().run.Clear();
        CandySprintEvent::Instance().run.Clear();
        PotholingEvent::Instance().run.Clear();
        MonthlyPass::Instance().state.Clear();
        EventTest::TearDown();
    }
    // What the store holds of tracks, as a game with other tables left it
    static void Remembers(const std::string& tracks) {
        // Puts the tables of an earlier game in place of the remembered ones. Changing the store
        // isn't enough: the slot holds its own copy in memory, which Read replaces.
        for (SaveSlot* slot : SaveSlot::All())
            if (slot->Key() == "eventMemory") {
                Store::SetText("eventMemory", "{\"traget\":[" + tracks + "]}");
                slot->Read();
            }
    }
};
}

TEST_F(RunMemoryTest, TakenGiftsStayTakenAndReachedOnesReached) {
    auto& event = FireworksEvent::Instance();
    const auto gifts = event.Gifts();
    // In both cases the first and third gifts are taken and the second is reached but not taken:
    // 35 points lie past 20 and 31 but not 4000, and 91000 lie past 80000 and 90000 but not 95000.
    // The states have to follow the position of a gift in its table, not the number it needed.
    const struct { std::string before; std::vector<int> taken; int points; } cases[] = {
        {R"({"event":29,"needs":[7,20,31,4000]})", {7, 31}, 35},
        {R"({"event":29,"needs":[70000,80000,90000,95000]})", {70000, 90000}, 91000},
    };
    for (const auto& [before, taken, points] : cases) {
        SCOPED_TRACE(before);
        event.run = std::make_shared<FireworksInfo>(FireworksInfo{.openTime = Clock::Now(), .jifenSum = points, .getRewardList = taken});
        event.run.Save();
        Remembers(before);
        // The second reading stands for another start of the game. By then the move to the present
        // table has happened once, and it must not disturb what it gave.
        for (int start = 0; start < 2; ++start) {
            event.run.Read();
            EXPECT_EQ(event.StateOf(gifts[0]), RewardCell::Taken);
            EXPECT_EQ(event.StateOf(gifts[1]), RewardCell::Ready);
            EXPECT_EQ(event.StateOf(gifts[2]), RewardCell::Taken);
            // The move may raise the points, so that a reached gift stays reached where it now
            // needs more, but it may not take any away.
            EXPECT_GE(event.Points(), points);
        }
    }
}

// Two devices take turns, and one of them has other tables. What was earned counts on both, once.
TEST_F(RunMemoryTest, PointsThatGoToAndFroDoNotGrow) {
    // A track that lives in memory, with a table the test can swap. Follow puts in the new table
    // first and then lets FollowTables move points and taken gifts over to it.
    struct Track : GiftTrack {
        std::vector<Gift> OwnGifts() const override {
            std::vector<Gift> gifts;
            for (int need : needs)
                gifts.push_back({need});
            // With goesOn the track has no last gift: steps as wide as the first need are added
            // until one lies beyond the points. With needs 100, 300, 900 and 950 points, one gift
            // at 1000 is added. The first need must be above zero, or this would not end.
            while (goesOn && gifts.back().needed <= points)
                gifts.push_back({gifts.back().needed + needs.front()});
            return gifts;
        }
        int Points() const override { return points; }
        void AddPoints(int more) override { points += more; }
        int TrackOf() const override { return 9999; }
        std::vector<int>& Taken() const override { return taken; }
        void SaveTrack() override {}
        void Follow(std::vector<int> table) {
            needs = std::move(table);
            FollowTables(points);
        }
        std::vector<int> needs;
        mutable std::vector<int> taken;
        int points = 0;
        bool goesOn = false;
    } track;
    const std::vector<int> own{100, 300, 900}, other{700, 1500, 5000}, third{50, 60, 70};
    track.Follow(own);
    track.AddPoints(950);
    track.Follow(other);
    // 950 points are 50 more than the last gift at 900, so they become 50 more than the last one
    // at 5000.
    EXPECT_EQ(track.Points(), 5050) << "those beyond the last gift move along";
    for (int run = 0; run < 4; ++run) {
        SCOPED_TRACE(run);
        // Runs 0 and 1 have a track that ends, runs 2 and 3 one that goes on. Each kind is played
        // twice, so that the second time begins with what the first left in the memory.
        track.goesOn = run > 1;
        const int more = track.goesOn ? 700 : 5;
        track.points = 0;
        track.taken.clear();
        track.Follow(own);
        track.AddPoints(310);
        track.taken = {100};
        track.Follow(other);
        // 310 points have reached the second gift at 300, so the other table has to show at least
        // its second need, 1500. The taken gift at 100 likewise becomes the one at 700.
        const int there = track.Points();
        EXPECT_GE(there, 1500) << "what was reached is reached";
        EXPECT_EQ(track.taken, std::vector{700});
        for (int turn = 0; turn < 5; ++turn) {
            track.AddPoints(2 * more);
            track.Follow(own);
            // A turn earns twice more on the other device and once more here, so three shares are
            // added per turn. With more at 5, this reads 320 in turn 0 and 335 in turn 1. Points
            // that were rounded up on the way over must not come back as earned ones.
            EXPECT_EQ(track.Points(), 310 + more * (3 * turn + 2));
            EXPECT_EQ(track.taken, std::vector{100});
            track.AddPoints(more);
            // A third table in between, in one turn only, must neither add to the sums nor lose
            // anything.
            if (turn == 3)
                track.Follow(third);
            track.Follow(other);
            EXPECT_EQ(track.Points(), there + more * 3 * (turn + 1));
        }
    }
}

TEST_F(RunMemoryTest, ALevelsBarKeepsItsPart) {
    auto& candy = CandySprintEvent::Instance();
    auto& cave = PotholingEvent::Instance();
    auto& pass = MonthlyPass::Instance();
    const int64_t now = Clock::Now();
    candy.run = std::make_shared<CandySprintData>(CandySprintData{.openTime = now, .jifenSum = 270, .curLevel = 1});
    cave.run = std::make_shared<PotholingData>(PotholingData{.openTime = now, .rewardLevel = 1, .jifenSum = 270});
    pass.state->activityid = 3001;
    pass.state->monthlyPassInfo = std::make_shared<MonthlyPassInfo>(
        MonthlyPassInfo{.actid = 3001, .opentime = now, .curscore = 270, .curlevel = 1, .remaintime = 86400});
    for (SaveSlot* slot : std::initializer_list<SaveSlot*>{&candy.run, &cave.run, &pass.state})
        slot->Save();
    // Each of the three runs stands at level 1 with 270 points, and the second need remembered is
    // 300, so the bar is nine tenths full. The pass runs as 3001 here while its table is
    // remembered under 3000.
    Remembers(R"({"event":48,"needs":[5,300]},{"event":64,"needs":[5,300]},{"event":3000,"needs":[5,300]})");
    for (int start = 0; start < 2; ++start) {
        for (SaveSlot* slot : std::initializer_list<SaveSlot*>{&candy.run, &cave.run, &pass.state})
            slot->Read();
        for (const TimedEvent* event : std::initializer_list<const TimedEvent*>{&candy, &cave, &pass}) {
            const auto [points, needed] = event->Goal();
            // The present tables may need another number of points, so the share is compared and
            // not the points. If a level needed 40, for example, 36 would be right.
            EXPECT_EQ(points, needed * 9 / 10) << event->GetPlan().dialog;
        }
    }
}

// Nobody who puts the clock back, without a server to ask, plays the same run again.
TEST_F(RunMemoryTest, ARunThatHasEndedDoesNotBeginAgain) {
    auto& event = FireworksEvent::Instance();
    Announce(FireworksEvent::kId);
    ASSERT_TRUE(event.IsOpen());
    // One second past the end, and Quiet lets the game notice it. The run has to be gone before
    // the clock goes back, or the last check would prove nothing.
    Clock::Shift(event.LeftTime() + 1);
    Quiet();
    ASSERT_FALSE(event.HasRun());
    // This is 25 hours, so the clock stands before the end of the run again, and the test has left
    // the announcement in the calendar.
    Clock::Shift(-90000);
    TimedEvent::EachSecond();
    EXPECT_FALSE(event.HasRun());
}

// A newer calendar may announce the run that somebody plays for another day.
TEST_F(RunMemoryTest, ARunThatIsMovedDoesNotComeTwiceInARow) {
    constexpr int kSpending = 28;  // whose length depends on the run
    // The second start lies either 20 hours after the first, inside the day that the run lasts, or
    // exactly at its end.
    for (int id : {FireworksEvent::kId, kSpending})
        for (int64_t later : {Clock::kDay - 4 * 3600, Clock::kDay}) {
            SCOPED_TRACE(ToText(id) + " " + ToText(later));
            TimedEvent& event = *TimedEvent::Of(id);
            Announce(id);
            ASSERT_TRUE(event.IsOpen());
            ASSERT_EQ(event.LeftTime(), Clock::kDay);
            CommondInfo::activityDic[id]->activity_time += "," + ToText(Clock::Now() + later);
            // One second after the first run has ended, the start that was 20 hours later is four
            // hours old and the other is one second old. Only the latter may begin a run, as the
            // former is the same run announced anew.
            Clock::Shift(Clock::kDay + 1);
            Quiet();
            EXPECT_EQ(event.HasRun(), later == Clock::kDay) << "one that begins when the other has ended is new";
            // With the calendar empty and another day gone, a run that has just begun ends here
            // and can't reach into the next case.
            CommondInfo::activityDic.Clear();
            Clock::Shift(Clock::kDay);
            Quiet();
        }
}
