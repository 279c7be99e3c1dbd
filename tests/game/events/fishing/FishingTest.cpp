/*
 * Tests the fishing event: rods are cast for fish, fish are points, and points reach gifts. Rod
 * puts finished rods on the map, which are cast either all together from the dialog or one by one
 * through Cast. The tests also cover the net, which lasts for a limited time, and the two ways a
 * day can end. The run is cleared after each test because the event object is shared.
 */
#include <algorithm>

#include "game/board/BaseItem.h"
#include "game/core/BuildModel.h"
#include "game/events/fishing/FishEvent.h"
#include "game/land/ItemCreateManager.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class FishingTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Quiet();
        Announce(FishEvent::kId);
        Quiet();
    }
    void TearDown() override {
        lake.run.Clear();
        EventTest::TearDown();
    }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    // One whose building is done
    static Object* Rod(const char* itemId) {
        Object* rod = Board().CreateItemByPosition(itemId, {});
        // A rod may come with a building site on its cell. Removing the site makes the rod count
        // as built; where there is none, nothing has to be done.
        if (auto site = Board().Sites().GetBuildinfoByLocalPos(rod->Get<BaseItem>()->Tile()->localPos))
            Board().Sites().RemoveBuildInfo(site);
        return rod;
    }

    FishEvent& lake = FishEvent::Instance();
};
}

TEST_F(FishingTest, AllRodsGoToTheFisherAndFishArePoints) {
    ASSERT_TRUE(lake.IsOpen());
    EXPECT_TRUE(Board().GetItemByItemId(FishEvent::kSpot));
    EXPECT_TRUE(Scene::Find("itemParent/fishNpc"));
    // Two small rods and a big one, mixed on purpose, since a single cast must take them all.
    Rod(FishEvent::kRod);
    Rod(FishEvent::kBigRod);
    Rod(FishEvent::kRod);
    Quiet();
    lake.Open();
    Play(1);
    Scene::Find("Canvas/FishDlg")->Send("ClickCast");
    Play(0.5f);
    const auto& fish = lake.run->fishNum;
    // The small rods catch the first two kinds in any mixture and the big one catches the third.
    // That gives between 2 * 10 + 50 = 70 and 2 * 30 + 50 = 110 points.
    EXPECT_EQ(fish[0] + fish[1], 2);
    EXPECT_EQ(fish[2], 1);
    EXPECT_EQ(lake.Points(), 10 * fish[0] + 30 * fish[1] + 50 * fish[2]);
    EXPECT_FALSE(Board().GetItemByItemId(FishEvent::kRod));
    Play(0.5f);
    TakePicture("fisher");
    Play(3);
    ASSERT_TRUE(Scene::Find("Canvas/FishComplete/view"));
    EXPECT_FALSE(Scene::Find("Canvas/FishDlg")) << "the catch comes first";
    TakePicture("catch");
    Scene::Find("Canvas/FishComplete")->Send("ClickClose");
    Play(2);
    EXPECT_TRUE(Scene::Find("Canvas/FishDlg")) << "then the gift that it has reached";
    Quiet();
    lake.Open();
    Play(1);
    TakePicture("fishing");
}

TEST_F(FishingTest, FishJumpForEveryRodAlsoWhileTheWaterStillSplashes) {
    const Object& water = *Scene::Find("itemParent/fishNpc/fish");
    auto jumping = [&] { return std::ranges::count_if(water.Children(), [](const Object* fish) { return fish->Active(); }); };
    // The second rod is cast while the fish of the first are still about, and it must have jumping
    // fish of its own.
    for (int rod = 0; rod < 2; ++rod) {
        lake.Cast(*Rod(FishEvent::kRod)->Get<BaseItem>());
        Play(1.3f);
        EXPECT_GT(jumping(), 3) << rod;
    }
    Play(3);
    EXPECT_EQ(jumping(), 0);
}

TEST_F(FishingTest, ANetStaysTenMinutesAlsoOverARestart) {
    ASSERT_TRUE(Board().CreateItemByPosition(FishEvent::kNet, {}));
    Play(4);  // its time begins when it has been seen
    // 500 seconds pass, the game is entered again, and 100 more make the full 600. The net must
    // survive the first part and be gone after the second.
    Clock::Shift(500);
    Enter();
    Quiet();
    EXPECT_TRUE(Board().GetItemByItemId(FishEvent::kNet));
    Clock::Shift(100);
    Play(3);
    EXPECT_FALSE(Board().GetItemByItemId(FishEvent::kNet));
}

TEST_F(FishingTest, ADayEndsWithItsTimeOrWithItsLastGift) {
    // More than the last gift needs, so the dialog opens by itself; closing it pays and ends the
    // run early.
    lake.AddPoints(10000);
    Play(3);
    ASSERT_TRUE(Scene::Find("Canvas/FishDlg"));
    Ledger before = Owned();
    Close("Canvas/FishDlg");
    EXPECT_FALSE(lake.HasRun());
    EXPECT_GT(Owned()["1740"], before["1740"]);
    EXPECT_FALSE(Board().GetItemByItemId(FishEvent::kSpot));
    EXPECT_FALSE(Scene::Find("itemParent/fishNpc"));
    // The time of the plan isn't over yet, so the regular check is called by hand to show that it
    // doesn't start a new run.
    TimedEvent::EachSecond();
    EXPECT_FALSE(lake.HasRun()) << "it doesn't begin anew";
}
