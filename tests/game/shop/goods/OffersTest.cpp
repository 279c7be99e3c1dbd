/*
 * Checks the offers that appear by themselves: the piggy bank of stamina, the stamina bags, the
 * pack for those who haven't bought anything, and the days on which the shop adds stamina. Start
 * enters an event into the calendar, Spend uses stamina, and shifting the clock ends pauses and
 * events. The frames after each step let buttons and dialogs come or go. Payments run through
 * TestStore, which plays both the store's answer and the server that confirms it.
 */
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/Hooks.h"
#include "game/net/Platfrom.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/DialogShop.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/TiliBank.h"
#include "game/ui/PayButton.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"
#include "tests/game/net/TestStore.h"
#include "tests/game/play/MapTest.h"

namespace {
// Offers that come with the calendar or with what the player does.
class OffersTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        player().playerLevel = 9;
        player().tiLi = player().GetLimitMaxTiLi();  // none comes back by itself, and more would be of use
        GameData::Instance().playInfo.Save();
        PopupQueue::GreetAgain();
    }
    void TearDown() override {
        // Cleared before the base class closes the app, or the next test would begin with this
        // one's events and customer flag.
        CommondInfo::activityDic.Clear();
        Store::Delete("is_vip_user");
        MapTest::TearDown();
    }
    // The calendar lets this event begin now.
    static void Start(int id, const std::string& param = "") {
        // Starts at the present moment of the test's clock. The 130 frames after it are a little
        // more than two seconds, in which the offer can show itself.
        ActivityServerInfo entry{.activity_number = id, .activity_time = ToText(Clock::Now()), .activity_param = param, .scope = 1};
        CommondInfo::activityDic[id] = std::make_shared<ActivityServerInfo>(entry);
        Frames(130);
    }
    static bool Offers(const std::string& button) {
        // The button may stand in either row. One that is already being removed can still be
        // found, so it counts as gone.
        for (const char* row : {"activitynode", "btns"})
            if (auto found = Scene::Find("PrefabmainPanel")->Find(row + std::string("/") + button))
                return !found->Dying();
        return false;
    }
    static void Spend(int stamina) {
        // Goes through CostTiLi because the offers count what is spent. Setting tiLi directly, as
        // the tests also do, changes the amount without being counted.
        GameData::Instance().playInfoCtl.CostTiLi(stamina);
        Frames(2);
    }
};
}

TEST_F(OffersTest, ThePiggyBankGivesWhatWasSeenInIt) {
    TestStore store;
    TiliBank& bank = TiliBank::Instance();
    EXPECT_FALSE(bank.IsFor());
    Start(125);
    ASSERT_TRUE(bank.IsFor());
    // The event opens the dialog by itself the first time. It is closed here so that a later
    // opening can be told apart.
    PartOf<BaseDialog>(Scene::Find("TiliBankPay"))->CloseAction();
    Frames(60);
    player().tiLi = 20000;
    // One short of 500, so the bank stays shut. The next single point fills it, and 500 is also
    // what the purchase pays out.
    Spend(499);
    Frames(130);
    EXPECT_FALSE(DialogManager::IsOpen("TiliBankPay"));
    Spend(1);
    // Now the player is short of stamina, which would be a reason to open, but the last showing is
    // too recent until two hours have passed.
    player().tiLi = 10;
    Frames(130);
    EXPECT_FALSE(DialogManager::IsOpen("TiliBankPay")) << "it has just been there";
    Clock::Shift(7200);
    // Goes frame by frame and stops as soon as the sound is heard, as it might be over after a
    // longer wait.
    for (int frame = 0; frame < 130 && !Sounds::Playing("map_unlock"); ++frame)
        Frames(1);
    EXPECT_TRUE(Sounds::Playing("map_unlock"));
    Frames(60);
    ASSERT_TRUE(DialogManager::IsOpen("TiliBankPay")) << "there is enough";
    EXPECT_FALSE(Scene::Find("TiliBankPay/view/lock"));
    Scene::Find("TiliBankPay/view/buyBtn")->Get<PayButton>()->ClickPay();
    // The store has taken the money but the server's first answer fails, so the delivery stays
    // open until after the restart.
    store.server.Break("v1/account/add", {.status = 500, .times = 1});
    store.Pay("pig");
    // Spent after the payment, so it must not count: the player gets 500 in the end and not 600.
    Spend(100);
    int opened = store.device->Count("shopBuyRequest");
    Purchases::Buy("4.99", TiliBank::goods, bank.Ticket());
    EXPECT_EQ(store.device->Count("shopBuyRequest"), opened) << "it is paid for already";
    player().tiLi = 20000;  // none comes back by itself
    GameData::Instance().playInfo.Save();
    int before = player().tiLi;
    Enter();
    Hooks::gameReady();
    store.Settle();
    EXPECT_EQ(player().tiLi, before + 500);
    EXPECT_FALSE(bank.IsFor());
    // The event itself is still running. Only this player is done with it.
    EXPECT_TRUE(bank.IsOpen()) << "the same start brings no second one";
}

TEST_F(OffersTest, EverybodysFirstBankComesAtLevelFive) {
    // No event is entered in this test: level 5 alone brings the bank, and it counts from the
    // first stamina spent.
    player().playerLevel = 5;
    Spend(10);
    TiliBank& bank = TiliBank::Instance();
    EXPECT_TRUE(bank.IsFor());
    EXPECT_EQ(bank.run->useTili, 10);
    // After two days the bank has run out, and spending more must not begin another one.
    Clock::Shift(2 * 86400);
    Frames(130);
    EXPECT_FALSE(bank.run);
    Spend(10);
    EXPECT_FALSE(bank.run) << "there is one first";
}

TEST_F(OffersTest, ABagComesEveryFewDaysAndNeverTheSameTwice) {
    TestStore store;
    int last = 0;
    for (int i = 0; i < 6; ++i) {
        Hooks::offerTiLiBag();
        EXPECT_NE(player().tiliBagType, last);
        last = player().tiliBagType;
        int64_t opened = player().tiliBagOpenTime;
        // 71 hours are too few for a new bag. With the 25 that follow it is 96, four days, and the
        // next pass must find another kind.
        Clock::Shift(71 * 3600);
        Hooks::offerTiLiBag();
        EXPECT_EQ(player().tiliBagOpenTime, opened) << "not yet";
        Clock::Shift(25 * 3600);
    }
    Hooks::offerTiLiBag();
    Frames(130);
    EXPECT_TRUE(Offers("tiliBag"));
    struct Bag { const char* price; Ledger gives; };
    const Bag kBags[] = {{"stamina_supplement_pack_1", {{"2078", 100}, {"2015", 150}}},
                         {"stamina_pack_2", {{"2078", 280}, {"2115", 1}}},
                         {"event_surprise_pack_5.99", {{"2078", 500}, {"2075", 180}}}};
    // The types count from 1, the array from 0: type 3 is the bag at index 2.
    const Bag& bag = kBags[player().tiliBagType - 1];
    EXPECT_EQ(SideButtons::Of("tiliBag")->At<Label>("called").GetText(), Scene::Find("TiliBag/view/caitiao/title")->Get<Label>()->GetText());
    // All possessions are compared, so besides the bag's contents nothing may have been added or
    // lost.
    Ledger expected = Owned();
    for (const auto& [item, count] : bag.gives)
        expected[item] += count;
    Scene::Find("TiliBag/view/buyBtn")->Get<PayButton>()->ClickPay();
    store.Pay("bag", "p", bag.price);
    EXPECT_EQ(Owned(), expected);
    Frames(60);
    EXPECT_FALSE(Offers("tiliBag")) << "one each time";
}

TEST_F(OffersTest, NobodyIsGreetedWithAnOfferOrSoldWhatTheyHave) {
    player().tiLi = player().GetLimitMaxTiLi() + 1;
    Hooks::offerTiLiBag();
    Frames(130);
    EXPECT_TRUE(Offers("tiliBag"));
    EXPECT_FALSE(DialogManager::IsOpen("TiliBag")) << "there is more than fits";
    player().tiLi = 10;
    // Takes the last offer far back in time, so that the pause between bags doesn't keep this one
    // away.
    player().tiliBagOpenTime = 0;
    Scene::Find<PopupQueue>()->Welcome();
    Hooks::offerTiLiBag();
    Frames(130);
    EXPECT_FALSE(DialogManager::IsOpen("TiliBag")) << "they have just come";
    Tap(View::ShownNow().Centre());
    // 100 seconds are too early for the dialog, and 90 more are enough, so it comes between 100
    // and 190 seconds after the greeting.
    Frames(100 * 60);
    EXPECT_FALSE(DialogManager::IsOpen("TiliBag"));
    Frames(90 * 60);
    EXPECT_TRUE(DialogManager::IsOpen("TiliBag")) << "after some minutes of play";
}

TEST_F(OffersTest, WhoHasNeverBoughtAnythingGetsAPackOfTheirOwn) {
    TestStore store;
    Start(149, "2");
    Spend(5);
    Frames(130);
    EXPECT_FALSE(Offers("freeTiliBag")) << "not for everybody";
    // The event was already running without an offer. This mark and the ten hours that follow make
    // the player one of those it is meant for.
    Store::SetInt("is_vip_user", 1);
    Clock::Shift(10 * 3600);
    Frames(130);
    EXPECT_TRUE(Offers("freeTiliBag"));
    int before = player().tiLi;
    Scene::Find("FreePlayerTiliBag/view/buyBtn")->Get<PayButton>()->ClickPay();
    store.Pay("free", "p", "stamina_pack_2");
    EXPECT_EQ(player().tiLi, before + 550);
    EXPECT_FALSE(Offers("freeTiliBag"));
    // Spent while the first period still runs. Twelve hours later that isn't enough, and only the
    // next five points bring a new offer.
    Spend(5);
    Clock::Shift(12 * 3600);
    Frames(130);
    EXPECT_FALSE(Offers("freeTiliBag")) << "what was spent during the first one is forgotten";
    Spend(5);
    Frames(130);
    EXPECT_TRUE(Offers("freeTiliBag")) << "there is another one on the same day";
}

TEST_F(OffersTest, OnSomeDaysTheShopGivesStaminaToo) {
    player().openFunList = {PlayInfo::Shop};
    player().gold = 1000;
    Start(12);
    // Closing the notice leads to the shop, which is why DialogShop is expected without being
    // opened here.
    PartOf<BaseDialog>(Scene::Find("extraTili"))->Owner().Send("ClickClose");
    Frames(60);
    auto shop = Scene::Find<DialogShop>();
    ASSERT_TRUE(shop) << "the first time it leads there";
    shop->ChangePage(DialogShop::Materials);
    int before = player().tiLi;
    Scene::Find("DialogShop/view/list/content")->ChildAt(0)->ChildAt(0)->Send("ClickBuyBtn");
    EXPECT_EQ(player().tiLi, before + 2);
    // 23 hours and then one more make the full day. The stop in between lets the goods be renewed
    // while the event is still on.
    for (int seconds : {82800, 3600}) {  // new goods come meanwhile, and not with its end
        Clock::Shift(seconds);
        Frames(130);
    }
    EXPECT_EQ(GameData::Instance().isOpenExtraTili, 0);
    EXPECT_FALSE(Scene::Find("DialogShop/view/list/content")->ChildAt(0)->ChildAt(0)->Find("tiliIcon")->Active());
    // The same purchase after the event: it still succeeds, but the stamina stays at the two
    // points gained before.
    Scene::Find("DialogShop/view/list/content")->ChildAt(0)->ChildAt(0)->Send("ClickBuyBtn");
    EXPECT_EQ(player().tiLi, before + 2);
}
