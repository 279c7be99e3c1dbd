/*
 * Plays through two offers in which one part unlocks the next: a long chain of free and paid
 * gifts, and a pack whose purchase opens a free second one. The tests announce an event, tap
 * gifts, pay through the test store and shift the clock past the end, then compare what the player
 * owns with an amount read beforehand. Gifts that were open but not taken have to arrive when the
 * offer ends, and a payment that comes late still counts. The last test needs no game at all and
 * checks the order of free and paid rows in the tables.
 */
#include "OfferTest.h"
#include "engine/draw/Image.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/shop/offers/EndlessChain.h"
#include "game/shop/offers/OneAddOnePay.h"
#include "game/ui/NewGetRewardDlg.h"

// Offers in which one part opens the next.
using GiftChainTest = OfferTest;

// The place is a position among the cards on show, not the number of a gift: once the cards have
// moved up, place 0 holds the next gift.
static Object* Card(int place, const char* part = "") {
    return Scene::Find("EndlessPayDlg/view/content")->ChildAt(place)->Find(part).Get();
}

static void TakeGift(int place) { Card(place, "giftBtn")->Get<Button>()->Click(); }

TEST_F(GiftChainTest, GiftsOfAChainAreTakenInOrder) {
    TestStore store;
    player().playerLevel = 11;
    // 169200 seconds are 47 hours. The chain is over after 172800, so whoever comes with an hour
    // or less to go is not let in, while one second earlier still counts.
    Announce(122, 169200);
    EXPECT_FALSE(ButtonOf("endlessPay")) << "too late to join";
    Announce(122, 169199, "2");
    Play(2);
    ASSERT_TRUE(DialogManager::IsOpen("EndlessPayDlg"));
    EXPECT_EQ(Scene::Find("EndlessPayDlg/view/scene")->Get<Image>()->PictureName(), "scene/fair");
    player().playerLevel = 12;  // the chain stays
    int stamina = player().tiLi, coins = player().gold, gems = player().zuanShi;
    TakeGift(1);
    EXPECT_EQ(player().gold, coins) << "it is locked";
    TakeGift(0);
    TakeGift(0);
    EXPECT_EQ(player().tiLi, stamina + 15) << "once";
    // The cards have not moved yet, so the second gift is still at place 1. After the next wait
    // the third one is at place 0.
    TakeGift(1);  // while the cards still move
    EXPECT_EQ(player().gold, coins + 60);
    Play(2);
    EXPECT_FALSE(ButtonOf("endlessPay")->Find("redPoint")->Active()) << "the next one costs something";
    Object* pay = Card(0, "buyBtn");
    ASSERT_TRUE(pay->Active()) << "the next one has moved up";
    pay->Get<PayButton>()->ClickPay();
    // A cancelled payment must give nothing and leave the button usable, since the same button is
    // pressed again right after.
    store.Cancel();
    EXPECT_EQ(player().zuanShi, gems);
    pay->Get<PayButton>()->ClickPay();
    store.Pay("chain", "p", "spin_pay1_1");
    EXPECT_EQ(player().zuanShi, gems + 90);
    EXPECT_TRUE(ButtonOf("endlessPay")->Find("redPoint")->Active());
    Play(2);
    EXPECT_TRUE(Card(0, "giftBtn")->Active());
    stamina = player().tiLi;
    Clock::Shift(3600);
    TimedEvent::EachSecond();
    Play(2);
    EXPECT_EQ(player().tiLi, stamina + 20) << "what the purchase has opened comes by itself";
    EXPECT_FALSE(DialogManager::IsOpen("EndlessPayDlg"));
    EXPECT_FALSE(ButtonOf("endlessPay"));
}

TEST_F(GiftChainTest, TheLastCardsOfAChainStay) {
    TestStore store;
    // Keys are gift numbers counted from 0, so the third gift is the first that costs something.
    const std::map<int, const char*> sold{{2, "spin_pay2_1"}, {6, "spin_pay2_2"}, {10, "spin_pay1_6"},
                                          {14, "spin_pay2_3"}, {19, "spin_pay2_4"}, {23, "spin_pay2_5"}};
    Announce(122);
    Play(2);
    for (int taken = 0; taken < 26; ++taken) {
        // Up to gift 20 the next card moves to place 0. The last six of the 26 stay where they
        // are, so gift 23 is found at place 3.
        int place = std::max(0, taken - 20);
        ASSERT_FALSE(Card(place, "check")->Active()) << taken;
        if (auto price = sold.find(taken); price != sold.end()) {
            Card(place, "buyBtn")->Get<PayButton>()->ClickPay();
            store.Pay("gift" + ToText(taken), "p", price->second);
        } else {
            TakeGift(place);
        }
        Play(1.5f);
        // Cards before gift 20 have left their place by now, so a check mark can be asked for only
        // from there on.
        ASSERT_TRUE(Card(std::max(0, taken - 20), "check")->Active() || taken < 20) << taken;
    }
    EXPECT_FALSE(ButtonOf("endlessPay")) << "nothing is left";
    EXPECT_TRUE(DialogManager::IsOpen("EndlessPayDlg"));
}

TEST_F(GiftChainTest, ForgottenGiftsOfAChainComeTogether) {
    player().playerLevel = 11;
    Announce(122);
    Quiet();
    // Marks ten gifts as taken, with ids that go up in tens. This has to happen before Enter,
    // which starts the game again with the changed save, and it needs a chain of which nothing has
    // been taken yet.
    Store::SetText("endlesspaydata", Replace(Store::Text("endlesspaydata"), "\"getRewardList\":[]",
                                             "\"getRewardList\":[10,20,30,40,50,60,70,80,90,100]"));
    Enter();
    Quiet();
    Ledger expected = Owned();
    for (auto [item, count] : Ledger{{"2080", 2}, {"2075", 15}, {"1740", 2}})
        expected[item] += count;
    Clock::Shift(172800);
    Play(2);
    EXPECT_EQ(Owned(), expected);
    EXPECT_EQ(Scene::FindAll<NewGetRewardDlg>().size(), 1u) << "one banner over the other";
}

TEST_F(GiftChainTest, AGiftThatIsPaidForComesAfterItsChainHasGoneWithAllThatItOpens) {
    TestStore store;
    player().playerLevel = 11;
    Announce(122);
    Play(2);
    TakeGift(0);
    TakeGift(1);
    Play(2);
    Card(0, "buyBtn")->Get<PayButton>()->ClickPay();
    Clock::Shift(172800);
    Play(2);
    Quiet();
    // Counted after the chain has ended, so that the payment alone explains the difference: the 90
    // it brings itself and the 20 of the free gift behind it, as in the first test.
    Ledger expected = Owned();
    for (auto [item, count] : Ledger{{"2075", 90}, {"2078", 20}, {"1740", 1}})
        expected[item] += count;
    store.Pay("late", "p", "spin_pay1_1");
    EXPECT_EQ(Owned(), expected);
}

TEST_F(GiftChainTest, WhoBuysOnePackGetsAnotherOnce) {
    TestStore store;
    auto& offer = OneAddOnePayDataCtl::Instance();
    offer.UpdateOneAddOnePayIsOpen();
    EXPECT_FALSE(offer.run) << "the calendar has none";
    Announce(124, 10);
    offer.UpdateOneAddOnePayIsOpen();
    EXPECT_EQ(offer.EndOfOffer(), Clock::Now() + 14400);
    Play(2);
    ASSERT_TRUE(DialogManager::IsOpen("OneAddOnePay"));
    Close("OneAddOnePay");
    // The offer lasts 14400 seconds and then rests for a day: 14400 + 86400 = 100800. The two
    // shifts stop just before and just after that moment.
    Clock::Shift(100800 - 2);
    offer.UpdateOneAddOnePayIsOpen();
    EXPECT_LE(offer.EndOfOffer(), Clock::Now()) << "not on the same day";
    Clock::Shift(3);
    offer.UpdateOneAddOnePayIsOpen();
    Play(2);
    int stamina = player().tiLi, gems = player().zuanShi;
    auto gift = [] { Scene::Find("OneAddOnePay/view/1/giftBtn")->Get<Button>()->Click(); };
    gift();
    EXPECT_EQ(player().zuanShi, gems) << "it is locked";
    Buy(store, "OneAddOnePay/view/0/buyBtn", "one", "event_surprise_pack_5.99");
    EXPECT_EQ(player().tiLi, stamina + 300);
    EXPECT_EQ(player().zuanShi, gems + 100);
    Clock::Shift(14400);
    Frames(2);
    EXPECT_TRUE(ButtonOf("oneAddOnePayBtn")) << "the gift still waits";
    gift();
    // The second tap must add nothing: 100 from the purchase and 100 from one gift make 200.
    gift();
    EXPECT_EQ(player().zuanShi, gems + 200);
    EXPECT_FALSE(ButtonOf("oneAddOnePayBtn"));
}

TEST_F(GiftChainTest, AForgottenGiftComesByItself) {
    TestStore store;
    auto& offer = OneAddOnePayDataCtl::Instance();
    Announce(124);
    offer.UpdateOneAddOnePayIsOpen();
    Play(2);
    Buy(store, "OneAddOnePay/view/0/buyBtn", "one", "event_surprise_pack_5.99");
    int gems = player().zuanShi;
    Clock::Shift(324000);
    Play(2);
    EXPECT_EQ(player().zuanShi, gems + 100);
    EXPECT_FALSE(offer.run);
}

TEST(GiftChains, BeginFreeAndNeverSellTwiceInARow) {
    for (auto [list, chain, first, cards] : {std::tuple("endlessPayLevelList", "1", 10, 6), {"endlessPayLevelList", "2", 330, 6},
                                             {"endlessPayPetLevelList", "1", 10, 3}, {"endlessPayPetLevelList", "2", 210, 3}}) {
        SCOPED_TRACE(std::string(list) + chain);
        Table<EndlessPayLevelInfo> table(list, "acitivtyExcel");
        auto levels = table.All([chain = std::string(chain)](const auto& level) { return level.level == chain; });
        EXPECT_GE(int(levels.size()), cards);
        // Ids go up in tens without a gap, so the third row of a chain that starts at 330 must be
        // 350. A row with a price needs a free one before it, which also keeps the first row free.
        for (size_t i = 0; i < levels.size(); ++i) {
            EXPECT_EQ(levels[i]->id, first + 10 * int(i));
            EXPECT_TRUE(!levels[i]->dangci || (i > 0 && !levels[i - 1]->dangci)) << levels[i]->id;
        }
    }
}
