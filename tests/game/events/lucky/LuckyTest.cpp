/*
 * Follows the lucky event along its trail, where tickets found on the land pay for steps, and some
 * steps hide their gifts in balls. SetUp announces the event, which begins with one ticket, and
 * the tests drive it either through Step or through taps in the TrailReward dialog. Tickets are
 * counted in the run's changeItemNum and progress in NextStep, so these two tell whether something
 * was paid and whether it counted. The event is a singleton; TearDown clears its run so that the
 * next test starts on a fresh trail.
 */
#include "device/DesktopDevice.h"
#include "engine/data/Store.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/TrailReward.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/lucky/IsolaActEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/net/AdManager.h"
#include "game/player/avatars/HeadModel.h"
#include "game/story/Stories.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class LuckyTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Announce(37);
        Quiet();
    }
    void TearDown() override {
        // Cleared while the game of this test still stands, before the base class takes it down.
        event.run.Clear();
        EventTest::TearDown();
    }
    static Object* Put(const char* id) { return ItemCreateManager::Instance()->CreateItemByPosition(id, {}); }
    IsolaActEvent& event = IsolaActEvent::Instance();
};
}

TEST_F(LuckyTest, TheFinestTicketsAreHandedInTogetherAndPayForSteps) {
    EXPECT_EQ(event.run->changeItemNum, 1);
    Object* first = Put("10515");
    Object* ticket = Put("10515");
    Play(1);
    EXPECT_TRUE(first->Find("jianTou"));
    EXPECT_FALSE(ticket->Find("jianTou")) << "only the first one is pointed at";
    // A tap on one ticket hands in both: 1 from the start and 2 from the land make 3. The step
    // then costs one.
    ticket->Send("ClickPrefaItem");
    Play(1);
    EXPECT_EQ(event.run->changeItemNum, 3);
    EXPECT_TRUE(event.CanStep());
    event.Step();
    EXPECT_EQ(event.run->changeItemNum, 2);
    EXPECT_EQ(event.NextStep(), 1u);
    // Taking 5 from 2 stops at 0 instead of leaving a debt of 3.
    event.AddTickets(-5);
    EXPECT_EQ(event.run->changeItemNum, 0);
    EXPECT_FALSE(event.CanStep());
}

TEST_F(LuckyTest, WhoeverOnlyLooksAtAStepPaysNothing) {
    TrailReward::Open(event);
    Play(1);
    ASSERT_TRUE(Scene::Find("TrailReward/view/btns/linqubtn")->Active());
    // Closing a plain step gives it up for now, unlike closing one whose ball has been picked. The
    // ticket is paid when the button is pressed.
    TapOn("TrailReward/view/close");
    Play(1);
    EXPECT_EQ(event.run->changeItemNum, 1);
    EXPECT_EQ(event.NextStep(), 0u);
    TrailReward::Open(event);
    Play(1);
    TapOn("TrailReward/view/btns/linqubtn");
    Play(1);
    EXPECT_EQ(event.run->changeItemNum, 0);
    EXPECT_EQ(event.NextStep(), 1u);
}

TEST_F(LuckyTest, TheFirstBallHidesTheBestGiftAndClosingTakesItAlong) {
    // The first step is passed without its dialog, to get to the one with balls. It has used up
    // the ticket, so a new one is put in and saved.
    event.Step();
    event.run->changeItemNum = 1;
    event.run.Save();
    TrailReward::Open(event);
    Play(1);
    TapOn("TrailReward/view/balls/place1/ball");
    Play(1.5f);
    // Another try is offered only when something better was left behind. Its absence shows that
    // the first ball held the best gift.
    EXPECT_EQ(Scene::Find("TrailReward/view/btns/againbtn"), nullptr);
    // The pick alone doesn't move the trail on; closing the dialog pays the ticket and takes the
    // step.
    EXPECT_EQ(event.NextStep(), 1u);
    TapOn("TrailReward/view/close");
    Play(1);
    EXPECT_EQ(event.NextStep(), 2u);
    EXPECT_EQ(event.run->changeItemNum, 0);
    EXPECT_EQ(Scene::Find("TrailReward"), nullptr);
}

TEST_F(LuckyTest, WhoeverLeavesTheGameWithAPickedBallHasPickedIt) {
    event.Step();
    event.run->changeItemNum = 1;
    event.run.Save();
    TrailReward::Open(event);
    Play(1);
    TapOn("TrailReward/view/balls/place1/ball");
    // Taken after the pick and before the restart, so that the difference is what the next start
    // hands out.
    auto before = Owned();
    Enter();
    Play(1.1f);
    EXPECT_EQ(event.NextStep(), 2u);
    EXPECT_EQ(event.run->changeItemNum, 0);
    EXPECT_NE(Owned(), before);
}

TEST_F(LuckyTest, AfterAVideoTheBestBallIsTheirsHoweverTheyLeave) {
    Device::Use(std::make_unique<DesktopDevice>(DesktopSettings{}));
    AdManager::Listen();
    AdManager::noAdsPass();  // the pass has been offered: now videos play
    // The first pick of all is sure to hide the best gift. It is marked as past, or no video would
    // be offered below.
    Store::SetInt(event.Speaks().firstPick, 2);
    for (const char* last : {"balls/place0/ball", "close"}) {
        SCOPED_TRACE(last);
        // Both rounds begin at the second step with one ticket, whatever the round before has
        // left.
        event.run->getChangePro = {event.Steps()[0]->id};
        event.run->changeItemNum = 1;
        const ItemReawrdInfo best = Trail::RewardsOf(*event.Steps()[1]).front();
        // What a ball hides is up to chance, so the dialog is opened anew until a pick misses the
        // best gift. Fifty tries keep the loop from running forever, and the ASSERT below tells if
        // they were not enough.
        for (int pick = 0; pick < 50 && !Scene::Find("TrailReward/view/btns/againbtn"); ++pick) {  // until it isn't the best one
            Close("TrailReward");
            TrailReward::Open(event);
            Play(1);
            TapOn("TrailReward/view/balls/place1/ball");
            Play(1.5f);
        }
        ASSERT_TRUE(Scene::Find("TrailReward/view/btns/againbtn"));
        TapOn("TrailReward/view/btns/againbtn");
        // The device and the game are moved on in turns, so that the video can play to its end and
        // its reward can reach the dialog.
        for (int i = 0; i < 200; ++i) {
            Device::Current()->Step();
            Frames(1);
        }
        Ledger before = Owned();
        TapOn(std::string("TrailReward/view/") + last);
        Play(1.5f);
        // After the ball the dialog may still be open and has to be closed to take the gift; after
        // the other way out it is gone already.
        if (Scene::Find("TrailReward"))
            TapOn("TrailReward/view/close");
        Play(1.5f);
        EXPECT_EQ(Owned()[ToText(best.itemId)] - before[ToText(best.itemId)], best.itemNum);
    }
    Device::Use(nullptr);
}

TEST_F(LuckyTest, BallsForFriendsHideWhatTheNextOneWaitsFor) {
    TrailStep step = *event.Steps()[3];
    ASSERT_EQ(step.type, TrailStep::FriendBalls);
    player().roleLevel = 3;
    // The second gift merges into the first, so whoever gets the lesser one holds a part of the
    // better one. What is hidden depends on the player's level, which is why the same step is
    // asked again at 14.
    auto hidden = Trail::RewardsOf(step);
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(ToText(hidden.at(1).itemId));
    ASSERT_NE(item, nullptr);
    EXPECT_EQ(item->composeId, ToText(hidden[0].itemId)) << "the best is a step further on";
    player().roleLevel = 14;
    EXPECT_EQ(Trail::RewardsOf(step).at(0).itemId, 2442);
}

TEST_F(LuckyTest, TicketsAreWorthSomethingOnlyWhileItRuns) {
    Put("10511");
    EXPECT_EQ(ItemCreateManager::Instance()->GetItemNumById("10511"), 1);
    // Two days take the event past its end, and the next tick clears its tickets from the land.
    // One put there later doesn't stay either.
    Clock::Shift(2 * 86400);
    Play(1.1f);
    EXPECT_EQ(ItemCreateManager::Instance()->GetItemNumById("10511"), 0);
    Put("10511");
    EXPECT_EQ(ItemCreateManager::Instance()->GetItemNumById("10511"), 0);
}

TEST_F(LuckyTest, WhoSaysGoodByeCanStillSpendTheirTickets) {
    // The run outlives its time as long as its farewell is open, and the ticket from the start
    // still pays for a step. Closing the farewell ends the run.
    Clock::Shift(2 * 86400);
    Play(3);
    ASSERT_TRUE(Scene::Find("IsolaActDlg"));
    TrailReward::Open(event);
    Play(1);
    TapOn("TrailReward/view/btns/linqubtn");
    Play(1);
    EXPECT_EQ(event.NextStep(), 1u);
    Close("IsolaActDlg");
    Play(1.1f);
    EXPECT_FALSE(event.HasRun());
}

TEST_F(LuckyTest, TheEndOfTheTrailBringsAFrameAndANewStart) {
    // The loop ends only with the trail, so the tickets have to suffice for all of its steps.
    event.run->changeItemNum = 40;
    while (!event.IsTrailDone())
        event.Step();
    EXPECT_TRUE(HeadModel::Instance().IsHasKuang(20));
    EXPECT_FALSE(event.CanStep());
    event.StartOver();
    EXPECT_TRUE(event.CanStep());
}

TEST_F(LuckyTest, TheMermaidCallsThePlayerTheFirstTime) {
    IsolaActEvent::FirstMeeting().Done(0);
    Play(0.1f);
    // These values make the event one that the player hasn't met. Open must then point at the
    // figure on the land instead of showing the dialog, and must do so again after a restart,
    // until the figure is tapped.
    Store::SetInt("isolaActMet", 0);
    Store::SetInt("untoldOpenIsolaActDlg", 2);
    Stories::Drop(event.GetPlan().story);  // it has been told
    event.Open();
    for (const char* visit : {"first", "after the game has ended while her arrow pointed"}) {
        SCOPED_TRACE(visit);
        Play(4);
        EXPECT_FALSE(Scene::Find("IsolaActDlg"));
        ASSERT_TRUE(Scene::Find("Canvas/guideMask"));
        TakePicture("lucky-mermaid");
        // Compared as a std::string, since two char pointers would compare addresses and not text.
        if (visit == std::string("first"))
            Enter();
    }
    Tap(EventFigure::Of(event)->Owner().Find("spot")->Position());
    Play(1);
    EXPECT_FALSE(Scene::Find("Canvas/guideMask"));
    EXPECT_TRUE(Scene::Find("IsolaActDlg"));
}

TEST_F(LuckyTest, TheFirstVisitIsGuidedToTheFirstStep) {
    event.Open();
    Play(2);
    for (const char* step : {"isle", "tickets"}) {
        ASSERT_TRUE(Scene::Find("IsolaActDlg/guideMask")) << step;
        TakePicture(std::string("lucky-") + step);
        // The first two hints go on with a tap anywhere; the third wants the gift of the next stop
        // to be tapped.
        Tap(Scene::Find("Canvas/IsolaActDlg")->Position());
        Play(0.5f);
    }
    ASSERT_TRUE(Scene::Find("IsolaActDlg/guideMask"));
    auto stops = Scene::Find("IsolaActDlg/view/road/trail/stops");
    Tap(stops->ChildAt(1)->Find("gift")->Position());
    Play(1);
    ASSERT_TRUE(Scene::Find("TrailReward/view/btns/linqubtn"));
    TapOn("TrailReward/view/btns/linqubtn");
    Play(2);
    EXPECT_EQ(event.NextStep(), 1u);
    // The trail has moved up by one, so the stop that was tapped as child 1 is now child 0 and
    // carries the check mark.
    EXPECT_TRUE(stops->ChildAt(0)->Find("gift/check")->Active()) << "all have come nearer";
    EXPECT_FALSE(Scene::Find("IsolaActDlg/guideMask"));
    TakePicture("lucky-step");
    event.run->changeItemNum = 40;
    while (!event.IsTrailDone())
        event.Step();
    Play(1);
    ASSERT_TRUE(Scene::Find("IsolaActFrame"));
    Scene::Find("IsolaActFrame")->Send("ClickPanelEvent");
    Play(1);
    TakePicture("lucky-end");
    EXPECT_TRUE(Scene::Find("QuestionDlg")) << "one more round?";
}
