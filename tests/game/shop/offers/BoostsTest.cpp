/*
 * Plays through the timed events that ease a rule and through the packs sold with them. Announce
 * starts an event, Play lets its page and later its pack show themselves, and Clock::Shift brings
 * the end nearer. The results are read from the flags in GameData, from the open dialogs and from
 * the buttons under activitynode. CommondInfo::activityDic outlasts a round, so loops over several
 * events clear it before the next one.
 */
#include "engine/data/Store.h"
#include "game/story/Stories.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PayButton.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/net/TestStore.h"

namespace {
// Days on which a rule is eased, and what is sold on them.
class BoostsTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Store::SetInt("weekendFunTime", -1);  // the weekend's pack has shown itself
        Quiet();
    }
    static bool Shows(const std::string& button) {
        // A button on its way out can still be found, so a dying one counts as gone.
        auto found = Scene::Find("PrefabmainPanel/activitynode")->Find(button);
        return found && !found->Dying();
    }
    static void Leave(const std::string& dialog) {
        // A failed ASSERT leaves only this helper; the test that called it goes on.
        ASSERT_TRUE(Scene::Find(dialog)) << dialog;
        Scene::Find(dialog)->Send("ClickClose");
        Play(1);
    }
};
}

TEST_F(BoostsTest, ADayEasesItsRuleAndSellsItsPackOnce) {
    // The flag is a pointer to a member, so one loop can read a different field for each day.
    struct Day { int id; std::string name; int GameData::*flag; };
    for (const Day& day : {Day{11, "reduceBuild", &GameData::isOpenReduceBuild}, Day{18, "fastFarming", &GameData::isOpenFastFarming},
                           Day{19, "speedupTili", &GameData::isOpenSpeedupTili}, Day{20, "enchantedPixies", &GameData::isOpenEnchantedPixies},
                           Day{21, "enchantedPixies", &GameData::isOpenEnchantedPixies}, Day{22, "goldAct", &GameData::isOpenGoldAct}}) {
        SCOPED_TRACE(day.id);
        Quiet();  // a weekend has an offer of its own
        // A reference, so the checks below see each later change of the field.
        const int& flag = GameData::Instance().*day.flag;
        // The second argument is how many seconds ago the event began: after 82800 of 86400 only
        // an hour is left.
        Announce(day.id, 82800);
        EXPECT_EQ(flag, 0) << "too late to join";
        Announce(day.id, 10);
        EXPECT_EQ(flag, 1);
        EXPECT_TRUE(Shows(day.name + "Btn"));
        Play(2);
        Leave(day.name);
        EXPECT_FALSE(DialogManager::IsOpen(day.name + "Pay")) << "closing a page is no wish for the next";
        Play(32);
        EXPECT_TRUE(DialogManager::IsOpen(day.name + "Pay")) << "its pack shows itself once";
        Close(day.name + "Pay");
        // Opens the page a second time; its pack has had its one showing and must stay closed,
        // with just the button left.
        TimedEvent::Of(day.id)->Open();
        Play(1);
        Leave(day.name);
        EXPECT_FALSE(DialogManager::IsOpen(day.name + "Pay"));
        EXPECT_TRUE(Shows(day.name + "PayBtn"));
        // With the 10 seconds at the announcement this makes 84600, and the seconds played
        // meanwhile bring the rest below 1800.
        Clock::Shift(86400 - 1800 - 10);
        Play(2);
        EXPECT_FALSE(Shows(day.name + "PayBtn")) << "nobody buys what is nearly over";
        EXPECT_EQ(flag, 1);
        Clock::Shift(1800);
        // Called directly instead of through Play, so the flag must fall by this hook alone.
        Hooks::eachSecondAnywhere();
        EXPECT_EQ(flag, 0) << "whatever map the player is on";
        Play(2);
        EXPECT_EQ(flag, 0);
        EXPECT_FALSE(Shows(day.name + "Btn"));
        // Events 20 and 21 share a name and a flag, so neither may still be there when the other
        // is tried.
        CommondInfo::activityDic.Clear();
    }
}

TEST_F(BoostsTest, ItsPackIsNoThirdScreenOfAMorningAndComesLaterOnce) {
    Announce(11, 10);
    Scene::Find<PopupQueue>()->Welcome();
    // The settings are the first screen after the welcome and the event's page is the second, so
    // the pack has to wait.
    DialogManager::Open("SettingDlg");
    Play(1);
    Close("SettingDlg");
    Play(2);
    Leave("reduceBuild");
    EXPECT_FALSE(DialogManager::IsOpen("reduceBuildPay"));
    Enter();  // they look in for a moment
    Quiet();
    Tap(View::ShownNow().Centre());
    int times = 0;
    for (int minutes = 0; minutes < 10; ++minutes) {
        Play(60);
        // Adds 1 for each minute at whose end the pack is open. Quiet follows, so that one showing
        // isn't counted again a minute later.
        times += DialogManager::IsOpen("reduceBuildPay");
        Quiet();
    }
    EXPECT_EQ(times, 1);
}

TEST_F(BoostsTest, TheShopOpensAtOnceOrNotByItself) {
    for (bool isMorning : {false, true}) {
        SCOPED_TRACE(isMorning);
        CommondInfo::activityDic.Clear();
        Quiet();
        Announce(12, 10);
        if (isMorning) {
            Scene::Find<PopupQueue>()->Welcome();
            DialogManager::Open("SettingDlg");
            Play(1);
            Close("SettingDlg");
        }
        Play(2);
        Leave("extraTili");
        // Outside a morning, closing the page leads straight to the shop. In a morning it doesn't,
        // and the ten minutes below make sure that it isn't made up for later.
        EXPECT_EQ(DialogManager::IsOpen("DialogShop"), !isMorning);
        Quiet();
        Tap(View::ShownNow().Centre());
        for (int minutes = 0; minutes < 10; ++minutes) {
            Play(60);
            EXPECT_FALSE(DialogManager::IsOpen("DialogShop"));
            Quiet();
        }
        Clock::Shift(2 * Clock::kDay);
        Play(2);
        Quiet();
    }
}

TEST_F(BoostsTest, WhatIsSoldThenGoesWithTheDay) {
    // A variant of 0 leaves the choice of the pack to the game; any other is written to the store
    // to pick one.
    struct Sale { int id; std::string name; int level; int variant; const char* price; Ledger gives; };
    const Sale kSales[] = {
        {11, "reduceBuild", 12, 1, "character_completion_package_6.99", {{"2078", 250}, {"1753", 5}}},
        {11, "reduceBuild", 12, 2, "4.99", {{"2078", 350}, {"2115", 3}}},
        {12, "extraTili", 12, 0, "event_surprise_pack_5.99", {{"2075", 600}, {"2015", 1000}}},
        {18, "fastFarming", 10, 0, "quick_production_package1_2.99", {{"2015", 500}, {"2075", 100}, {"1740", 5}}},
        {18, "fastFarming", 12, 2, "quick_production_package2_1.99", {{"1740", 5}, {"1747", 5}}},
        {19, "speedupTili", 12, 0, "4.99", {{"2015", 1050}, {"2078", 300}, {"2115", 2}}},
        {20, "enchantedPixies", 12, 0, "event_surprise_pack_5.99", {{"2078", 350}, {"2075", 350}}},
        {21, "enchantedPixies", 12, 0, "character_completion_package_6.99", {{"2078", 550}, {"2075", 250}}},
        {22, "goldAct", 12, 0, "4.99", {{"2015", 1350}, {"2078", 280}}}};
    TestStore store;
    int sold = 0;
    for (const Sale& sale : kSales) {
        SCOPED_TRACE(sale.name + " " + sale.price);
        player().playerLevel = sale.level;
        Announce(sale.id, 0, "quiet");
        if (sale.variant)
            Store::SetInt(sale.name + "BuyType", sale.variant);
        Play(2);
        EXPECT_FALSE(DialogManager::IsOpen(sale.name)) << "it came quietly";
        // The whole ledger is compared, so anything that comes beyond the listed goods fails as
        // well.
        Ledger expected = Owned();
        for (const auto& [item, count] : sale.gives)
            expected[item] += count;
        Scene::Find("PrefabmainPanel/activitynode/" + sale.name + "PayBtn")->Send("ClickOffer");
        Frames(3);
        auto pay = Scene::Find(sale.name + "Pay/view/buyBtn");
        ASSERT_TRUE(pay);
        pay->Get<PayButton>()->ClickPay();
        // The first try is cancelled to show that the same button can still pay afterwards and
        // that only one delivery follows.
        store.Cancel();
        pay->Get<PayButton>()->ClickPay();
        // Counting up gives each sale an order of its own; a repeated one could pass for a
        // purchase already delivered.
        store.Pay("boost" + ToText(++sold), "p", sale.price);
        EXPECT_EQ(Owned(), expected);
        Play(1);
        Close("NewGetRewardDlg");
        EXPECT_FALSE(Shows(sale.name + "PayBtn"));
        // The day has to run out before the list is cleared, or the next sale would start on top
        // of it.
        Clock::Shift(86400);
        CommondInfo::activityDic.Clear();
        Play(2);
    }
}

TEST_F(BoostsTest, AThirdWorkerIsLentAndHired) {
    TestStore store;
    auto& workers = player().workers;
    // One level below the loan: closing the level dialog must leave the two workers as they are.
    player().playerLevel = 6;
    EventManager::dispatchEvent(EventType::CLOSELEVELDIALOG);
    Play(1.1f);
    ASSERT_EQ(workers.size(), 2u);
    player().playerLevel = 7;
    // Makes a story wait at the same moment, which must not keep the worker away.
    Stories::Await(2390);
    EventManager::dispatchEvent(EventType::CLOSELEVELDIALOG);
    Play(3);
    EXPECT_EQ(workers.size(), 3u) << "everybody's first one, also when there is more to hear at that level";
    Stories::Drop(2390);
    EXPECT_EQ(player().extraWorkerTime, 259200);
    Leave("extraWorker");
    // Two seconds more than the three days lent, 3 * 86400 = 259200.
    Clock::Shift(259202);
    Play(3);
    EXPECT_EQ(workers.size(), 2u);
    Announce(17, 200000);
    EXPECT_EQ(workers.size(), 3u);
    // The event began 200000 seconds ago, so 259200 - 200000 are left.
    EXPECT_EQ(player().extraWorkerTime, 59200) << "he leaves when the others' do";
    Play(2);
    Leave("extraWorker");
    Scene::Find("PrefabmainPanel")->Send("ClickAddWorker");
    Frames(3);
    EXPECT_TRUE(DialogManager::IsOpen("extraWorker")) << "beginners read about him";
    Leave("extraWorker");
    // From here the same button leads to the dialog that sells him, ExtraWorker, and no longer to
    // the page extraWorker.
    player().playerLevel = 8;
    Scene::Find("PrefabmainPanel")->Send("ClickAddWorker");
    Frames(3);
    Scene::Find("ExtraWorker/view/ok")->Get<PayButton>()->ClickPay();
    store.Pay("worker", "p", "event_surprise_pack_5.99");
    // Seven bought days are added to what was left, 59200 + 604800 = 664000, and don't replace it.
    EXPECT_EQ(player().extraWorkerTime, 59200 + 7 * 86400);
}

TEST_F(BoostsTest, WhatItsButtonHasOpenedDoesntComeAgain) {
    Announce(11);
    // Run by hand so that the button is there before the page has opened by itself.
    TimedEvent::EachSecond();
    auto button = Scene::Find("PrefabmainPanel/activitynode/reduceBuildBtn");
    ASSERT_TRUE(button);
    button->Send("ClickEvent");
    EXPECT_TRUE(DialogManager::IsOpen("reduceBuild"));
    Play(1);
    Close("reduceBuild");
    EXPECT_FALSE(DialogManager::IsOpen("reduceBuild"));
    Play(2);
    EXPECT_FALSE(DialogManager::IsOpen("reduceBuild"));
}
