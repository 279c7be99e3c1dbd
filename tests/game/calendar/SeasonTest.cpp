/*
 * Announces the season as begun some days ago and checks the stage that the player's view reports,
 * and which things are then recorded as made. Season is a singleton, so its record is cleared
 * after each test.
 */
#include "game/calendar/Season.h"

#include "EventTest.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/ItemRows.h"

namespace {
class SeasonTest : public EventTest {
protected:
    void TearDown() override {
        season.seasonInfo.Clear();
        EventTest::TearDown();
    }
    void Began(int64_t daysAgo, const char* stages) {
        Announce(Season::kId, daysAgo * 86400, stages);
        Play(2);
    }
    void Make(const char* itemId) { season.AddSeasonReward(*ItemRows::GetItemInfoById(itemId)); }

    Season& season = Season::Instance();
};
}

TEST_F(SeasonTest, StagesFollowTheCalendarAndBeginAnew) {
    struct Case { int64_t daysAgo; const char* stages; int stage; };
    // The lengths are in days: 3,4,3 puts day 5 in stage 2 and day 9 in stage 3, and after ten
    // days it starts over, so day 11 is in stage 1. Seven stages of a day each put day 10 at 10 -
    // 7 = 3, which is stage 4.
    for (const Case& a : {Case{-1, "3,4,3", 0}, {0, "3,4,3", 1}, {5, "3,4,3", 2}, {9, "3,4,3", 3}, {11, "3,4,3", 1}, {10, "1,1,1,1,1,1,1", 4}}) {
        Began(a.daysAgo, a.stages);
        EXPECT_EQ(PlayerView::Now().seasonStage(), a.stage) << a.daysAgo << " days into " << a.stages;
    }
    CommondInfo::activityDic.Clear();
    Enter();
    EXPECT_EQ(PlayerView::Now().seasonStage(), 4) << "it stays until the calendar has come";
}

TEST_F(SeasonTest, ThingsOfTheSeasonCountOnce) {
    Began(5, "3,4,3");
    Make("2401");  // of the first stage
    EXPECT_TRUE(season.seasonInfo->seasonRewardList.empty());
    Make("2406");
    Make("2406");
    EXPECT_EQ(season.seasonInfo->seasonRewardList, std::vector<std::string>{"2406"});
}
