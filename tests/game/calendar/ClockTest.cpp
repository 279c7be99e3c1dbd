// What the player's clock may do to everything that has its time
#include "EventTest.h"
#include "PlannedCalendar.h"
#include "game/events/signin/SignInEvent.h"
#include "game/life/tasks/WeeklyTaskModel.h"
#include "game/ui/SideButtons.h"

namespace {
// SetUp leaves a number of announced events running and notes in left how long each still has; the
// tests then move the clock and compare against these notes.
class ClockTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        player().playerLevel = 30;
        player().openMapTypeList.push_back(8);
        player().storyList.push_back(190);
        GameData::Instance().playInfo.Save();
        Enter();
        for (const auto& plan : PlannedCalendar().events)
            Announce(plan->activity_number, 0, plan->activity_param);
        Quiet();
        // Read only after Quiet, whose seconds also pass for the events. An event that isn't open
        // now is left out, so later loops don't judge it.
        for (TimedEvent* event : TimedEvent::All())
            if (event->IsOpen())
                left[event] = event->LeftTime();
    }
    static std::set<std::string> Buttons() {
        SideButtons::Update();
        std::set<std::string> names;
        for (const char* row : {"btns", "activitynode", "goals", "gongnengList", "gongnengList2", "serverbtn"})
            for (Object* button : Scene::Find("Canvas/PrefabmainPanel")->Find(row)->Children())
                if (button->Active())
                    names.insert(button->Name());
        return names;
    }
    // The two seconds played after the jump let the checks that run each second notice it before
    // the test looks.
    void Shift(int64_t seconds) {
        Clock::Shift(seconds);
        Play(2);
    }
    std::map<TimedEvent*, int64_t> left;
};
}

TEST_F(ClockTest, PutBackAndForthItEndsNothingAndGivesNothing) {
    constexpr int64_t kHour = 3600;
    // With an empty map the loops below would pass without checking anything.
    EXPECT_GT(left.size(), 15u);
    auto owned = Owned();
    for (int64_t back : {kHour, 20 * kHour, 900 * kHour}) {
        SCOPED_TRACE(back / kHour);
        Shift(-back);
        // Turned back, an event may gain time but not lose it. The 60 seconds allow for those that
        // the test itself plays, four in each round.
        for (auto [event, before] : left)
            EXPECT_GE(event->LeftTime(), before - 60) << event->GetPlan().dialog;
        Shift(back);
        for (auto [event, before] : left)
            EXPECT_NEAR(double(event->LeftTime()), double(before), 60) << event->GetPlan().dialog;
        EXPECT_EQ(Owned(), owned);
    }
}

TEST_F(ClockTest, WhereTheServerKnowsTheTimeNothingChangesAtAll) {
    Clock::LearnTrueTime(Clock::Now());
    auto owned = Owned();
    auto buttons = Buttons();
    const auto task = WeeklyTaskModel::Instance().weeklyStateInfo->m_weeklyTaskList.at(0).get();
    // These jumps add up instead of undoing each other: the clock stands 1 hour, 25 hours, 41 days
    // and 1 hour, and at last 25 hours behind.
    for (int64_t seconds : {-3600, -86400, -40 * 86400, 40 * 86400}) {
        SCOPED_TRACE(seconds);
        Shift(seconds);
        for (auto [event, before] : left)
            EXPECT_NEAR(double(event->LeftTime()), double(before), 60) << event->GetPlan().dialog;
        EXPECT_EQ(Buttons(), buttons);
        EXPECT_EQ(Owned(), owned);
        EXPECT_EQ(WeeklyTaskModel::Instance().weeklyStateInfo->m_weeklyTaskList.at(0).get(), task);
    }
}

TEST_F(ClockTest, TheDaysGiftComesOnceHoweverTheClockIsTurned) {
    SignInEvent& event = SignInEvent::Instance();
    ASSERT_TRUE(event.Claim(0));
    // The four turns add up to nothing, so the clock is back on the day of the claim when
    // WaitsToday is asked.
    for (int64_t hours : {-20, 20, -30, 30})
        Shift(hours * 3600);
    EXPECT_FALSE(event.WaitsToday());
    Shift(86400);
    EXPECT_TRUE(event.WaitsToday());
    ASSERT_TRUE(event.Claim(1));
    Shift(-86400);
    EXPECT_FALSE(event.WaitsToday()) << "tomorrow's is taken already";
}
