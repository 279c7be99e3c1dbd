#include "PassTest.h"
#include "engine/core/Lists.h"
#include "game/player/avatars/HeadModel.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/SeasonUnLockInfo.h"
#include "game/land/ItemCreateManager.h"
#include "tests/game/net/TestStore.h"
#include "game/core/rows/SeasonRows.h"
#include "game/core/rows/ItemRows.h"

namespace {
class SeasonTest : public PassTest {
protected:
    static void Began(int64_t daysAgo, const char* stages) { Announce(Season::kId, daysAgo * kDay, stages); }
    static Object* Sparks() { return Scene::Find("seasonmagic"); }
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

TEST_F(SeasonTest, TheGoldenRowHasAGiftForEachDay) {
    Began(0, "3,4,3");
    season.BuyPass();
    EXPECT_EQ(season.DailyGifts(), 1);
    Clock::Shift(kDay + 1);
    EXPECT_EQ(season.DailyGifts(), 2);
    season.Take(0, true, 2);
    EXPECT_EQ(season.StateOf(0, true), RewardCell::Taken);
    Clock::Shift(kDay + 1);
    EXPECT_EQ(season.DailyGifts(), 1);
    EXPECT_EQ(season.StateOf(0, true), RewardCell::Ready);
}

// Until they have seen how it ended, players can still buy what they have earned.
TEST_F(SeasonTest, ThePassIsNeverPaidForInVain) {
    Began(0, "3,4,3");
    Make("2304");
    Clock::Shift(3 * kDay + 1);
    season.BuyPass();
    EXPECT_TRUE(season.IsOver());
    EXPECT_EQ(season.StateOf(1, true), RewardCell::Ready);
    season.BuyPass();  // once more
    Meet();
    Meet();
    EXPECT_EQ(season.seasonInfo->stage, 2);
    EXPECT_TRUE(season.HasPass()) << "the second one is for the next season";
    Later(4 * kDay);
    EXPECT_EQ(season.seasonInfo->stage, 3);
    EXPECT_FALSE(season.HasPass());
}

TEST_F(SeasonTest, APassBoughtInATrialHoldsForTheSeasonAfterIt) {
    Announce(Season::kTrial);
    ASSERT_TRUE(season.IsOpen());
    EXPECT_EQ(season.LeftTime(), 3 * kDay);
    season.BuyPass();
    Began(0, "28,28");
    EXPECT_EQ(season.LeftTime(), 3 * kDay) << "that waits for the trial's end";
    Later(3 * kDay + 1);
    EXPECT_EQ(season.seasonInfo->stageList.size(), 2u);
    EXPECT_TRUE(season.HasPass());
    Later(28 * kDay);
    EXPECT_FALSE(season.HasPass());
}

TEST_F(SeasonTest, ItsAvatarIsTheLastGift) {
    Began(0, "3,4,3");
    season.BuyPass();
    for (const char* thing : {"2304", "2305", "2306", "2307", "2308", "2309", "2310"})
        Make(thing);
    Later(3 * kDay);
    EXPECT_TRUE(HeadModel::Instance().stateInfo->IsInHeardList("touxiang_jijie1"));
}

// A tap pays at once, whatever becomes of the game while the gold flies.
TEST_F(SeasonTest, GoldLiftsTheCloudsOneByOne) {
    Began(0, "28");
    Quiet();
    auto& clouds = SeasonRows::GetSeasonList();
    auto* board = ItemCreateManager::Instance();
    Object* meadow = board->CreateItemByPosition("2309", board->Owner().Position());
    ASSERT_NE(meadow, nullptr);
    ItemCreateManager::arrived(Came::Made, *ItemRows::GetItemInfoById("2309"), meadow);
    ASSERT_NE(Sparks(), nullptr);
    Enter();
    ASSERT_NE(Sparks(), nullptr) << "it waits, also after a restart";
    Quiet();
    Tap(Sparks()->Position());
    EXPECT_EQ(player().seasonGold, 32);
    EXPECT_TRUE(player().seasonMagicList.empty());
    Enter();
    Play(1);
    EXPECT_EQ(player().seasonGold, 32 - clouds[0]->needPoint - clouds[1]->needPoint);
    EXPECT_EQ(SeasonRows::GetCurOpenSeason(), clouds[2]);
}
