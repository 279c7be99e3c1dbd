/*
 * Drives the candy event through its singleton and the shared board: merges fill a jar that sets
 * up mills, lollies open the windows of a house, and a fully opened house gives a roof prize.
 * SetUp announces a run, and the tests then write into its fields, above all changeItemNum, the
 * stock of lollies that OpenWindow spends, instead of earning everything by play. Some tests call
 * the event directly, others tap through its dialogs and compare what the player owns before and
 * after. One plays three days in a loop, without board or dialogs, to measure how far two kinds of
 * player get.
 */
#include "game/events/candy/CandySprintEvent.h"

#include "engine/core/Clock.h"
#include "engine/draw/Label.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/Goods.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/DragCtl.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/avatars/HeadModel.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/calendar/MergeAll.h"

namespace {
class CandySprintTest : public EventTest {
protected:
    static CandySprintEvent& Run() { return CandySprintEvent::Instance(); }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    void SetUp() override {
        EventTest::SetUp();
        Announce(CandySprintEvent::kId);
        Quiet();
    }
    // Ids count from 1 and the list from 0, so Window(7) reads index 6.
    static Rec<CandySprintRewardInfo> Window(int id) { return Run().Windows().at(size_t(id) - 1); }
    // The stock is overwritten with 1000 so that lollies can't run out on the way. The loop ends
    // when NextWindow has nothing more to give, so each OpenWindow has to succeed for it to come
    // to an end.
    static void OpenAll() {
        Run().run->changeItemNum = 1000;
        while (Rec<CandySprintRewardInfo> next = Run().NextWindow())
            Run().OpenWindow(*next);
    }
};
}

TEST_F(CandySprintTest, MergesFillTheJarAndAFullOneSetsUpAMill) {
    auto merge = [](int count, int made) {
        BaseMoveCtl::merged(MapKind::Main, BaseMoveCtl::Merge{count, made, 0, ItemRows::GetItemInfoById("80")}, Board());
    };
    const int size = Run().Jar().second;
    merge(3, 1);
    const int worth = Run().Jar().first;
    // This leaves the jar two small merges short. With a size of 100 and a worth of 5, say, 5 + 85
    // makes 90, and the merge of five into two below has to bring the other 10.
    Run().AddMergeJf(size - 3 * worth);
    Play(1.1f);
    EXPECT_EQ(Board().GetItemNumById(CandySprintEvent::kMill), 0);
    merge(5, 2);
    Play(1.1f);
    EXPECT_EQ(Board().GetItemNumById(CandySprintEvent::kMill), 1);
    // However much comes in at once, two mills wait at most. They are counted in kuangNum, which
    // falls to 1 when the next one is set up.
    Run().AddMergeJf(10000);
    EXPECT_EQ(Run().run->kuangNum, 2) << "no more at once";
    Play(3.1f);  // nothing else comes before one has seen the first
    EXPECT_EQ(Board().GetItemNumById(CandySprintEvent::kMill), 1) << "one after the other";
    Board().GetItemByItemId(CandySprintEvent::kMill)->Send("DestroyItem");
    Play(1.1f);
    EXPECT_EQ(Board().GetItemNumById(CandySprintEvent::kMill), 1);
    EXPECT_EQ(Run().run->kuangNum, 1);
}

TEST_F(CandySprintTest, OneWindowOpensTheNextForLollies) {
    EXPECT_TRUE(Run().OpenWindow(*Window(7)).empty()) << "without a lolly";
    // With lollies in stock, the refusal of window six can't be for want of them.
    Run().run->changeItemNum = 3;
    EXPECT_TRUE(Run().OpenWindow(*Window(6)).empty()) << "the one beside it is shut";
    for (int id = 1; id <= int(Run().Windows().size()); ++id)
        EXPECT_EQ(Run().IsReachable(*Window(id)), id == 7) << id;
    EXPECT_FALSE(Run().OpenWindow(*Window(7)).empty());
    EXPECT_TRUE(Run().OpenWindow(*Window(7)).empty()) << "once";
    EXPECT_FALSE(Run().OpenWindow(*Window(8)).empty()) << "this one is free";
    // Three less one for window seven. The second try at it and the free window eight have cost
    // nothing.
    EXPECT_EQ(Run().run->changeItemNum, 2);
}

TEST_F(CandySprintTest, TheWholeHouseGivesAFrameOnceAndIsBakedAnew) {
    OpenAll();
    EXPECT_TRUE(Run().IsHouseOpen()) << "every window can be reached";
    EXPECT_NE(Run().Roof().itemId, 2139) << "the frame, as long as the player doesn't have it";
    Run().Open();
    Play(2);
    TakePicture("candy_roof");
    // The frame is the player's while the roof is still on show, before its button is tapped.
    EXPECT_TRUE(HeadModel::Instance().IsHasKuang(CandySprintEvent::kFrame));
    ASSERT_TRUE(Scene::Find("Canvas/CandySprintRoof"));
    TapOn("CandySprintRoof/view/button");
    Play(1);
    TakePicture("candy_again");
    Close("Canvas/CandySprintAgain");
    // The list of opened windows is empty again, so the house can be opened a second time, but
    // then without a roof to take.
    EXPECT_TRUE(Run().run->getChangePro.empty());
    OpenAll();
    EXPECT_TRUE(Run().TakeRoof().empty());
}

TEST_F(CandySprintTest, ATapOnAWindowOpensItAndPaysOnce) {
    Run().run->changeItemNum = 8;
    Run().AddPoints(10);
    Run().AddMergeJf(25);
    Quiet();
    Run().Open();
    Play(1.5f);
    TakePicture("candy");
    // Gift and belongings are noted before the tap, so that the difference below is what this
    // window has paid.
    ItemReawrdInfo gift = Run().GiftOf(*Window(7)).front();
    Ledger before = Owned();
    TapOn("CandySprintDlg/view/house/windows/7");
    Play(1);
    TakePicture("candy_window");
    TapOn("CandySprintReward/view/linqubtn");
    // No time passes between the two taps, so the second one meets the dialog before it can go
    // away.
    TapOn("CandySprintReward/view/linqubtn");
    Play(1);
    EXPECT_EQ(Run().run->changeItemNum, 7);
    EXPECT_EQ(Owned()[ToText(gift.itemId)] - before[ToText(gift.itemId)], gift.itemNum);
    TapOn("CandySprintDlg/view/house/windows/8");
    Play(0.5f);
    TakePicture("candy_free");
    EXPECT_EQ(Run().run->getChangePro.size(), 2u);
}

TEST_F(CandySprintTest, TheParcelHoldsATreeAndLolliesAreTakenUp) {
    Object* parcel = Board().CreateItemByPosition("11125", {});
    parcel->Send("ClickPrefaItem");
    Play(1);
    Object* open = Board().GetItemByItemId("11126");
    ASSERT_TRUE(open);
    open->Send("ClickPrefaItem");
    Play(1);
    Scene::Find("OpenBoxDlgNew")->Send("ClickOpenEvent");
    Play(2);
    EXPECT_TRUE(Board().GetItemByItemType("229"));
    // A lolly on the land isn't in the stock yet; the tap is what counts it.
    Board().CreateItemByPosition(CandySprintEvent::kLolly, {})->Send("ClickPrefaItem");
    EXPECT_EQ(Run().run->changeItemNum, 1);
}

TEST_F(CandySprintTest, WhatLiesUnderTheRoofIsPaidAlsoAtTheEnd) {
    // The roof is left untaken here, so the frame can come only from the end of the run.
    OpenAll();
    Clock::Shift(3 * 86400);
    Play(2);
    Quiet();
    EXPECT_FALSE(Run().HasRun());
    EXPECT_TRUE(HeadModel::Instance().IsHasKuang(CandySprintEvent::kFrame));
}

// What three days bring to whoever merges so much, in points for the jar. Tells designers how far they come.
TEST_F(CandySprintTest, ThreeDaysAreWorthwhileForEverybody) {
    constexpr int kMillSteps = 4, kTreeSteps = 4;
    // The second number is the points of a day, given in 16 parts: the casual player gets 10 a
    // part, the eager one 40, over 48 parts. The last two are the least windows and levels they
    // must reach.
    struct { const char* who; int merged, windows, levels; } const kPlayers[] = {{"casual", 160, 6, 5}, {"eager", 640, 21, 11}};
    for (const auto& player : kPlayers) {
        Run().run = std::make_shared<CandySprintData>();
        Run().run->openTime = Clock::Now();
        // Kept over all parts of a player's run, so that what is too little to merge now can be
        // merged later.
        std::map<std::string, int> sweets;
        int mills = 0;
        auto work = [&](const std::string& what, int steps) {
            for (int step = 0; step < steps; ++step)
                for (const std::string& item : Goods::Roll(ToInt(what)))
                    ++sweets[item];
        };
        for (int part = 0; part < 3 * 16; ++part) {
            Run().AddMergeJf(player.merged / 16);
            // No mill is set up on the board in this loop, so the waiting ones are counted down by
            // hand.
            for (; Run().run->kuangNum > 0; ++mills, --Run().run->kuangNum)
                work(CandySprintEvent::kMill, kMillSteps);
            // Points go in by portions of at most 8: 20 arrive as 8, 8 and 4.
            for (int points = MergeAll(sweets); points > 0; points -= 8)
                Run().AddPoints(std::min(points, 8));
            for (; sweets["11125"] > 0; --sweets["11125"])
                work(Goods::Roll(11126).front(), kTreeSteps);
            // The exchange sets the pile to zero, or the same lollies would be counted again in
            // the next part.
            Run().run->changeItemNum += std::exchange(sweets[CandySprintEvent::kLolly], 0);
            while (Rec<CandySprintRewardInfo> next = Run().NextWindow())
                Run().OpenWindow(*next);
            // Goes on from what has been stored, so progress that was never saved would be missing
            // in the results.
            Run().run.Read();
        }
        int windows = int(Run().run->getChangePro.size()), levels = Run().LevelsReached();
        std::printf("%s: %d mills, %d windows, level %d\n", player.who, mills, windows, levels);
        EXPECT_GE(windows, player.windows);
        EXPECT_GE(levels, player.levels);
    }
}

TEST_F(CandySprintTest, AnEndUnderTheOpenDialogPaysOnceAndClearsTheLand) {
    // Just enough for the first level, whose gift is then due but not yet taken when the end
    // comes.
    Run().AddPoints(Run().Levels().front()->needJf);
    Board().CreateItemByPosition("11112", {});
    EndUnderOpenDialog(Run(), Run().GiftOf(0, false).front());
    EXPECT_FALSE(Board().GetItemByItemType("227"));
}

TEST_F(CandySprintTest, TheFirstLollyStaysInItsPlaceUntilItIsTapped) {
    Object* lolly = Board().CreateItemByPosition(CandySprintEvent::kLolly, {});
    ASSERT_NE(lolly, nullptr);
    EXPECT_TRUE(DragCtl::held(CandySprintEvent::kLolly));
    // Another item on the same land stays free to move, so the hold is for the lolly alone.
    EXPECT_FALSE(DragCtl::held("90"));
    lolly->Send("ClickPrefaItem");
    EXPECT_FALSE(DragCtl::held(CandySprintEvent::kLolly));
}

TEST_F(CandySprintTest, ALessonThatAnEarlierRunHasLeftWaitsForALolly) {
    Store::SetInt("candyguid", 3);
    Run().FirstLolly().GoOn();
    // Without a lolly the fox speaks and no mask is shown; with one it is the other way round.
    for (int lollies : {0, 1}) {
        Run().run->changeItemNum = lollies;
        Run().Open();
        Play(2);
        EXPECT_EQ(Scene::Find("CandySprintDlg/guideMask") != nullptr, lollies > 0);
        EXPECT_EQ(Scene::Find("CandySprintDlg/view/road/fox/said/text")->Get<Label>()->GetText().empty(), lollies > 0)
            << "the fox tells whoever has no lolly where they are found";
        if (lollies)
            Scene::Find("CandySprintDlg")->Send("ClickWindow", 6);
        Close("CandySprintReward");
        Play(2);
        EXPECT_FALSE(Scene::Find("CandySprintDlg/guideMask")) << "whoever has looked at it needn't buy it";
        Close("CandySprintDlg");
        Play(1);
    }
    // Opened past the dialog, without a tap, so the lesson has to find its place from the state of
    // the run.
    Run().OpenWindow(*Window(7));
    Run().Open();
    Play(2);
    EXPECT_TRUE(Run().FirstLolly().IsAt(CandySprintEvent::WindowIsOpen)) << "nobody is held before an open window";
}
