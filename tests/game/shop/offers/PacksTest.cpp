/*
 * Drives the calendar's short packs from announcement to payment through the scene's own buttons,
 * with TestStore standing in for the shop. A test announces an event, lets time run until the
 * popup queue opens a dialog, pays, and compares the player's counters with those noted before.
 * The reward dialog is closed after a purchase so that the next step finds the offer again.
 */
#include "OfferTest.h"
#include "engine/data/Store.h"
#include "game/events/stars/StarEvent.h"

// Packs that the calendar brings for a day or two.
using PacksTest = OfferTest;

TEST_F(PacksTest, TheSmallPackBringsAnotherGiftEachTime) {
    TestStore store;
    // The second argument is how long ago the run began. At 82800 seconds, 23 hours, the pack
    // stays away; one second less still lets the player in.
    Announce(130, 82800);
    EXPECT_FALSE(ButtonOf("xiangouBtn")) << "too late to join";
    Announce(130, 82799);
    ASSERT_TRUE(ButtonOf("xiangouBtn"));
    Play(2);
    ASSERT_TRUE(DialogManager::IsOpen("XiangouPay")) << "it shows itself once";
    int gems = player().zuanShi, stamina = player().tiLi;
    Scene::Find("XiangouPay/view/buyBtn")->Get<PayButton>()->ClickPay();
    store.Cancel();
    EXPECT_EQ(player().zuanShi, gems);
    // Each round uses its own order number, luxury0 to luxury2. Only the sums of the three gifts
    // are checked, and after the third the button and the popup are gone.
    for (int time = 0; time < 3; ++time) {
        Buy(store, "XiangouPay/view/buyBtn", "luxury" + ToText(time), "1.99");
        Play(1);
        Close("NewGetRewardDlg");
    }
    EXPECT_EQ(player().zuanShi, gems + 180);
    EXPECT_EQ(player().tiLi, stamina + 420);
    EXPECT_FALSE(ButtonOf("xiangouBtn"));
    Play(2);
    EXPECT_FALSE(DialogManager::IsOpen("XiangouPay"));
}

TEST_F(PacksTest, TheSmallPackCanComeQuietly) {
    Announce(130, 0, "1");
    Play(2);
    EXPECT_TRUE(ButtonOf("xiangouBtn"));
    EXPECT_FALSE(DialogManager::IsOpen("XiangouPay"));
}

TEST_F(PacksTest, WhatHadNoTurnShowsItselfAfterTheNextStart) {
    Announce(123);
    Announce(122);
    // Gives each dialog its own bit: 1 for the first, 2 for the second, 0 for none and 3 for both.
    // Therefore 3 - first names the one that has not been seen: after 1 it is 2.
    auto shown = [] { return DialogManager::IsOpen("SupervaluePay") + 2 * DialogManager::IsOpen("EndlessPayDlg"); };
    Play(3);
    int first = shown();
    ASSERT_TRUE(first == 1 || first == 2) << "one at a time";
    Close(first == 1 ? "SupervaluePay" : "EndlessPayDlg");
    Play(5);
    EXPECT_EQ(shown(), 0) << "there is peace after each";
    Enter();
    Play(4);
    EXPECT_EQ(shown(), 0) << "they have just come";
    PopupQueue::GreetAgain();
    Play(4);
    EXPECT_EQ(shown(), 3 - first);
}

TEST_F(PacksTest, TheTreasureShipsFreeChestsOpenWithTheFirst) {
    TestStore store;
    Announce(123);
    Play(2);
    ASSERT_TRUE(DialogManager::IsOpen("SupervaluePay"));
    auto gift = [](int cell) { Scene::Find("SupervaluePay/view/" + ToText(cell) + "/giftBtn")->Get<Button>()->Click(); };
    int gems = player().zuanShi, stamina = player().tiLi;
    gift(1);
    EXPECT_EQ(player().zuanShi, gems) << "it is locked";
    Buy(store, "SupervaluePay/view/0/buyBtn", "ship", "character_completion_package_6.99");
    Play(1);
    Close("NewGetRewardDlg");
    EXPECT_EQ(player().zuanShi, gems + 588) << "everybody's first ship is the small one";
    gift(1);
    Play(1);
    Close("NewGetRewardDlg");
    // The chest's content varies, so what remains after the ship's 588 gems is checked as a range.
    int surprise = player().zuanShi - gems - 588;
    EXPECT_GE(surprise, 10);
    EXPECT_LE(surprise, 100);
    EXPECT_TRUE(ButtonOf("supervaluePayBtn"));
    Close("SupervaluePay");
    Clock::Shift(172800);
    TimedEvent::EachSecond();
    EXPECT_GE(player().tiLi, stamina + 10) << "the forgotten chest comes by itself";
    EXPECT_FALSE(ButtonOf("supervaluePayBtn"));
}

TEST_F(PacksTest, WhatIsPaidForAfterTheShipHasLeftComesWhole) {
    TestStore store;
    int gems = player().zuanShi, stamina = player().tiLi;
    // No event is announced here, so the goods must come from the order's own data: 588 + 40 = 628
    // gems and 70 stamina.
    Purchases::Buy("6.99", "supervaluePay", "5,2075,588;2075,40;2078,70");
    store.Pay("late", "p", "6.99");
    EXPECT_EQ(player().zuanShi, gems + 628);
    EXPECT_EQ(player().tiLi, stamina + 70);
}

TEST_F(PacksTest, ARunOfTheOrdersKeepsToOnePack) {
    TestStore store;
    auto& run = StarEvent::Of(StarEvent::Order).run;
    player().playerLevel = 10;
    Store::SetInt("orderBuytime", Clock::Now());
    DialogManager::Open("OrderPay");
    Frames(60);
    EXPECT_EQ(run->boxType, 1);
    Close("OrderPay");
    // The run settled on pack 1 at level 10. Raising the level before reopening must not change
    // the goods.
    player().playerLevel = 30;
    DialogManager::Open("OrderPay");
    Frames(60);
    Ledger expected = Owned();
    for (auto [item, count] : Ledger{{"2015", 1000}, {"2075", 300}, {"1740", 5}})
        expected[item] += count;
    Buy(store, "OrderPay/view/buyBtn", "cook", "4.99");
    EXPECT_EQ(Owned(), expected);
    EXPECT_TRUE(run->isBuyOver);
    run.Clear();
}
