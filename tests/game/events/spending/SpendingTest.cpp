/*
 * Checks that stamina spent on the main map becomes points, that points bring gifts, and that a
 * claimed gift starts a sun whose lights appear on the map. Events 27 and 28 share one
 * TiLiActivity and differ in length and gifts, so tests that go through both clear the run and the
 * announcements in between. TearDown empties the event and the suns, as both are shared objects
 * that outlive a test.
 */
#include "game/board/BaseItem.h"
#include "game/events/spending/TiLiActivity.h"
#include "game/events/spending/TiLiSuns.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/SunItem.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/RewardTrack.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class SpendingTest : public EventTest {
protected:
    void TearDown() override {
        event.run.Clear();
        TiLiSuns::Instance().suns.Clear();
        EventTest::TearDown();
    }
    static void Spend(int stamina) { GameData::Instance().playInfoCtl.CostTiLi(stamina); }

    TiLiActivity& event = TiLiActivity::Instance();
};
}

TEST_F(SpendingTest, TheTwoDaysComeFirst) {
    struct Case { int id; int64_t ago; bool begins; };
    // The second number is how many seconds ago the event was announced. Event 27 lasts 48 hours
    // and no longer begins from 43 hours on, event 28 lasts 24 hours and no longer begins from 21
    // on. Both sides of each limit are tried, one second apart.
    for (const Case& c : {Case{27, 154799, true}, {27, 154800, false}, {28, 75599, true}, {28, 75600, false}}) {
        event.run.Clear();
        CommondInfo::activityDic.Clear();
        Announce(c.id, c.ago);
        EXPECT_EQ(event.IsOpen(), c.begins) << c.id << " " << c.ago;
    }
    CommondInfo::activityDic.Clear();
    Announce(28);
    EXPECT_EQ(event.LeftTime(), 86400);
    EXPECT_EQ(event.Gifts().size(), 7u);
    event.run.Clear();
    Announce(27);
    EXPECT_EQ(event.LeftTime(), 172800);
    EXPECT_EQ(event.Gifts().size(), 9u);
}

TEST_F(SpendingTest, SpentStaminaBringsGiftsAndSuns) {
    // Spent before the event is announced, so it must not count: the points below are 100 and not
    // 110.
    Spend(10);
    Announce(27);
    Play(3);
    ASSERT_NE(Scene::Find("TiLiActivityDlg"), nullptr);
    Close("TiLiActivityDlg");
    Spend(100);
    Hooks::tiLiSpent(MapKind::Island, 500);
    EXPECT_EQ(event.Points(), 100) << "what islands take is another stamina";
    Enter();
    EXPECT_EQ(event.Points(), 100);
    event.Open();
    Play(1);
    Ledger before = Owned();
    TapOn("TiLiActivityDlg/view/claimBtn");
    EXPECT_EQ(Owned()["1910"] - before["1910"], 2);
    EXPECT_FALSE(event.AnyReady());
    EXPECT_EQ(TiLiSuns::Instance().End(), Clock::Now() + 600);
    Play(2);
    EXPECT_TRUE(Scene::FindAll<SunItem>().empty()) << "behind a page nobody would see its lights";
    Close("TiLiActivityDlg");
    Play(2);
    const size_t lights = Scene::FindAll<SunItem>().size();
    EXPECT_GE(lights, 4u) << "its lights come at once";
    Play(5);
    EXPECT_EQ(Scene::FindAll<SunItem>().size(), lights) << "the next ones after a pause";
    event.Open();
    Play(1);
    Clock::Shift(161);
    Quiet();
    EXPECT_EQ(Scene::FindAll<SunItem>().size(), lights) << "those that have waited behind a page fly on alone";
    for (SunItem* light : Scene::FindAll<SunItem>())
        light->Owner().Destroy();
    Play(2);
    EXPECT_GE(Scene::FindAll<SunItem>().size(), 4u);
    // With the clock a day back, the old end would be a day and some minutes away. It has to be
    // brought within 600 seconds of the new time.
    Clock::Shift(-86400);
    Play(2);
    EXPECT_LE(TiLiSuns::Instance().End(), Clock::Now() + 600) << "it sets in its time whatever the clock says";
    Clock::Shift(600);
    Play(2);
    EXPECT_TRUE(TiLiSuns::Instance().suns.empty());
}

TEST_F(SpendingTest, WhoClosesTheDialogTakesAlongWhatIsReady) {
    Announce(27);
    Play(3);
    Spend(100);
    Play(1);
    Ledger before = Owned();
    TapOn("TiLiActivityDlg/view/close");
    EXPECT_EQ(Owned()["1910"] - before["1910"], 2);
    Play(1);
    EXPECT_EQ(Scene::Find("TiLiActivityDlg"), nullptr);
}

TEST_F(SpendingTest, HoneyCoversTheCellsOfTheGiftsThatAreReached) {
    constexpr float kApart = 84, kHigh = 45;  // cells, and half of one
    for (int id : {27, 28}) {
        SCOPED_TRACE(id);
        event.run.Clear();
        CommondInfo::activityDic.Clear();
        Announce(id);
        Quiet();
        const int reached = 3;
        // One point more than the third gift needs: steps 0 to 2 are reached, and the fourth must
        // still be out of reach.
        event.AddPoints(event.Gifts()[reached - 1].needed + 1);
        Quiet();
        event.Open();
        Play(2);
        TakePicture("bees" + ToText(id));
        auto hive = Scene::Find("TiLiActivityDlg/view/hive");
        const float honey = hive->Find("surface")->LocalPosition().y;
        std::vector<Vec2> cells;
        for (int step = 0; step < int(event.Gifts().size()); ++step) {
            auto stand = hive->Find("gifts/list/content/" + ToText(step) + "/stand");
            ASSERT_NE(stand, nullptr) << step;
            // Brings the cells into the coordinates of the hive, where the height of the honey is
            // measured too.
            const Vec2 cell = hive->ToLocal(stand->Position());
            for (Vec2 other : cells)
                EXPECT_GT((cell - other).Length(), kApart) << step;
            // The upper edge of a cell must lie below the honey exactly when its gift is reached.
            // Step 2 has to be covered and step 3 must stick out, so honey that stands too high
            // fails as well.
            EXPECT_EQ(cell.y + kHigh < honey, step < reached) << step;
            cells.push_back(cell);
        }
        Ledger before = Owned();
        // Taps the second gift although three are ready, to show that one tap takes the others
        // along.
        TapOn("TiLiActivityDlg/view/hive/gifts/list/content/1/stand/free");
        EXPECT_EQ(Owned()["1910"] - before["1910"], id == 27 ? 2 : 1);
        EXPECT_FALSE(event.AnyReady()) << "all that are ready come at one tap";
        Close("TiLiActivityDlg");
    }
}

TEST_F(SpendingTest, WhatNobodyTookComesWithTheEnd) {
    Announce(28);
    Play(2);
    Close("TiLiActivityDlg");
    Spend(50);
    Ledger before = Owned();
    // This is the whole length of event 28, so the gift is still unclaimed when time runs out. It
    // is counted after the dialog closes, and the run must be gone then.
    Clock::Shift(86400);
    Play(3);
    ASSERT_NE(Scene::Find("TiLiActivityDlg"), nullptr) << "the player sees it first";
    Close("TiLiActivityDlg");
    EXPECT_EQ(Owned()["1910"] - before["1910"], 1);
    EXPECT_FALSE(event.HasRun());
}

TEST_F(SpendingTest, WhatIsSpentOnTheMapFliesToItsButton) {
    Announce(27);
    Quiet();
    ItemCreateManager::Instance()->GetItemByItemId("80")->Get<BaseItem>()->UserTiLiScore(20);
    EXPECT_EQ(Scene::FindAll<FlyingReward>().size(), 5u);
    Quiet();
    EXPECT_TRUE(Scene::FindAll<FlyingReward>().empty());
}
