/*
 * Plays limited offers the way a player meets them: an activity is announced by its number, some
 * seconds pass, a button appears, and clicks in the dialog together with a payment reported by
 * TestStore change what the player owns. Results are read from the ledger, the player's fields and
 * the buttons in the scene. Offers remember what was sold under stored keys, so tests that depend
 * on such a key delete it first. A payment is reported after the card's ClickPay.
 */
#include "OfferTest.h"
#include "engine/data/Store.h"
#include "game/events/stars/StarEvent.h"
#include "game/shop/goods/TiliBank.h"
#include "game/ui/BackKey.h"
#include "game/ui/NewGetRewardDlg.h"

using TrialTest = OfferTest;

// Looks the card up anew at each call, by its place in the list, so no pointer is kept while cards
// change. The dialog has to be open.
static Object* Card(int place, const char* part) { return Scene::Find("TrialDlg/view/list/content")->ChildAt(place)->Find(part).Get(); }

TEST_F(TrialTest, EachPartOfATrialIsSoldOnceAndThenItIsOver) {
    TestStore store;
    for (const char* key : {"orderextraiostest", "activity_test_80"})
        Store::Delete(key);
    player().playerLevel = 1;
    Announce(87);
    Play(1.1f);
    EXPECT_FALSE(TrialButton());
    player().playerLevel = 2;
    Play(1.1f);
    ASSERT_TRUE(TrialButton());
    TrialButton()->Get<Button>()->Click();
    Play(1);
    // Card 1 is bought before card 0, so the stored text below must read "1,0". It keeps the order
    // of purchase, not that of the list.
    for (int card : {1, 0}) {
        ASSERT_TRUE(Card(card, "buyBtn")->Active());
        Card(card, "buyBtn")->Get<PayButton>()->ClickPay();
        store.Pay("food" + ToText(card), "p", card ? "order_deluxe_pack_2_14.99" : "event_surprise_pack_5.99");
        Play(1);
        Close("NewGetRewardDlg");
        EXPECT_TRUE(Card(card, "check")->Active());
    }
    EXPECT_EQ(Store::Text("orderextraiostest"), "1,0");
    EXPECT_FALSE(TrialButton());
    Close("TrialDlg");

    Announce(80);
    Play(1.1f);
    // The announcement is taken away while the button is still there, so the click meets an offer
    // that has just ended. It is put back afterwards, and the same button must work again.
    auto calendar = std::exchange(CommondInfo::activityDic[80], nullptr);
    TrialButton()->Get<Button>()->Click();
    EXPECT_FALSE(DialogManager::IsOpen("TrialDlg")) << "it ended under the finger";
    CommondInfo::activityDic[80] = calendar;
    TrialButton()->Get<Button>()->Click();
    Play(1);
    int gems = player().zuanShi;
    // The gift on card 1 hangs on the payment for card 0. Before it a click gives nothing; after
    // it the first of two clicks gives 200 gems and the second gives no more.
    Card(1, "giftBtn")->Get<Button>()->Click();
    EXPECT_EQ(player().zuanShi, gems) << "it comes with the other one";
    Card(0, "buyBtn")->Get<PayButton>()->ClickPay();
    store.Pay("pair", "p", "event_surprise_pack_5.99");
    Card(1, "giftBtn")->Get<Button>()->Click();
    Card(1, "giftBtn")->Get<Button>()->Click();
    EXPECT_EQ(player().zuanShi, gems + 200);
    EXPECT_FALSE(TrialButton());
}

TEST_F(TrialTest, APiggyBankOnTrialCanBeOpenedAtOnce) {
    TiliBank& bank = TiliBank::Instance();
    // The bank is a single instance that outlives a test, so its run is dropped both before and
    // after.
    bank.run = nullptr;
    player().playerLevel = 3;
    Announce(125);
    EXPECT_FALSE(bank.IsFor()) << "the usual one comes later";
    Announce(79);
    ASSERT_TRUE(bank.IsFor());
    EXPECT_TRUE(bank.IsEnough());
    EXPECT_EQ(bank.EndTime(), bank.run->openTime + 2 * Clock::kDay);
    bank.run = nullptr;
}

TEST_F(TrialTest, WhoServesManyOrdersIsOfferedFoodForAnHour) {
    TestStore store;
    player().playerLevel = 16;
    for (int past : {101, 102, 103})
        Announce(past, 30 * 86400);
    Announce(106);
    StarEvent& orders = StarEvent::Of(StarEvent::Order);
    ASSERT_TRUE(orders.IsOpen());
    // Level 7 is tried first and level 8 next, to pin the border at which the button appears. The
    // run is written to directly, so changed() has to be called by hand after each change.
    orders.run->nowLevel = 7;
    StarEvent::changed();
    EXPECT_FALSE(ButtonOf("orderExtraBtn"));
    orders.run->nowLevel = 8;
    orders.run->tiliPanel = 8;
    StarEvent::changed();
    EXPECT_TRUE(ButtonOf("orderExtraBtn"));
    Quiet();
    player().playerLevel = 1;  // the basket stays
    ButtonOf("orderExtraBtn")->Get<Button>()->Click();
    Play(1);
    // The whole ledger is compared, not just the four dishes. Two of each must come, and anything
    // else given or taken would fail as well.
    Ledger before = Owned();
    Buy(store, "OrderExtraPay/view/buyBtn", "food", "order_deluxe_pack_2_14.99");
    for (const char* dish : {"2153", "2154", "2155", "2156"})
        before[dish] += 2;
    EXPECT_EQ(Owned(), before);
    EXPECT_FALSE(ButtonOf("orderExtraBtn"));
    orders.run.Clear();
}

TEST_F(TrialTest, AFriendWhoWokeUpOffersAPackAndAsksOnceMore) {
    TestStore store;
    Scene::Find<PopupQueue>()->AddDlgToList({36, 54});
    Play(2);
    ASSERT_TRUE(DialogManager::IsOpen("RoleAwakePay"));
    // The first press brings up the question and the second takes it away again. The dialog itself
    // stays open, which the purchase below needs.
    BackKey::Press();
    EXPECT_TRUE(Scene::Find("RoleAwakePay/view/sure"));
    BackKey::Press();
    EXPECT_FALSE(Scene::Find("RoleAwakePay/view/sure"));
    Ledger expected = Owned();
    for (auto [item, count] : Ledger{{"2075", 600}, {"2140", 3}, {"1740", 3}})
        expected[item] += count;
    Buy(store, "RoleAwakePay/view/buyBtn", "friend", "character_completion_package_6.99");
    EXPECT_EQ(Owned(), expected);
    Play(1);
    EXPECT_FALSE(DialogManager::IsOpen("RoleAwakePay"));
}

TEST_F(TrialTest, WhoHasBeenAskedToStayOnceIsLetGo) {
    auto tapBeside = [] { Scene::Find("RoleAwakePay")->Send("ClickClose"); };
    for (const std::function<void()>& leave : {std::function<void()>(BackKey::Press), std::function<void()>(tapBeside)}) {
        Scene::Find<PopupQueue>()->AddDlgToList({36, 54});
        Play(2);
        // Leaving takes three steps: the first asks, the second closes the question, the third
        // closes the dialog. The back key and a tap beside it must behave alike.
        for (bool isOpen : {true, true, false}) {
            ASSERT_TRUE(DialogManager::IsOpen("RoleAwakePay"));
            leave();
            Play(1);
            EXPECT_EQ(DialogManager::IsOpen("RoleAwakePay"), isOpen);
        }
    }
}

TEST_F(TrialTest, AStatuesGiftsComeWithTheFirst) {
    TestStore store;
    Store::Delete("statuelevelforiostest");
    Announce(86);
    Play(1.1f);
    ASSERT_TRUE(TrialButton());
    TrialButton()->Get<Button>()->Click();
    Play(1);
    TakePicture("trial-statue");
    Ledger before = Owned();
    Card(1, "giftBtn")->Get<Button>()->Click();
    EXPECT_EQ(Owned(), before);
    Card(0, "buyBtn")->Get<PayButton>()->ClickPay();
    store.Pay("gifts", "p", "immediately_complete_the_package4_12.99");
    // Card 0 was paid for and gave its own share; cards 1 to 4 are free and are clicked one by
    // one. Together they make 730 of the same item.
    for (int step = 1; step < 5; ++step)
        Card(step, "giftBtn")->Get<Button>()->Click();
    EXPECT_EQ(Owned()["2078"] - before["2078"], 50 + 80 + 120 + 180 + 300);
    EXPECT_FALSE(TrialButton());
}

// Also when the payment arrives after it.
TEST_F(TrialTest, WhatComesFreeWithAPaidCardComesAtTheTrialsEnd) {
    TestStore store;
    for (bool late : {false, true}) {
        SCOPED_TRACE(late);
        Store::Delete("statuelevelforiostest");
        Announce(86);
        Play(1.1f);
        TrialButton()->Get<Button>()->Click();
        Play(1);
        const int before = Owned()["2078"];
        // The purchase begins while the trial is running, also in the late round. There the
        // payment arrives after the end, so the count is still unchanged when the time is up and
        // reaches 730 after the second payment call.
        Card(0, "buyBtn")->Get<PayButton>()->ClickPay();
        if (!late)
            store.Pay("gifts", "p", "immediately_complete_the_package4_12.99");
        Clock::Shift(3 * 86400);
        Play(2);
        EXPECT_EQ(Owned()["2078"] - before, late ? 0 : 50 + 80 + 120 + 180 + 300);
        if (late)
            store.Pay("later", "p", "immediately_complete_the_package4_12.99");
        Play(2);
        EXPECT_EQ(Owned()["2078"] - before, 50 + 80 + 120 + 180 + 300);
        EXPECT_LE(Scene::FindAll<NewGetRewardDlg>().size(), 2u) << "the one that was paid for, and all others together";
        Quiet();
    }
}
