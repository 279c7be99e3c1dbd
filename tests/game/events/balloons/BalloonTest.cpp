/*
 * Tests the balloons that merges send up: they hold their points until a tap or the end of the run
 * takes them. Merge reports a merge straight to the game without moving things, and the event
 * keeps what floats in balloonJfList, from which the objects on the map are made again after
 * Enter. The tests compare this list with the objects, the points and what the player owns.
 */
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/BuildModel.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/balloons/BalloonEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class BalloonTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Announce(32);
        Play(3);
        EXPECT_NE(Scene::Find("BalloonHelpDlg"), nullptr) << "first the player learns how it goes";
        Close("BalloonHelpDlg");
        Play(2);
        EXPECT_NE(Scene::Find("BalloonDlg"), nullptr);
        Close("BalloonDlg");
    }
    void TearDown() override {
        // The event is a single instance that outlives the test, so its run and its balloons would
        // reach the next one.
        event.run.Clear();
        event.balloonJfList.Clear();
        EventTest::TearDown();
    }
    // Of five to two
    void Merge(const std::string& itemId) {
        auto& board = *ItemCreateManager::Instance();
        // Nothing is really merged: the two results are put on the board by hand, then the
        // listeners are told that five became two.
        for (int i = 0; i < 2; ++i)
            board.CreateItemByPosition(itemId, {});
        BaseMoveCtl::merged(MapKind::Main, {5, 2, 0, ItemRows::GetItemInfoById(itemId)}, board);
    }

    BalloonEvent& event = BalloonEvent::Instance();
};
}

TEST_F(BalloonTest, MergesSendUpPointsThatATapTakes) {
    Merge("10016");
    EXPECT_EQ(Store::Int("isOpenActivity"), 1) << "the progress knows that there has been one";
    ASSERT_EQ(event.balloonJfList.size(), 1u) << "one balloon for both";
    EXPECT_EQ(event.Points(), 0);
    Enter();
    Quiet();
    // Opening and closing the page twice must neither add a balloon nor lose the one that floats.
    for (int look = 0; look < 2; ++look) {
        event.Open();
        Play(1);
        Close("BalloonDlg");
        Play(1);
    }
    auto floating = Scene::FindAll<BalloonJfItem>();
    ASSERT_EQ(floating.size(), 1u) << "also when the player has looked at the event";
    TakePicture("balloons");
    Tap(floating[0]->Owner().Position());
    EXPECT_EQ(event.Points(), 16);
    EXPECT_TRUE(event.balloonJfList.empty());
}

TEST_F(BalloonTest, ThePageLeadsToABalloonBelowAnArrow) {
    Merge("10016");
    Quiet();
    event.Open();
    Play(1);
    TapOn("Canvas/BalloonDlg/view/act");
    Play(1);
    Object& balloon = Scene::Find<BalloonJfItem>()->Owner();
    auto arrow = balloon.Find("jianTou");
    ASSERT_TRUE(arrow);
    EXPECT_GT(arrow->Position().y, balloon.Position().y);
    TakePicture("balloon");
    const Object* thing = ItemCreateManager::Instance()->GetItemByItemId("10016");
    // Moves the balloon by the distance from arrow to thing, and the arrow, its child, moves
    // along. With the thing at 3 and the arrow at 5 both go back by 2, so the tap hits arrow and
    // thing in one place.
    balloon.SetPosition(balloon.Position() + thing->Position() - arrow->ChildAt(0)->Position());
    Tap(arrow->ChildAt(0)->Position());
    EXPECT_EQ(event.Points(), 16) << "a tap on the arrow means the balloon, not the thing below";
}

// On a large land its balloon comes before the run has looked at the map.
TEST_F(BalloonTest, AllFloatAgainWhenABuildingWasFinishedMeanwhile) {
    // Four merges bring four balloons, so a list of more than four at the end shows that the
    // building added its own.
    for (int i = 0; i < 4; ++i)
        Merge("10016");
    for (int area = 2; area < 14; ++area)
        player().openMapTypeList.push_back(area);
    GameData::Instance().playInfo.Save();
    std::string cell = GlobalManager::mainMapCtl().idleList[0]->localPos;
    BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById("10020"), cell);
    ItemCreateManager::Instance()->CreateItemByIdLocal("10020", cell)->Get<ItemPrefaScript>()->StartJianZao();
    // Time passes before the map is entered again, so the building is finished while nobody looks.
    Clock::Shift(120);
    Enter();
    Quiet();
    EXPECT_EQ(Scene::FindAll<BalloonJfItem>().size(), event.balloonJfList.size());
    EXPECT_GT(event.balloonJfList.size(), 4u) << "the building has brought one, too";
}

TEST_F(BalloonTest, WhatStillFloatsAtTheEndCounts) {
    Merge("10018");
    // Counted before the run ends, since the balloon's points are turned into a gift by then.
    Ledger before = Owned();
    Clock::Shift(2 * 86400);
    Play(3);
    EXPECT_TRUE(Scene::FindAll<BalloonJfItem>().empty());
    ASSERT_NE(Scene::Find("BalloonDlg"), nullptr);
    Close("BalloonDlg");
    EXPECT_EQ(Owned()["1960"] - before["1960"], 1);
    EXPECT_FALSE(event.HasRun());
}

TEST_F(BalloonTest, TheWonderBalloonIsTheLastGiftAndStays) {
    Merge("10019");
    // Just enough for the fifth gift, so the page still has something to search for and its button
    // closes it.
    event.AddPoints(event.Gifts()[4].needed);
    Quiet();
    event.Open();
    Play(1);
    TakePicture("fair");
    TapOn("Canvas/BalloonDlg/view/act");
    Play(1);
    EXPECT_FALSE(Scene::Find("BalloonDlg"));
    event.AddPoints(10000);
    Clock::Shift(2 * 86400);
    Play(3);
    ASSERT_TRUE(Scene::Find("BalloonDlg"));
    EXPECT_FALSE(Scene::Find("Canvas/BalloonDlg/view/act")) << "nothing is left to find";
    // Taken while the page is still open: the last gift is handed over when it closes.
    Ledger before = Owned();
    Close("BalloonDlg");
    EXPECT_EQ(Owned()["10022"] - before["10022"], 1);
    // The map is built anew after the run has ended, and the balloon must still be there.
    Enter();
    Quiet();
    EXPECT_GE(Owned()["10022"], 1);
}
