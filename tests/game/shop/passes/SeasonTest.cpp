#include "game/shop/passes/Season.h"

#include "engine/core/Lists.h"
#include "game/core/GameModelManager.h"
#include "game/core/HeadModel.h"
#include "game/core/PlayerView.h"
#include "game/shop/passes/MonthlyPass.h"
#include "game/ui/Rewards.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/net/TestStore.h"

namespace {
constexpr int64_t kDay = 86400;

class SeasonTest : public EventTest {
protected:
    void Began(int64_t daysAgo, const char* stages) {
        Announce(Season::kId, daysAgo * kDay, stages);
        Play(2);
    }
    void Make(const char* itemId) { season.AddSeasonReward(*GameModelManager::Instance().GetItemInfoById(itemId)); }
    static void Later(int64_t seconds) {
        Clock::Shift(seconds);
        Play(3);
        Quiet();
    }

    Season& season = Season::Instance();
};
}

TEST_F(SeasonTest, StagesFollowTheCalendarAndBeginAnew) {
    struct Case { int64_t daysAgo; const char* stages; int stage; };
    for (const Case& a : {Case{-1, "3,4,3", 0}, {0, "3,4,3", 1}, {5, "3,4,3", 2}, {9, "3,4,3", 3}, {11, "3,4,3", 1},
                          {10, "1,1,1,1,1,1,1", 4}, {3, "3,0,3", 3}, {3, "0,0", 0}, {3, "", 0}}) {
        season.seasonInfo.Clear();
        Began(a.daysAgo, a.stages);
        EXPECT_EQ(PlayerView::Now().seasonStage(), a.stage) << a.daysAgo << " days into " << a.stages;
        EXPECT_EQ(season.HasRun(), a.stage != 0);
    }
}

TEST_F(SeasonTest, ThingsOfTheSeasonCountOnceAndOpenTheirColumn) {
    Began(5, "3,4,3");
    int stamina = player().tiLi;
    Make("2304");  // of the first stage
    Make("2406");  // a chest
    EXPECT_EQ(season.ThingsMade(), 0);
    EXPECT_EQ(season.StateOf(1, false), RewardCell::Waiting);
    Make("2315");
    Make("2315");
    EXPECT_EQ(season.seasonInfo->seasonRewardList, std::vector<std::string>{"2315"});
    EXPECT_EQ(player().tiLi, stamina + 5);
    EXPECT_EQ(season.StateOf(1, false), RewardCell::Ready);
    EXPECT_EQ(season.StateOf(2, false), RewardCell::Waiting);
    EXPECT_EQ(season.StateOf(1, true), RewardCell::Locked);
}
