/*
 * Plays the balloon event: a merge puts points into balloonJfList, where they wait until a balloon
 * is tapped or the run ends. The fixture starts the event and closes its dialog, so that each test
 * begins on the bare board.
 */
#include "../events/EventTest.h"
#include "game/balloons/BalloonEvent.h"
#include "game/board/BaseItem.h"
#include "game/land/ItemCreateManager.h"

namespace {
class BalloonTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Announce(32);
        Play(2);
        Close("BalloonDlg");
    }
    // The event is a single instance that outlives the test, so its run and waiting points must be
    // emptied for the next one.
    void TearDown() override {
        event.run.Clear();
        event.balloonJfList.Clear();
        EventTest::TearDown();
    }
    // Skips the drag and the group: the item is made and reported as if a merge had just produced
    // it.
    void Merge(const std::string& itemId) {
        Object* made = ItemCreateManager::Instance()->CreateItemByPosition(itemId, {});
        ItemCreateManager::composed(*made->Get<BaseItem>()->Info(), made);
    }

    BalloonEvent& event = BalloonEvent::Instance();
};
}

TEST_F(BalloonTest, MergesSendUpPointsThatATapTakes) {
    Merge("10016");
    ASSERT_EQ(event.balloonJfList.size(), 1u);
    EXPECT_EQ(event.Points(), 0);
    Enter();
    Quiet();
    auto floating = Scene::FindAll<BalloonJfItem>();
    ASSERT_EQ(floating.size(), 1u);
    TakePicture("balloons");
    Tap(floating[0]->Owner().Position());
    EXPECT_EQ(event.Points(), 8);
    EXPECT_TRUE(event.balloonJfList.empty());
}

TEST_F(BalloonTest, WhatStillFloatsAtTheEndCounts) {
    Merge("10018");
    // Owned things are noted before the clock moves two days, so that the difference shows only
    // what the end paid out.
    Ledger before = Owned();
    Clock::Shift(2 * 86400);
    Play(3);
    EXPECT_TRUE(Scene::FindAll<BalloonJfItem>().empty());
    ASSERT_NE(Scene::Find("BalloonDlg"), nullptr);
    Close("BalloonDlg");
    EXPECT_EQ(Owned()["1910"] - before["1910"], 1);
    EXPECT_FALSE(event.HasRun());
}
