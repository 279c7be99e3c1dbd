/*
 * Follows the castle's run from its announcement to its end: swapping what the prince wishes for,
 * lighting lamps with tickets, collecting gifts for points, and clearing up. Tests either play
 * through taps and frames or call the event directly where just its rules matter. State is shared
 * through the single event instance, the board and the Store. To end a run, the tests clear the
 * announcements and then shift the clock by three days; in the other order a new run could be
 * offered.
 */
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "game/board/BaseItem.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/beast/BeastPrinceEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Moment.h"
#include "tests/game/calendar/EventTest.h"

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
        // The single instance keeps its run, which would otherwise go on in the next test.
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
    // Without the wished thing on the board a swap is refused.
    EXPECT_FALSE(castle.Swap());
    // Both ids are kept as text before the swap, because afterwards the run is at its second task
    // and may name others.
    std::string wish = ToText(castle.run->taskNeeedId), given = ToText(castle.run->taskExchangeId);
    int before = Board().GetItemNumById(given);
    Board().CreateItemByPosition(wish, {});
    Play(2);
    ASSERT_TRUE(Scene::Find("Canvas/BeastPrinceDlg")) << "it comes when he can be helped";
    TakePicture("beast");
    Scene::Find("Canvas/BeastPrinceDlg")->Send("ClickChangeBtn");
    // No frame has passed since the message, so the exchange has to be complete before its
    // animation starts.
    EXPECT_EQ(Board().GetItemNumById(given), before + 1) << "it is the player's before it flies";
    EXPECT_EQ(Board().GetItemNumById(wish), 0);
    EXPECT_EQ(castle.run->tasknum, 2);
    Play(1);
    EXPECT_FALSE(Scene::Find("Canvas/BeastPrinceDlg")) << "the swap is to be seen on the map";
    TakePicture("beast-swap1");
    Play(0.5f);
    TakePicture("beast-swap2");
    Quiet();
    TakePicture("beast-map");
    EXPECT_TRUE(Scene::Find("itemParent/beastprince/tips")->Active());
}

TEST_F(BeastPrinceTest, WhatAMergeLeavesPaysOnce) {
    int before = castle.Points();
    const auto row = [](const char* id) { return ItemRows::GetItemInfoById(id); };
    std::vector<std::string> cells;
    // Two different free cells for the result, taken before anything is created.
    for (const auto& tile : GlobalManager::mainMapCtl().idleList)
        if (cells.size() < 2)
            cells.push_back(tile->localPos);
    Board().CreateComposeEvent(row("10134"), row("10135"), cells, 1, 1);
    // A thing that comes onto the map already brings points, so the merge that made it must not
    // add them a second time.
    EXPECT_EQ(castle.Points() - before, row("10135")->eatExp);
}

// Whoever leaves while the gift still flies finds it on the map.
TEST_F(BeastPrinceTest, ASwapIsDoneWhatever) {
    std::string given = ToText(castle.run->taskExchangeId);
    int before = Board().GetItemNumById(given);
    Board().CreateItemByPosition(ToText(castle.run->taskNeeedId), {});
    ASSERT_TRUE(castle.Swap());
    Play(0.5f);
    // Takes away the figure half a second into the flight, so nothing is left that could finish
    // the animation.
    Scene::Find("itemParent/beastprince")->Destroy();
    Play(3);
    // The newest of these items is the one that flew. It must be fully visible although the flight
    // was cut short.
    EXPECT_EQ(Board().GetItemListByItemId(given).back()->Alpha(), 1);
    Enter();
    EXPECT_EQ(Board().GetItemNumById(given), before + 1);
}

TEST_F(BeastPrinceTest, TheSceneryMakesRoomForHim) {
    Play(1);
    auto table = Scene::Find("zhuangshi11");
    ASSERT_TRUE(table);
    // The table is made transparent and not destroyed, so the same pointer can be used after the
    // run.
    EXPECT_EQ(table->Alpha(), 0);
    CommondInfo::activityDic.Clear();
    Clock::Shift(3 * 86400);
    Quiet();
    EXPECT_EQ(table->Alpha(), 1);
}

// Roses and lights are worth something only as long as the castle waits for them.
TEST_F(BeastPrinceTest, WhatHeGaveChangesWhenItIsOfNoMoreUse) {
    int points = castle.Points();
    ASSERT_TRUE(Board().CreateItemByPosition("10113", {}));
    EXPECT_GT(castle.Points(), points) << "whatever comes onto the map counts";
    EXPECT_EQ(Board().GetItemNumById("10113"), 1);
    // More tickets than the way needs would do no harm: the loop ends when no step is possible.
    castle.AddTickets(20);
    while (castle.CanStep())
        castle.Step();
    EXPECT_EQ(Board().GetItemNumById("10113"), 1) << "a lit castle needs no more lights, but he still likes roses";
    CommondInfo::activityDic.Clear();
    Clock::Shift(3 * 86400);
    Quiet();
    EXPECT_EQ(Board().GetItemNumById("10113"), 0);
    // By now the run is over, and no item of this family may be left either.
    EXPECT_FALSE(Board().GetItemByItemType("72"));
}

TEST_F(BeastPrinceTest, TheFirstLightLeadsToARoomAndThePlayerChoosesTheWay) {
    Object* light = Board().CreateItemByPosition(BeastPrinceEvent::kLamp, {});
    ASSERT_TRUE(light);
    Board().CreateItemByPosition(BeastPrinceEvent::kLamp, {});
    Play(5);  // the run has just led there
    ASSERT_TRUE(Scene::Find("Canvas/guideMask"));
    TakePicture("beast-guide0");
    Tap(Board().GetItemByItemId(BeastPrinceEvent::kLamp)->Position() + Vec3(0, 0.2f));
    // One lamp was tapped, yet both are counted.
    EXPECT_EQ(castle.Tickets(), 2);
    Play(2);
    ASSERT_TRUE(Scene::Find("Canvas/guideMask"));
    TakePicture("beast-guide1");
    TapOn("PrefabmainPanel/activitynode/beastpricebtn");
    Play(2);
    EXPECT_FALSE(Scene::Find("Canvas/guideMask"));
    ASSERT_TRUE(Scene::Find("Canvas/BeastPrinceDlg/guideMask"));
    TakePicture("beast-guide2");
    EXPECT_TRUE(castle.run->yunIsopen);
    // A tap in the middle of the page takes the guide to its next part, which has a mask again.
    Tap(Scene::Find("Canvas/BeastPrinceDlg")->Position());
    Play(0.1f);
    ASSERT_TRUE(Scene::Find("Canvas/BeastPrinceDlg/guideMask"));
    TakePicture("beast-guide3");
    auto lamps = Scene::Find("Canvas/BeastPrinceDlg/view/road/trail/stops");
    // Lamps are counted from 0 here but from "1" in rewardIds, so tap(0) brings "1" and tap(2)
    // brings "3".
    auto tap = [lamps](int lamp) { Tap(lamps->ChildAt(lamp)->Find("gift")->Position()); };
    tap(0);
    Play(1);
    ASSERT_TRUE(Scene::Find("Canvas/TrailReward/guideMask"));
    TakePicture("beast-guide4");
    TapOn("Canvas/TrailReward/view/btns/linqubtn");
    Play(1);
    EXPECT_EQ(castle.run->rewardIds, std::vector<std::string>{"1"});
    Play(2);
    ASSERT_TRUE(Scene::Find("Canvas/BeastPrinceDlg/guideMask"));
    TakePicture("beast-guide5");
    Tap(Scene::Find("Canvas/BeastPrinceDlg")->Position());
    Play(0.5f);
    EXPECT_FALSE(Scene::Find("Canvas/BeastPrinceDlg/guideMask"));
    // Lamp 5 is not next to what has been lit, so instead of the reward just a preview appears.
    tap(5);
    Play(1);
    EXPECT_FALSE(Scene::Find("Canvas/TrailReward")) << "no way leads there yet";
    // The preview is the last child of the canvas and would lie above the lamp that is tapped
    // next.
    Scene::Find("Canvas")->Children().back()->Destroy();  // what it would give
    Play(0.5f);
    tap(2);
    Play(1);
    ASSERT_TRUE(Scene::Find("Canvas/TrailReward"));
    Scene::Find("Canvas/TrailReward")->Send("ClickLinqutBtn");
    Play(1);
    // "2" is missing because the player went from the first lamp straight to the third.
    EXPECT_EQ(castle.run->rewardIds, (std::vector<std::string>{"1", "3"}));
    TakePicture("beast-rooms");
}

TEST_F(BeastPrinceTest, ARunIsToldExplainedAndOpened) {
    // However often the button was pressed beforehand, the same three dialogs must come, in the
    // same order and once each.
    for (int taps : {0, 1, 2}) {  // on its button, before it shows itself
        Quiet();
        castle.run.Clear();
        Announce(BeastPrinceEvent::kId);
        for (int tap = 0; tap < taps; ++tap)
            castle.Visit();
        std::vector<std::string> shown;
        for (int seconds = 0; seconds < 12; ++seconds) {
            Play(1);
            for (Object* part : Scene::Find("Canvas")->Children())
                if (part->Name() != "PrefabmainPanel" && !IsMoment(*part)) {
                    shown.push_back(part->Name());
                    part->Destroy();
                }
        }
        EXPECT_EQ(shown, (std::vector<std::string>{"StroyDialogNew", "BeastPrinceDescDlg", "BeastPrinceDlg"})) << taps;
    }
}

// Whoever looks on as time runs out can still leave.
TEST_F(BeastPrinceTest, TheGuideEndsWithTheRun) {
    // Puts the guide at a later stage, so that the steps before it need not be played.
    Store::SetInt("beastGuide", 2);
    BeastPrinceEvent::FirstLight().GoOn();
    castle.AddTickets(1);
    castle.Open();
    Play(2);
    ASSERT_TRUE(Scene::Find("Canvas/BeastPrinceDlg/guideMask"));
    CommondInfo::activityDic.Clear();
    Clock::Shift(3 * 86400);
    Play(3);
    EXPECT_FALSE(Scene::Find("Canvas/BeastPrinceDlg/guideMask"));
    // The page may have closed with the run. If it is still there, a tap on a lamp must not offer
    // a reward that can be claimed.
    if (auto lamps = Scene::Find("Canvas/BeastPrinceDlg/view/road/trail/stops"))
        Tap(lamps->ChildAt(0)->Find("gift")->Position());
    Play(1);
    EXPECT_FALSE(Scene::Find("Canvas/TrailReward/view/btns/linqubtn") && Scene::Find("Canvas/TrailReward/view/btns/linqubtn")->Active());
}

TEST_F(BeastPrinceTest, TheSpellIsBrokenOnceARun) {
    Board().CreateItemByPosition(BeastPrinceEvent::kPrince, {});
    Play(2);
    ASSERT_TRUE(Scene::Find("Canvas/BestPrinceComplete"));
    Play(9);
    TakePicture("beast-prince");
    EXPECT_TRUE(Scene::Find("Canvas/BestPrinceComplete/view/replaybtn")->Active());
    // Clears the first scene away, so that finding one below could only mean that it was shown
    // again.
    Quiet();
    Board().CreateItemByPosition(BeastPrinceEvent::kPrince, {});
    Play(2);
    EXPECT_FALSE(Scene::Find("Canvas/BestPrinceComplete"));
}

// He stays when the castle has gone, gives a present a day, and can be traded when he has no more.
TEST_F(BeastPrinceTest, TheFreedPrinceThanksThePlayerForSomeDays) {
    Board().CreateItemByPosition(BeastPrinceEvent::kPrince, {});
    Quiet();
    // The castle's run gets no new announcement, while the prince himself stays on the board.
    CommondInfo::activityDic.Clear();
    auto tap = [] {
        Quiet();
        Board().GetItemByItemId(BeastPrinceEvent::kPrince)->Send("ClickPrefaItem");
        Play(1);
    };
    auto free = [] { return GlobalManager::mainMapCtl().ManyCellsLeft(); };
    for (int day = 0; day < 5; ++day) {
        Clock::Shift(86400);
        Quiet();
        int before = free();
        tap();
        // His present takes one free cell, which shows that a single one came that day.
        EXPECT_EQ(free(), before - 1) << "day " << day;
    }
    // On the sixth day there is no present left, and the tap offers the trade instead.
    Clock::Shift(86400);
    tap();
    EXPECT_TRUE(Board().GetItemByItemId(BeastPrinceEvent::kPrince)->Find("BalloonChangeItem"));
}

TEST_F(BeastPrinceTest, LampsLeadThroughTheCastleAndGiftsGoOn) {
    auto steps = castle.Steps();
    // One ticket for each step, so the whole way can be gone.
    castle.AddTickets(int(steps.size()));
    while (castle.CanStep())
        castle.Step();
    EXPECT_TRUE(castle.IsTrailDone());
    EXPECT_TRUE(HeadModel::Instance().IsHasKuang(BeastPrinceEvent::kFrame));
    Play(1);
    EXPECT_TRUE(Scene::Find("Canvas/BeastPrinceFrame"));
    TakePicture("beast-frame");
    Close("BeastPrinceFrame");
    DialogManager::Call("OpenBeastPrinceDlg");
    Play(2);
    TakePicture("beast-lit");
    EXPECT_EQ(Scene::Find("BeastPrinceDlg/view/act/icon")->Get<Image>()->PictureName(), "beast/rose") << "no more lights are wanted";
    Close("BeastPrinceDlg");
    struct Case { int points; size_t gifts; };
    // From 2400 points on, each further 600 add a gift: 13800 is 11400 more, which makes 19 steps
    // after the 13th gift and so 32. One point below 2400 there are still 12.
    for (auto [points, gifts] : {Case{0, 12}, {2399, 12}, {2400, 13}, {3000, 14}, {13800, 32}, {14400, 33}}) {
        // Adds the difference to reach exactly the wanted total, so the cases have to stay in
        // rising order.
        castle.AddPoints(points - castle.Points());
        EXPECT_EQ(castle.Gifts().size(), gifts) << points;
    }
    // Gifts that are ready are paid before the end, so the next run starts with nothing owed.
    castle.PayAll();
    EXPECT_FALSE(castle.AnyReady());
    CommondInfo::activityDic.Clear();
    Clock::Shift(3 * 86400);
    Quiet();
    EXPECT_FALSE(castle.HasRun());
    EXPECT_FALSE(Board().GetItemByItemId(BeastPrinceEvent::kCastle));

    // The frame from the first run is kept, which makes the last lamp's prize differ this time.
    Announce(BeastPrinceEvent::kId);
    castle.AddTickets(int(steps.size()));
    std::vector<ItemReawrdInfo> prize;
    while (castle.CanStep())
        prize = castle.Step();
    EXPECT_TRUE(castle.IsTrailDone());
    EXPECT_EQ(prize.size(), 1u) << "something else for who has the frame";
}

TEST_F(BeastPrinceTest, ADamagedRunHasAWishAndAGoal) {
    // The stored run has a wish and a last reward that are no use, and no taskExchangeId at all.
    Store::SetText("beastPrinceData", R"({"openTime":4000000000,"taskNeeedId":5,"finalyRewardId":-3})");
    // Reading has to replace such values by ids that have rows, since a swap looks them up.
    castle.run.Read();
    EXPECT_TRUE(ItemRows::GetItemInfoById(ToText(castle.run->taskNeeedId)));
    EXPECT_TRUE(ItemRows::GetItemInfoById(ToText(castle.run->taskExchangeId)));
    EXPECT_EQ(castle.run->finalyRewardId, BeastPrinceEvent::kFrame);
}
