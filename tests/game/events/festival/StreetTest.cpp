/*
 * Follows event 52 from sleep to its end. Stamina spent on the land adds up as noise until
 * somebody wakes; from then on used-up trees leave stalls, chalks turn into presents, and things
 * that are made bring points. Most tests skip the noise with Wake and call the hooks of KanFaItem
 * and ItemCreateManager directly instead of playing the work out. The end is reached by shifting
 * the clock, after which what is still owed must be paid.
 */
#include "game/board/BaseItem.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/festival/StreetEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class StreetTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Announce(52);
        Quiet();
    }
    void TearDown() override {
        event.run.Clear();
        EventTest::TearDown();
    }
    void Wake() {
        // Puts the noise right at its threshold and saves it, as if enough stamina had been spent.
        event.run->tilinum = StreetEvent::kNoise;
        event.run.Save();
    }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    static int On(const char* id) { return Board().GetItemNumById(id); }
    // Creates another tree with each call and doesn't look for one, so a test that needs the same
    // tree again must keep the reference.
    static KanFaItem& Tree() { return *Board().CreateItemByPosition("1250", {})->Get<KanFaItem>(); }
    static void Fell(KanFaItem& tree) {
        std::string next;
        // Calls only the hook for a used-up item. The tree itself stays on the map and can be used
        // up again.
        KanFaItem::usedUp(tree, next);
    }
    StreetEvent& event = StreetEvent::Instance();
};
}

TEST_F(StreetTest, NoiseWakesHimAndTellsOnce) {
    ASSERT_TRUE(event.IsOpen());
    GameData::Instance().playInfoCtl.CostTiLi(18);
    EXPECT_FALSE(event.IsAwake());
    event.Open();
    Play(1);
    TakePicture("street-asleep");
    Close("StreetDlg");
    GameData::Instance().playInfoCtl.CostTiLi(5);
    // 18 wasn't enough and 18 + 5 = 23 is, so the threshold lies between them. The next 5 are no
    // longer counted.
    EXPECT_EQ(event.run->tilinum, 23);
    Play(2);
    ASSERT_NE(Scene::Find("StreetAwake"), nullptr);
    Close("StreetAwake");
    Play(1);
    EXPECT_NE(Scene::Find("StreetDlg"), nullptr);
    GameData::Instance().playInfoCtl.CostTiLi(5);
    EXPECT_EQ(event.run->tilinum, 23) << "he is awake";
}

TEST_F(StreetTest, AStallOpensWhereSomethingWasUsedUpAndTheNextWaitsBehindIt) {
    KanFaItem& tree = Tree();
    Fell(tree);
    EXPECT_FALSE(Board().GetItemByItemType("243")) << "he sleeps";
    Wake();
    // The step of the used-up tree chooses the stall: every two steps lead to the next one, from 2
    // for 11401 to 10 for 11405.
    struct { int step; const char* stall; } const kCases[] = {{2, "11401"}, {4, "11402"}, {6, "11403"}, {8, "11404"}, {10, "11405"}};
    for (const auto& c : kCases) {
        *tree.Work().step = c.step;
        Fell(tree);
        Frames(2);
        Object* stall = Board().GetItemByItemType("243");
        ASSERT_TRUE(stall);
        EXPECT_EQ(stall->Get<BaseItem>()->Info()->itemId, c.stall);
        Fell(tree);
        EXPECT_EQ(Board().GetItemListByItemType("243").size(), 1u) << "the second waits";
        // Once for the stall on the map and once for the one that waited behind it, so the next
        // row starts without any.
        Board().removeItemByType("243");
        Board().removeItemByType("243");
    }
    DialogManager::Open("StreetSet");
    Play(1);
    // Two quick taps must count as one. If the second switched the stalls on again, the tree below
    // would leave one.
    for (int taps = 0; taps < 2; ++taps)  // as some people do
        TapQuicklyOn("StreetSet/view/btn");
    Close("StreetSet");
    Fell(tree);
    EXPECT_FALSE(Board().GetItemByItemType("243"));
}

TEST_F(StreetTest, WhoHasNoChalkIsLedToTheTreeThatIsUsedUpSoonest) {
    Wake();
    // A rival that stays as it was created; the arrow must go to the other tree, which is set to
    // step 2.
    Tree();
    KanFaItem& tree = Tree();
    *tree.Work().step = 2;
    event.Open();
    Play(1);
    TapOn("StreetDlg/view/act");
    Play(1.5f);
    EXPECT_FALSE(Scene::Find("StreetDlg"));
    EXPECT_TRUE(tree.Owner().Find("jianTou"));
}

TEST_F(StreetTest, ChalksBecomePresentsAndTheFirstBringMusic) {
    Wake();
    for (int i = 0; i < 3; ++i)
        Board().CreateItemByPosition("11414", {});
    event.Paint();
    // Painting takes the chalks at once and only notes three presents as owed; they reach the map
    // while time is played, and the debt falls back to zero.
    EXPECT_EQ(On("11414"), 0);
    EXPECT_EQ(event.run->dropBoxNum, 3);
    Play(4);
    EXPECT_EQ(On("11431"), 3);
    EXPECT_EQ(event.run->dropBoxNum, 0);
    EXPECT_GT(event.music.Left(), 3500);
    int seconds = 60;
    KanFaItem& tree = Tree();
    // The seconds are passed by reference, and while the music plays the hook sets the 60 to zero.
    KanFaItem::stepTime(tree, seconds);
    EXPECT_EQ(seconds, 0) << "trees are felled at once";
    Quiet();
    Object* first = Board().GetItemByItemId("11431");
    Play(4);
    ASSERT_TRUE(first->Find("jianTou"));
    first->Find("jianTou")->Destroy();  // as when something else is pointed at just then
    Frames(1);
    first->Send("ClickPrefaItem");
    Play(4);
    EXPECT_FALSE(first->Find("jianTou"));
    Quiet();
    // No music within thirteen hours, then again
    for (auto [later, plays] : {std::pair(2 * 3600, false), {13 * 3600, true}}) {
        // The shifts add up. Two hours after the first music it is over and presents don't start
        // it again; another thirteen hours later they do.
        Clock::Shift(later);
        event.run->dropBoxNum = 1;
        event.DropPresents();
        EXPECT_EQ(event.music.Left() > 0, plays) << later;
    }
}

TEST_F(StreetTest, TheBandPaysUntilTheLastGiftAndTheKingIsCelebrated) {
    Wake();
    auto made = [](const char* id) {
        // Placing a thing doesn't tell how it came, so its arrival is reported by hand as made.
        ItemCreateManager::arrived(Came::Made, *ItemRows::GetItemInfoById(id), Board().CreateItemByPosition(id, {}));
    };
    made("11422");
    EXPECT_EQ(event.Points(), 2);
    // With the last gift reached, 11423 adds no more points, but the band still remembers that it
    // was made.
    event.run->jifenSum = event.Gifts().back().needed;
    made("11423");
    EXPECT_EQ(event.Points(), event.Gifts().back().needed);
    EXPECT_TRUE(event.band.IsMade("11423"));
    event.Open();
    Play(1);
    TakePicture("street");
    auto gear = [] { return Scene::Find("StreetDlg")->Find("view/setBtn")->Active(); };
    EXPECT_TRUE(gear()) << "stalls may be switched off now";
    Quiet();
    // The dialog stays open across the end, and its button for the stalls has to vanish there
    // without a reopening.
    Clock::Shift(2 * 86400);
    Play(3);
    EXPECT_FALSE(gear()) << "none comes any more";
}

TEST_F(StreetTest, WhatHeHasDrawnIsPaidAfterTheEnd) {
    Wake();
    event.run->dropBoxNum = 2;
    event.run->jifenSum = 12;
    // Saves the fields that were written directly, so that the end finds them in the stored run as
    // well.
    event.run.Save();
    Ledger before = Owned();
    Clock::Shift(2 * 86400);
    Play(2);
    Quiet();
    Play(1);
    EXPECT_FALSE(event.HasRun());
    Ledger after = Owned();
    // Twelve points are enough for one gift that nobody has claimed, and the two presents that
    // were never dropped are handed over as they are.
    EXPECT_EQ(after["2081"] - before["2081"], 1);
    EXPECT_EQ(after["11431"] - before["11431"], 2) << "presents hold ordinary things";
}
