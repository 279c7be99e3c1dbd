/*
 * Checks offers that are sold once, from the task, event or stored time that brings them to the
 * moment their button disappears. Tests trigger an offer, buy through SalesTest::Buy, which
 * compares the whole ledger of belongings before and after, and then try to bring the offer back
 * by restarts, repeated announcements or shifts of the clock. The last tests look at the dialogs
 * themselves: how a closed one leads to its button, how it enters, and what it says about chests
 * that are still locked.
 */
#include <set>

#include "OfferTest.h"
#include "engine/core/Lists.h"
#include "engine/data/Store.h"
#include "engine/widgets/Button.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooRows.h"
#include "game/events/stars/StarOffers.h"
#include "game/land/ItemCreateManager.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/maps/zoo/RoleData.h"
#include "game/ui/DialogManager.h"
#include "game/ui/LeadBack.h"
#include "game/ui/PayButton.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

namespace {
// What is sold once: to beginners, for a friend, on certain days.
class SalesTest : public OfferTest {
protected:
    // A button that is being destroyed may still be found in the scene, so it counts as gone.
    static bool Shows(const std::string& button) {
        auto found = Scene::Find("PrefabmainPanel/activitynode")->Find(button);
        return found && !found->Dying();
    }
    // Pays at a button, and finds exactly these goods.
    void Buy(const std::string& button, const std::string& product, const std::string& goods) {
        // The ledger is taken before the click and compared whole afterwards. Goods that are
        // missing fail the test, and so do goods that nobody expected.
        Ledger expected = Owned();
        // Energy is kept out of the expected ledger; a test that cares about it compares nengLiang
        // itself, as the beginners' bundle does with its 300.
        for (const auto& [item, count] : Rewards::Read(goods))
            if (item != ItemIds::kEnergy)
                expected[ToText(item)] += count;
        auto pay = Scene::Find(button);
        ASSERT_TRUE(pay) << button;
        pay->Get<PayButton>()->ClickPay();
        // The counter gives each payment of a test a new order number, order1, order2 and so on,
        // so that no purchase repeats an earlier one.
        store.Pay("order" + ToText(++m_orders), "p", product);
        EXPECT_EQ(Owned(), expected);
        Play(1);
        Close("NewGetRewardDlg");
    }
    // Tells the game's listeners that a task is complete, then gives the popup queue two seconds
    // to open what the task brought.
    static void TakeTask(const std::string& id) {
        EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE, std::vector<std::string>{id});
        Play(2);
    }
    TestStore store;

private:
    int m_orders = 0;
};
}

TEST_F(SalesTest, BeginnersAreOfferedABundleForFourDays) {
    TakeTask("2040");
    ASSERT_TRUE(DialogManager::IsOpen("StarterBundle"));
    Close("StarterBundle");
    Enter();
    PopupQueue::GreetAgain();
    Play(2);
    EXPECT_TRUE(DialogManager::IsOpen("StarterBundle")) << "once more after each start";
    Close("StarterBundle");
    Play(2);
    EXPECT_FALSE(DialogManager::IsOpen("StarterBundle"));
    // The dialog has had its one showing for this start, so the purchase has to go through the
    // button.
    Scene::Find("PrefabmainPanel/activitynode/starterBundle")->Send("ClickOffer");
    Frames(3);
    int energy = player().nengLiang;
    Buy("StarterBundle/view/buyBtn", "character_completion_package_6.99", "2075,750");
    EXPECT_EQ(player().nengLiang, energy + 300);
    EXPECT_FALSE(Shows("starterBundle"));
    // Once the bundle is bought, neither the same task again nor the end of the four days brings
    // the button back.
    TakeTask("2040");
    Clock::Shift(4 * 86400 + 1);
    Play(2);
    EXPECT_FALSE(Shows("starterBundle"));
}

TEST_F(SalesTest, ATaskForAFriendBringsADaysSale) {
    TakeTask("2130");
    EXPECT_FALSE(Shows("herosalebtn"));
    TakeTask("2140");
    ASSERT_TRUE(DialogManager::IsOpen("HeroSaleDlg"));
    Buy("HeroSaleDlg/view/buyBtn", "4.99", "1790,3;2110,1");
    EXPECT_FALSE(Shows("herosalebtn"));
    // A different task opens a new sale although the first was bought. This one is left unbought,
    // to show that it survives a restart and ends one second after a full day.
    TakeTask("3150");
    Close("HeroSaleDlg");
    EXPECT_TRUE(Shows("herosalebtn"));
    Enter();
    Play(2);
    EXPECT_TRUE(Shows("herosalebtn"));
    Clock::Shift(86401);
    Play(2);
    EXPECT_FALSE(Shows("herosalebtn"));
    TakeTask("4160");
    Close("HeroSaleDlg");
    EXPECT_TRUE(Shows("herosalebtn"));
    // The third sale ends neither by payment nor by time, but because item 40 now stands on the
    // map.
    ItemCreateManager::Instance()->CreateItemByPosition("40", {});
    Play(2);
    EXPECT_FALSE(Shows("herosalebtn")) << "the friend is here";
}

TEST_F(SalesTest, WhoBuysBothExpressPacksGetsTheTreasure) {
    // The level counts when the event is announced: at 9 there is no button, at 10 the same
    // announcement brings it. That is why the event is announced twice.
    player().playerLevel = 9;
    Announce(129);
    EXPECT_FALSE(Shows("fastBuy"));
    player().playerLevel = 10;
    Announce(129);
    Play(2);
    auto gift = [] { Scene::Find("FastBuyDlg/view/2/giftBtn")->Get<Button>()->Click(); };
    Ledger before = Owned();
    gift();
    EXPECT_EQ(Owned(), before) << "it is locked";
    // The second pack is bought before the first, so the treasure cannot depend on their order.
    Buy("FastBuyDlg/view/1/buyBtn", "value_pack_2", "2075,1000;2015,1000");
    Buy("FastBuyDlg/view/0/buyBtn", "value_pack_1", "2075,500;2015,500");
    before = Owned();
    gift();
    Play(1);
    for (const auto& [item, count] : Ledger{{"1740", 2}, {"1920", 3}, {"20003", 1}})
        before[item] += count;
    EXPECT_EQ(Owned(), before);
    EXPECT_FALSE(Shows("fastBuy"));
    // Rebuilds the key of the current run: now plus the time left is its end, and one day earlier
    // its start. The suffixes :0 and :1 name the two packs.
    const std::string run = ToText(Clock::Now() + TimedEvent::Of(129)->LeftTime() - 86400);
    for (const char* pack : {":0", ":1"}) {
        Purchases::Buy("value_pack_1", "fastBuy", run + pack);
        store.Pay(std::string("again") + pack, "p", "value_pack_1");
    }
    // A second payment for the same run still delivers everything: 500 + 1000 = 1500 of each of
    // the first two items, and the treasure once more without a click on the gift.
    for (const auto& [item, count] : Ledger{{"2075", 1500}, {"2015", 1500}, {"1740", 2}, {"1920", 3}, {"20003", 1}})
        before[item] += count;
    EXPECT_EQ(Owned(), before) << "both were paid for once more";
}

TEST_F(SalesTest, OneOfThreeWishesComesTrue) {
    Announce(121);
    EXPECT_FALSE(Shows("threeChoseOne")) << "the story isn't there yet";
    player().storyList.push_back(170);
    // The run begins at level 9 and the player rises to 10 before buying. The type1 product still
    // sells, so the set of packs is settled when the run begins. The later run, begun at level 10,
    // sells the other set.
    player().playerLevel = 9;
    Announce(121);
    Play(2);
    player().playerLevel = 10;
    Close("ThreeChoseOnePay");
    Scene::Find("PrefabmainPanel/activitynode/threeChoseOne")->Send("ClickOffer");
    Frames(3);
    Buy("ThreeChoseOnePay/view/1/buyBtn", "type1_three_choice_gift_package2_2.99", "2075,220;2140,1;1753,2;1700,2");
    EXPECT_FALSE(Shows("threeChoseOne"));
    Announce(121, 100);
    Play(2);
    EXPECT_FALSE(Shows("threeChoseOne")) << "one in a run";
    // Two days end the first run, so the next announcement counts as a new one and may sell again.
    Clock::Shift(2 * 86400);
    Play(2);
    Announce(121);
    Play(2);
    Purchases::Buy("9.99", "threeChoseOne", "7,2,2");
    store.Pay("late", "p", "9.99");
    Play(1);
    Close("NewGetRewardDlg");
    EXPECT_TRUE(Shows("threeChoseOne")) << "that was paid for an earlier run";
    Buy("ThreeChoseOnePay/view/2/buyBtn", "9.99", "2075,900;1740,2;1930,2;20003,1");
}

TEST_F(SalesTest, TheAnniversaryIsCelebratedOnce) {
    player().playerLevel = 9;
    Announce(51, 3600, "7");
    Play(2);
    EXPECT_TRUE(Shows("yearActivityBtn"));
    EXPECT_FALSE(DialogManager::IsOpen("YearActivity")) << "it interrupts nobody";
    // Announced as begun 3600 seconds ago, and two more have been played, so the start is now -
    // 3602. The parameter "7" adds seven days to that, not to the moment the player first saw it.
    EXPECT_EQ(Store::Int64("yearActivityClosetime"), Clock::Now() - 3600 - 2 + 7 * 86400) << "from the start on";
    Scene::Find("PrefabmainPanel/activitynode/yearActivityBtn")->Send("ClickOffer");
    Frames(3);
    Buy("YearActivity/view/buyBtn", "9.99", "2075,500;2015,500;2014,2;2081,1");
    Clock::Shift(86400);
    Announce(51, 0, "7");
    Play(2);
    EXPECT_FALSE(Shows("yearActivityBtn"));
}

TEST_F(SalesTest, SomeTryTheSamePacksSideBySide) {
    // The field cards is the number of packs a trial offers. With one, the button leads to
    // TrialPack; with more, TrialDlg lists them.
    struct Case { int id; size_t cards; const char *price, *goods; };
    for (const Case& trial : {Case{96, 9, "1.99", "2075,150;2078,60;2015,300"}, Case{95, 1, "essence_gift_pack1_4.99", "2075,380;2130,1;2015,800"},
                              Case{85, 3, "type1_three_choice_gift_package1_1.99", "2075,110;1740,1;2149,1"},
                              Case{78, 1, "event_surprise_pack_5.99", "2078,300"},
                              Case{97, 1, "anniversary_gift_pack", "2075,500;2015,500;2014,2;2081,1"},
                              Case{98, 1, "whimsy_pack_2", "2078,700;2075,500;2110,2"}, Case{99, 1, "whimsy_pack_1", "2078,600;2075,600"}}) {
        SCOPED_TRACE(trial.id);
        player().playerLevel = 8;
        Announce(trial.id);
        Play(2);
        TrialButton()->Send("ClickOffer");
        Play(1);
        if (trial.cards == 1) {
            Buy("TrialPack/view/buyBtn", trial.price, trial.goods);
        } else {
            auto cards = Scene::Find("TrialDlg/view/list/content");
            ASSERT_EQ(cards->Children().size(), trial.cards);
            // Buy() finds its button by path, so the first card gets a name of its own that the
            // path can use.
            cards->ChildAt(0)->SetName("first");
            Buy("TrialDlg/view/list/content/first/buyBtn", trial.price, trial.goods);
        }
        Close("TrialDlg");
        // TrialButton() takes the first trial it finds. Without emptying the calendar, the next
        // round could press the button of this one.
        CommondInfo::activityDic.Clear();
    }
}

TEST_F(SalesTest, EachStarEventSellsItsPackOnce) {
    struct Sale { StarEvent::Id event; const char *panel, *since, *price, *goods; };
    for (const Sale& sale : {Sale{StarEvent::Build, "PayOage", "buildBuytime", "order_event_pack2_3.99", "2115,3;2110,2"},
                             Sale{StarEvent::Merge, "MergePay", "mergeBuytime", "event_surprise_pack_5.99", "2078,300;2075,420"},
                             Sale{StarEvent::Stamina, "UseTiliPay", "useTiliBuytime", "character_completion_package_6.99", "2015,700;2075,150;2078,500"}}) {
        // The stored time puts the pack on sale. Stands() is then true before the purchase and
        // false after it, which is how the test sees that it sells once.
        Store::SetInt(sale.since, Clock::Now());
        StarEvent& event = StarEvent::Of(sale.event);
        EXPECT_TRUE(StarOffers::Stands(event));
        StarOffers::Open(event);
        Frames(3);
        Buy(std::string(sale.panel) + "/view/buyBtn", sale.price, sale.goods);
        EXPECT_FALSE(StarOffers::Stands(event));
    }
}

TEST_F(SalesTest, APackThatIsClosedLeadsToItsButton) {
    // The flight shows as a copy of the button on the canvas. It must exist five frames after the
    // dialog is destroyed, and be gone sixty frames later.
    auto flies = [] { return Scene::Find("Canvas/starBuildBtn(Copy)") != nullptr; };
    // Both ways of leaving are tried: without a purchase the copy flies to the button, after one
    // there is nothing to lead back to.
    for (bool bought : {false, true}) {
        StarEvent& event = StarEvent::Of(StarEvent::Build);
        Store::SetInt("buildBuytime", Clock::Now());
        SideButtons::Update();
        LeadBack(DialogManager::Open("PayOage"), "starBuildBtn");
        if (bought)
            StarOffers::Bought(event);
        Frames(2);
        Scene::Find("PayOage")->Destroy();
        Frames(5);
        EXPECT_EQ(flies(), !bought);
        Frames(60);
        EXPECT_FALSE(flies());
    }
}

TEST_F(SalesTest, WhoAsksForHelpComesInBeforeTheWordsOfPraise) {
    TakeTask("2140");
    Close("HeroSaleDlg");
    Scene::Find("PrefabmainPanel/activitynode/herosalebtn")->Send("ClickOffer");
    auto tag = Scene::Find("HeroSaleDlg/view/tag");
    ASSERT_TRUE(tag);
    for (int i = 0; i < 8; ++i) {
        Play(0.15f);
        TakePicture("entrance_" + ToText(i));
        // By the third step 3 x 0.15 = 0.45 seconds have passed and the tag must still be
        // invisible. After all eight, 1.2 seconds, it has its full size.
        if (i == 2) {
            EXPECT_EQ(tag->LocalScale().x, 0);
        }
    }
    EXPECT_EQ(tag->LocalScale().x, 1);
}

// Who buys a chest knows before the payment from when on it opens.
TEST_F(SalesTest, APageSaysWhichOfItsChestsStayClosed) {
    // A row gives the player's level and the zoo's, the page, the item ids that must be locked
    // there, and the sentences that must be readable. Rows come in neighbours around a limit: at
    // level 26 item 1760 is locked, at 27 nothing is.
    struct Case { int level, zooLevel; const char* page; std::vector<int> closed; std::vector<std::string> says; };
    const std::string zoo = "> Opens at zoo level ";  // after the pictures
    const std::vector<Case> cases{{26, 5, "HeroSaleDlg", {1760}, {"Reach level 27 to open this."}},
                                  {27, 5, "HeroSaleDlg", {}, {}},
                                  {8, 1, "TrialDlg", {3220, 3230, 3243}, {"The Zoo (from level 9): Opens at zoo level 4.", "at zoo level 5."}},
                                  {12, 3, "TrialDlg", {3220, 3230, 3243}, {zoo + "4.", zoo + "5."}},
                                  {12, 4, "TrialDlg", {3230, 3243}, {zoo + "5."}},
                                  {12, 5, "TrialDlg", {}, {}},
                                  {12, 3, "ThreeChoseOnePay", {3210}, {zoo + "4."}},
                                  {12, 4, "ThreeChoseOnePay", {}, {}}};
    FairytownDataCtl::Instance().fairytownData->isopen = true;
    player().roleLevel = 13;
    Announce(88);
    // The wishes are put on sale through their stored type and end, without an announcement, so
    // the player's level in a row cannot change which set is shown.
    Store::SetInt("threeChoseOneType", 2);
    Store::SetInt("threeChoseOneClosetime", Clock::Now() + Clock::kDay);
    for (const auto& [level, zooLevel, page, closed, says] : cases) {
        SCOPED_TRACE(std::string(page) + " at level " + ToText(level) + ", in the zoo " + ToText(zooLevel));
        player().playerLevel = level;
        // The zoo's level is stored counting from zero, so level 5 is written as 4. The animals
        // that the first levels unlock are filled in to match it.
        RoleData::Instance()._level = zooLevel - 1;
        RoleData::Instance().activeAnimalList.clear();
        for (int i = 0; i < zooLevel; ++i)
            RoleData::Instance().activeAnimalList.push_back(ZooRows::ZooLevelInfo()[size_t(i)]->unlock);
        // Done for each row, whatever its page, so that the sale is there when a row needs it. The
        // dialog it opens is closed, or it would lie over the page under test.
        TakeTask("7484");  // for the next friend
        Close("HeroSaleDlg");
        // The page is a plain character pointer; wrapping one side in a string compares the text
        // instead of the addresses.
        if (page == std::string("TrialDlg"))
            DialogManager::Call("OpenTrialDlg", std::string("activity_test_88"));
        else if (page == std::string("HeroSaleDlg"))
            Scene::Find("PrefabmainPanel/activitynode/herosalebtn")->Send("ClickOffer");
        else
            DialogManager::Call("OpenThreeChoseOne");
        Play(1);
        // A set, because an item may lie in several packs of a page and the rows name it once.
        std::set<int> locked;
        for (const RewardCell* cell : Scene::Find(page)->AllDown<RewardCell>())
            if (cell->GetState() == RewardCell::Locked)
                locked.insert(cell->Reward().itemId);
        EXPECT_EQ(locked, std::set(closed.begin(), closed.end()));
        std::string text;
        for (const Label* label : Scene::Find(page)->AllDown<Label>())
            text += label->GetText();
        for (const std::string& one : says)
            EXPECT_NE(text.find(one), text.npos) << text;
        // The short sentence must stand directly after a picture exactly when the row expects it.
        // At level 8 the longer one, which names the zoo first, takes its place, so the short form
        // must be absent.
        EXPECT_EQ(text.find(zoo) != text.npos, !says.empty() && says[0].starts_with(zoo));
        Close(page);
    }
}
