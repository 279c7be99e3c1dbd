/*
 * Plays the castle event in two parts: the prince's swaps of one item for another, and the trail
 * of steps with its gifts. The fixture announces the event on a quiet board. The tests then act on
 * the event's single instance and look at the board and the scene for the outcome.
 */
#include "../events/EventTest.h"
#include "game/beast/BeastPrinceEvent.h"
#include "game/core/HeadModel.h"
#include "game/land/ItemCreateManager.h"

namespace {
class BeastPrinceTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Quiet();
        Announce(BeastPrinceEvent::kId);
        Quiet();
    }
    void TearDown() override {
        castle.run.Clear();
        EventTest::TearDown();
    }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }

    BeastPrinceEvent& castle = BeastPrinceEvent::Instance();
};
}

TEST_F(BeastPrinceTest, HeSwapsWhatHeWishesFor) {
    ASSERT_TRUE(castle.IsOpen());
    EXPECT_TRUE(Scene::Find("itemParent/beastprince"));
    EXPECT_TRUE(Board().GetItemByItemId(BeastPrinceEvent::kCastle));
    // Without the wished item on the board a swap is refused.
    EXPECT_FALSE(castle.Swap());
    // The ids are noted before the swap, because the run goes on to its second task with it.
    std::string wish = ToText(castle.run->taskNeeedId), given = ToText(castle.run->taskExchangeId);
    // The board may hold some of these already, so only the increase counts.
    int before = Board().GetItemNumById(given);
    Board().CreateItemByPosition(wish, {});
    Play(2);
    ASSERT_TRUE(Scene::Find("Canvas/BeastPrinceDlg")) << "it comes when he can be helped";
    TakePicture("beast");
    Scene::Find("Canvas/BeastPrinceDlg")->Send("ClickChangeBtn");
    EXPECT_EQ(Board().GetItemNumById(given), before + 1);
    EXPECT_EQ(castle.run->tasknum, 2);
    Quiet();
    TakePicture("beast-map");
}

TEST_F(BeastPrinceTest, LampsLeadThroughTheCastleAndGiftsGoOn) {
    auto steps = castle.Steps();
    // As many tickets as there are steps must be enough to reach the end.
    castle.AddTickets(int(steps.size()));
    while (castle.CanStep())
        castle.Step();
    EXPECT_TRUE(castle.IsTrailDone());
    EXPECT_TRUE(HeadModel::Instance().IsHasKuang(BeastPrinceEvent::kFrame));
    size_t gifts = castle.Gifts().size();
    // Points enough for the last gift make the list one longer, so there is always a next one to
    // aim for.
    castle.AddPoints(castle.Gifts().back().needed);
    EXPECT_EQ(castle.Gifts().size(), gifts + 1);
    castle.PayAll();
    EXPECT_FALSE(castle.AnyReady());
    // The announcement is gone and three days have passed, so the run ends and takes the castle
    // off the board.
    CommondInfo::activityDic.Clear();
    Clock::Shift(3 * 86400);
    Quiet();
    EXPECT_FALSE(castle.HasRun());
    EXPECT_FALSE(Board().GetItemByItemId(BeastPrinceEvent::kCastle));
}
