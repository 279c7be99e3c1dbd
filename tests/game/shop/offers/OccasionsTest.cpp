/*
 * Checks the offers that depend on how far the player has come rather than on the calendar alone:
 * newcomers' packs, the weekend pack, finishing a building at once, the growth fund, the magnet
 * and the energy for clouded areas. The tests set a level, a stock or a time, let the game run so
 * that buttons and dialogs can appear, and pay through the test store. Most results are read as a
 * difference to what was owned before the payment. Several tests also buy a second time or restart
 * the game, to see that a payment is never lost.
 */
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "game/board/CountTimeScript.h"
#include "game/board/ItemPanel.h"
#include "game/core/Texts.h"
#include "game/land/FuFeiDaoYu.h"
#include "game/land/GridManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/MapLockItem.h"
#include "game/land/MoreRoom.h"
#include "game/net/Purchases.h"
#include "game/ui/DialogManager.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/PayButton.h"
#include "game/ui/SideButtons.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/net/TestStore.h"

namespace {
// What is on sale when the player's own progress says so.
class OccasionsTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Quiet();
        PopupQueue::GreetAgain();  // they have been at play for a while
    }
    // Offers can sit in either of two rows. A button that is being destroyed may still be found in
    // its row, so it counts as gone.
    static bool Offers(const std::string& name) {
        for (const char* row : {"activitynode", "btns"})
            if (auto found = Scene::Find("PrefabmainPanel")->Find(row + std::string("/") + name))
                return !found->Dying();
        return false;
    }
    static void Press(const std::string& path) {
        auto pay = Scene::Find(path);
        // This leaves only Press, not the test that called it, so the path in the message tells
        // which button was missing.
        ASSERT_NE(pay, nullptr) << path;
        pay->Get<PayButton>()->ClickPay();
    }
    // The clock jumps in one go, and the seconds played afterwards give the game time to notice
    // and to show or remove offers.
    static void Wait(int64_t seconds) {
        Clock::Shift(seconds);
        Play(3);
    }
    TestStore store;
};

constexpr int kHour = 3600;
}

TEST_F(OccasionsTest, NewcomersPacksComeBackUntilAllAreBought) {
    const std::string pages = "FirstImpulse/view/pages/list/content/";
    PopupQueue::GreetAgain();
    player().firstImPage = {0, 0, 0};
    player().playerLevel = 5;
    Play(2);
    EXPECT_FALSE(Offers("firstImpulseBtn"));
    player().playerLevel = 6;
    Play(3);
    ASSERT_TRUE(DialogManager::IsOpen("FirstImpulse"));
    Ledger expected = Owned();
    Press(pages + "2/buyBtn");
    store.Pay("second", "p", "1.99");
    expected["2075"] += 280, expected["2015"] += 600;
    EXPECT_EQ(Owned(), expected);
    Play(1);
    EXPECT_FALSE(DialogManager::IsOpen("FirstImpulse"));

    Wait(12 * kHour);
    // One number for each pack: 0 is on sale, 1 is bought and 2 has run out. The 1 stays when a
    // new round begins, while the 2 goes back to 0.
    EXPECT_EQ(player().firstImPage, (std::vector<int>{2, 1, 0})) << "the first runs out earlier";
    DialogManager::Call("OpenFirstImpulse");
    Play(1);
    EXPECT_FALSE(Scene::Find(pages + "1"));
    EXPECT_TRUE(Scene::Find(pages + "3"));
    Close("FirstImpulse");
    // Twenty hours in, the third pack has run out too. At 43 hours there is still nothing, and at
    // 44, a full day later, the unbought packs return.
    Wait(8 * kHour);
    EXPECT_FALSE(Offers("firstImpulseBtn"));
    Wait(23 * kHour);
    EXPECT_FALSE(Offers("firstImpulseBtn")) << "not before a day has passed";
    Wait(kHour);
    EXPECT_EQ(player().firstImPage, (std::vector<int>{0, 1, 0}));
    ASSERT_TRUE(DialogManager::IsOpen("FirstImpulse")) << "they show themselves each time";
    Press(pages + "1/buyBtn");
    store.Pay("first", "p", "first_flush_gift_pack_1");
    Play(1);
    DialogManager::Call("OpenFirstImpulse");
    Play(1);
    Press(pages + "3/buyBtn");
    store.Pay("third", "p", "first3_2.99");
    // The first and the third pack together, on top of the second one counted earlier.
    expected["2075"] += 280, expected["2015"] += 1700;
    Ledger owned = Owned();
    // This item is held to a lower bound, while the other two have to match exactly.
    EXPECT_GE(owned["2078"], expected["2078"] + 100);
    EXPECT_EQ(owned["2075"], expected["2075"]);
    EXPECT_EQ(owned["2015"], expected["2015"]);
    Wait(30 * 24 * kHour);
    EXPECT_FALSE(Offers("firstImpulseBtn")) << "all are bought";
}

TEST_F(OccasionsTest, TheWeekendPackStaysUntilSundayNight) {
    const int kDay = 24 * kHour;
    Store::Delete("weekendFunTime");
    EXPECT_FALSE(Offers("weekendFun"));  // on a Tuesday
    // Four days after a Tuesday is Saturday. Seven more lead to the next Saturday, and the last
    // day of this test is the Sunday after it.
    Wait(4 * kDay);
    ASSERT_TRUE(DialogManager::IsOpen("weekendFunPay")) << "on Saturday it shows itself";
    Close("weekendFunPay");
    Wait(7 * kDay);
    EXPECT_TRUE(Offers("weekendFun"));
    EXPECT_FALSE(DialogManager::IsOpen("weekendFunPay")) << "but only once";
    Scene::Find("PrefabmainPanel/activitynode/weekendFun")->Send("ClickOffer");
    Play(1);
    Press("weekendFunPay/view/buyBtn");
    // Taken when the payment has been asked for but not made, so the difference is the content of
    // the pack alone.
    Ledger expected = Owned();
    store.Pay("weekend", "p", "9.99");
    expected["2075"] += 550, expected["2015"] += 1250;
    EXPECT_EQ(Owned(), expected);
    EXPECT_EQ(GameData::Instance().bagDic["3190"], 0) << "there is no zoo yet";
    EXPECT_FALSE(Offers("weekendFun"));
    Wait(kDay);
    EXPECT_FALSE(Offers("weekendFun")) << "bought for this weekend";
}

TEST_F(OccasionsTest, APackFinishesWhatIsBuiltAlsoAfterARestart) {
    // Shared with the callbacks of every countdown built below, so a new countdown goes on with
    // the same time that the old one had left.
    auto left = std::make_shared<int>(10800);
    auto build = [&] {
        // The first free place may be taken by the time of a later call, so an item that already
        // stands there is used again.
        Object* site = ItemCreateManager::Instance()->GetItemByLocal(GlobalManager::mainMapCtl().idleList[0]->localPos);
        if (!site)
            site = ItemCreateManager::Instance()->CreateItemByIdLocal("60", GlobalManager::mainMapCtl().idleList[0]->localPos);
        auto hurry = [left](int seconds) { *left -= seconds; };
        return CountTimeScript::Create(site, {.itemId = "865", .left = [left] { return *left; }, .hurry = hurry,
                                              .videos = std::make_shared<int>(0), .stop = {}, .over = [] {}});
    };
    Tap(View::ShownNow().Centre());
    build()->OfferFinishNow();
    Play(2);
    EXPECT_FALSE(DialogManager::IsOpen("FinishNowDlg")) << "nobody has asked for it";
    Play(2);
    ASSERT_TRUE(DialogManager::IsOpen("FinishNowDlg")) << "who begins something big is told of it";
    int gems = player().zuanShi;
    Press("FinishNowDlg/view/buyBtn");
    store.Pay("hurry", "p", "immediately_complete_the_package4_12.99");
    // The pack takes off the whole 10800 seconds through the hurry callback.
    EXPECT_EQ(*left, 0);
    EXPECT_EQ(player().zuanShi, gems + 900);
    Play(2);
    EXPECT_FALSE(DialogManager::IsOpen("FinishNowDlg"));

    *left = 9000;
    build()->OfferFinishNow();
    Play(2);
    EXPECT_FALSE(DialogManager::IsOpen("FinishNowDlg")) << "not so soon again";
    // The place in this text matches nothing on the map, so after the restart the pack can find
    // its building only by the item, 865.
    Purchases::Buy("4.99", "finishNow", "865@where it stood before,4");
    // The server fails once, so the payment cannot be delivered yet and the time must stay at
    // 9000.
    store.server.Break("v1/account/add", {.status = 500, .times = 1});
    store.Pay("late");
    EXPECT_EQ(*left, 9000);
    Enter();
    Hooks::gameReady();
    // The payment is settled before the building has a countdown again. It has to wait until build
    // has made one, and then brings the time to 0.
    store.Settle();
    build();
    Play(2);
    EXPECT_EQ(*left, 0);
}

TEST_F(OccasionsTest, TheGrowthFundOnTrialIsForAllLevelsAndPaysTheSame) {
    // One level below and one above those used in the other fund tests: without the event there is
    // no button at either, and with it there is one at both.
    for (int level : {3, 20}) {
        player().playerLevel = level;
        CommondInfo::activityDic.Clear();
        Play(2);
        EXPECT_FALSE(Scene::Find("growthFundBtn"));
        Announce(94);
        Play(2);
        EXPECT_TRUE(Scene::Find("growthFundBtn"));
    }
    player().playerLevel = 5;
    DialogManager::Call("OpenGrowthFund");
    Play(1);
    const int stamina = player().tiLi;
    Scene::Find("GrowthFund/view/buyBtn")->Get<PayButton>()->ClickPay();
    store.Pay("trial", "p", "order_event_pack2_3.99");
    Play(1);
    TapOn("GrowthFund/view/steps/1/cell");
    EXPECT_EQ(player().tiLi, stamina + 100) << "the rest comes with the levels";
    // Ends the trial event; from here on only the purchase can keep the button in place.
    CommondInfo::activityDic.Clear();
    Play(2);
    EXPECT_TRUE(Scene::Find("growthFundBtn")) << "it stays with whoever has paid";
}

TEST_F(OccasionsTest, WhoHasFoundTheGrowthFundIsNotShownItAnyMore) {
    // Keeps the fund from opening by itself, so it is noted as unseen and the player has to find
    // it through its button.
    TimedOffer::BeginPeace();  // another offer has just had its turn
    Store::Delete("isBuyGrowthFund");
    player().playerLevel = 9;
    Play(3);
    EXPECT_NE(Store::Text("unseenOffers"), "");
    Scene::Find("growthFundBtn")->Get<Button>()->Click();
    EXPECT_TRUE(DialogManager::IsOpen("GrowthFund"));
    EXPECT_EQ(Store::Text("unseenOffers"), "");
}

TEST_F(OccasionsTest, TheGrowthFundPaysWhatThePlayerHasGrownUpTo) {
    Store::Delete("isBuyGrowthFund");
    player().playerLevel = 9;
    Play(3);
    ASSERT_TRUE(DialogManager::IsOpen("GrowthFund"));
    TapOn("GrowthFund/view/player/headBox");
    Play(1);
    EXPECT_TRUE(DialogManager::IsOpen("touxiang")) << "the player's face leads to the others";
    Close("touxiang");
    int stamina = player().tiLi;
    EXPECT_FALSE(Scene::Find("GrowthFund/view/steps/3/cell/lock")) << "what has been reached only waits for the payment";
    EXPECT_TRUE(Scene::Find("GrowthFund/view/steps/4/cell/lock"));
    // Nothing is paid yet, so this tap gives no stamina but starts the purchase that the store
    // completes below.
    TapOn("GrowthFund/view/steps/1/cell");  // leads to the store
    EXPECT_EQ(player().tiLi, stamina);
    store.Pay("fund", "p", "order_event_pack2_3.99");
    Play(1);
    TapOn("GrowthFund/view/steps/2/cell");
    // At level 9 three steps are reached, and the tap on the second one also collects the first
    // and the third: 100 + 150 + 200 = 450.
    EXPECT_EQ(player().tiLi, stamina + 100 + 150 + 200) << "one tap takes all";
    EXPECT_EQ(Store::Int("growthFundGetNum"), 3);
    Close("GrowthFund");
    player().playerLevel = 15;
    SideButtons::Update();
    EXPECT_TRUE(Scene::Find("growthFundBtn/redPoint")) << "a buyer never loses the rest";
    DialogManager::Call("OpenGrowthFund");
    Play(1);
    TapOn("GrowthFund/view/steps/6/cell");
    // 1350 is the sum of all six steps, so this tap adds the 900 of the last three to the 450 from
    // before.
    EXPECT_EQ(player().tiLi, stamina + 1350);
    Play(1);
    EXPECT_FALSE(Scene::Find("growthFundBtn"));
    Purchases::Buy("order_event_pack2_3.99", "growthFund");
    store.Pay("twice", "p", "order_event_pack2_3.99");
    // The fund is already used up, so a second payment gives its full worth at once: 1350 + 1350 =
    // 2700.
    EXPECT_EQ(player().tiLi, stamina + 2700) << "nobody pays for nothing";
}

TEST_F(OccasionsTest, WhoHasNoRoomIsShownAnIslandOnceADayAndThenTheMagnet) {
    // Lets four seconds pass before it raises the tip again, then compares the arrow with the
    // magnet button. No arrow at all counts as not pointing there.
    const auto pointsAtMagnet = [] {
        Play(4);
        Hooks::showTip(Texts::boardIsFull);
        Play(0.1f);
        auto arrow = Scene::Find("Canvas/buttonArrow");
        return arrow && (arrow->Position() - Scene::Find("PrefabmainPanel/btns/magnetbtn")->Position()).Length() < 0.1f;
    };
    player().playerLevel = 20;
    // The first tip of the day points at an island on the map, so the arrow over the buttons must
    // be missing; later tips use that arrow.
    Hooks::showTip(Texts::boardIsFull);
    Play(0.1f);
    EXPECT_TRUE(Scene::Find("isle25")->Find("jianTou"));
    EXPECT_FALSE(Scene::Find("Canvas/buttonArrow"));
    EXPECT_TRUE(pointsAtMagnet());
    GameData::Instance().magnetInfo->UseMagnet();
    EXPECT_FALSE(pointsAtMagnet()) << "it is spent";
    Wait(kHour);
    EXPECT_TRUE(pointsAtMagnet());
    // Three items of one kind can be merged, so the hint has something on the map to point at and
    // the arrow at the button has to fade.
    for (int i = 0; i < 3; ++i)
        ItemCreateManager::Instance()->CreateItemByPosition("330", {});
    Play(4);
    MoreRoom::Ask();
    Play(1);  // until the map is there
    EXPECT_TRUE(Scene::Find("jianTou")->Alpha() == 1 && Scene::Find("Canvas/buttonArrow")->Alpha() == 0) << "who asks where to go sees a merge";
}

TEST_F(OccasionsTest, TheMagnetIsFreeOnceAnHourAndPaidForAWeek) {
    auto& magnet = GameData::Instance().magnetInfo;
    auto press = [] { Scene::Find("PrefabmainPanel/btns/magnetbtn")->Send("ClickBtnEvent"); };
    ASSERT_TRUE(Scene::Find("PrefabmainPanel/btns/magnetbtn"));
    auto landsForSale = [] { return Scene::FindAll<MapLockItem>().size() + Scene::FindAll<FuFeiDaoYu>().size(); };
    // The number itself depends on the map, so it is kept to see that exactly as many signs return
    // when the magnet is put away.
    const size_t lands = landsForSale();
    EXPECT_GT(lands, 1u);
    press();
    ASSERT_TRUE(Scene::Find("MagentPanel"));
    EXPECT_TRUE(CommondInfo::usemagent);
    EXPECT_EQ(landsForSale(), 0u) << "the magnet is in hand";
    Object* asked = ItemCreateManager::Instance()->CreateItemByPosition("60", {});
    Ref<Object> question = ItemPanel::Toggle("MagnetUI", asked);
    ASSERT_TRUE(question);
    Scene::Find("MagentPanel")->Send("ClickCloseEvent");
    Play(1);
    EXPECT_FALSE(question) << "nobody asks any more what to gather";
    EXPECT_EQ(landsForSale(), lands);
    press();
    // Bought while the magnet is in hand: the island can open only after the use below has ended
    // that state, and the payment must survive the wait.
    Purchases::Buy("4.99", "island", "25");
    store.Pay("isle");
    EXPECT_FALSE(GridManager::IsOpen(25)) << "its keeper has stepped aside for the magnet";
    magnet->UseMagnet();
    Play(1);
    EXPECT_TRUE(GridManager::IsOpen(25));
    EXPECT_FALSE(Scene::Find("MagentPanel")) << "the free use is spent";
    EXPECT_FALSE(CommondInfo::usemagent);
    press();
    Play(1);
    ASSERT_TRUE(DialogManager::IsOpen("MagnetPay"));
    int gems = player().zuanShi;
    Press("MagnetPay/view/pay/buyBtn");
    store.Pay("magnet", "p", "value_pack_1");
    EXPECT_EQ(player().zuanShi, gems + 100);
    EXPECT_EQ(magnet->GetLeftDuration(), 7 * 24 * kHour);
    Purchases::Buy("value_pack_1", "magnet", "MainScene");
    store.Pay("twice", "p", "value_pack_1");
    // A second payment adds its week to the first instead of starting again: 7 + 7 = 14 days.
    EXPECT_EQ(magnet->GetLeftDuration(), 14 * 24 * kHour);
    Play(1);
    press();
    magnet->UseMagnet();
    Play(1);
    EXPECT_TRUE(Scene::Find("MagentPanel")) << "it can be used on and on";
    // Entering the game anew must not leave the magnet in hand, although the paid time goes on.
    Enter();
    EXPECT_FALSE(CommondInfo::usemagent);
    Wait(14 * 24 * kHour);
    // The paid time is over, but the free use is not ready at once; another hour has to pass
    // first, and the icon is grey until then.
    EXPECT_FALSE(magnet->GetUseState());
    auto look = [] { return Scene::Find("PrefabmainPanel/btns/magnetbtn/icon")->Get<Image>()->GetLook(); };
    EXPECT_EQ(look(), Look::Grey);
    Wait(kHour);
    EXPECT_TRUE(magnet->GetUseState());
    EXPECT_EQ(look(), Look::Normal);
}

TEST_F(OccasionsTest, AnAreaSellsTheEnergyThatLiftsItsClouds) {
    // The list of items leaves out the energy, which is added up over the three packs at the end.
    struct Pack { int area; const char* price; Ledger gives; };
    const Pack kPacks[] = {{8, "essence_gift_pack1_4.99", {{"2078", 350}}},
                           {15, "essence_gift_pack4_49.99", {{"2078", 550}, {"2148", 2}}},
                           {31, "essence_gift_pack4_49.99", {{"2015", 3000}}}};
    // Area 9 has no pack, so the call reports false instead of opening a dialog.
    EXPECT_FALSE(DialogManager::Call("LockYunPay", 9));
    int energy = player().nengLiang;
    for (const Pack& pack : kPacks) {
        Ledger expected = Owned();
        for (const auto& [item, count] : pack.gives)
            expected[item] += count;
        ASSERT_TRUE(DialogManager::Call("LockYunPay", pack.area));
        Play(1);
        Press("LockYunPay/view/buyBtn");
        store.Pay("clouds" + ToText(pack.area), "p", pack.price);
        EXPECT_EQ(Owned(), expected) << pack.area;
        Play(1);
        Close("NewGetRewardDlg");
    }
    EXPECT_EQ(player().nengLiang, energy + 105 + 1760 + 3260);
    EXPECT_EQ(Store::Text("lockyunpay"), "8,15,31");
    auto isOffered = [&](int area, int missing) {
        const Rec<MapUnLockInfo> row = LandRows::GetMainUnLock(area);
        // Sets the energy to a chosen amount short of what the area needs. The pack is offered
        // only if it can close the gap: 325 missing is just enough for area 10, and 326 is one too
        // many.
        player().nengLiang = row->needMagic - missing;
        auto marker = Scene::Find<MapLockItem>();
        marker->UpdateLockState(MapLockItem::LOCKOPEN, row);
        return marker->Owner().Find("pay")->Active();
    };
    EXPECT_TRUE(isOffered(10, 325));
    EXPECT_FALSE(isOffered(10, 326)) << "it would stay closed";
}
