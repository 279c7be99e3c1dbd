/*
 * Follows purchases from the tap to the goods, through a fake device that answers on request and a
 * local server that checks receipts. Handlers for goods, gems and tips append to one string, so a
 * single comparison shows what was given, in which order and with which message. The tests then
 * vary what lies between payment and goods: cancelled or repeated answers, a server that fails,
 * another account, another progress, or goods that this game doesn't know.
 */
#include "game/net/Purchases.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "TestStore.h"
#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/data/Files.h"
#include "engine/data/Store.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Saved.h"
#include "game/core/rows/ShopRows.h"
#include "game/net/Received.h"
#include "tests/TempFolder.h"
#include "tests/game/Player.h"

static int s_writes = 0;  // for which a frame has waited
// The comma expression registers the counter while statics are initialised, and so once per
// program rather than once per test.
static const bool s_counts = (Store::BeforeFlush([] { ++s_writes; }), true);

namespace {
class PurchasesTest : public testing::Test, public Living {
protected:
    void SetUp() override {
        SetFolders("content", ASSETS);
        GameModelManager::Reset();
        ShopRows::InitExcleRead();
        Store::Open("");
        Begin();
        Purchases::comesInGems.Add(this, [](const std::string& money) { s_notes += "gems for " + money; });
        Purchases::AddGoods("lamp", [](const std::string& data) {
            // Stands for goods that can no longer be given. What was paid for them then comes as
            // gems.
            if (data == "gone")
                throw std::out_of_range("no such lamp");
            s_notes += data;
        });
        Purchases::AddOffer("pass", [](const std::string&) { s_notes += "pass"; });
        // Tips are noted with a space on both sides, so two in a row read " 95001  95001 ".
        Hooks::showTip.Add(this, [](int text) { s_notes += " " + std::to_string(text) + " "; });
        EventManager::addEventListener(EventType::SHOWTOPMASKEVENT, {this, &PurchasesTest::Cover});
    }
    void TearDown() override {
        EventManager::removeEventListener(EventType::SHOWTOPMASKEVENT, {this, &PurchasesTest::Cover});
        Scene::Clear();  // a save may still be on its way
        Tweens::Clear();
        GameModelManager::Reset();
    }
    void Begin() {
        ReadNewPlayer();
        Received::Join("");  // as the sign-in names it
        s_notes.clear();
    }
    // What comes within the next second
    static std::string Comes() {
        // Fires the hook that runs each second, lets the requests end, and hands over the notes
        // while emptying them. The next check therefore sees just what is new.
        Hooks::eachSecondAnywhere();
        TestStore::Settle();
        return std::exchange(s_notes, "");
    }
    void Cover(const EventData& event) {
        covered = event.data.To<bool>();
        if (covered && opens)
            opens();
    }
    static void Buy(const std::string& data) { Purchases::Buy("4.99", "lamp", data); }
    // Letters buy a lamp, digits are orders that are paid.
    void Do(char step) {
        // Has to come before the test for digits, or 0 would pay an order instead of cancelling.
        if (step == '0')
            store.Cancel();
        else if (step == 'X')
            store.Pay("forged", "guessed");
        else if (step == 'O')
            store.server.Break("v1/account/add", {.status = 500, .times = 1});
        else if (step == 'W')
            Wait();
        else if (step == 'L')
            covered = false, Purchases::LeaveCover();
        else if (std::isdigit(step))
            store.Pay(order + step);
        else
            Buy({step});
        store.Settle();
    }
    // Moves the clock and the tweens together, far enough for the next try after a failed answer.
    // In aO1W the lamp comes with this step.
    static void Wait() {
        Clock::Step(31);
        Tweens::Step(31);
        TestStore::Settle();
    }
    TestStore store;
    bool covered = false;
    std::function<void()> opens;  // called under the cover, before the store is there
    std::string order;
    // The handlers for goods aren't withdrawn in TearDown. They write to a static string, which
    // outlives the fixture.
    static inline std::string s_notes;
};
}

TEST_F(PurchasesTest, EachAnswerEndsWithTheRightGoodsAndTheRightWord) {
    // In the expected notes, 95001 stands where the purchase was cancelled or refused, 95901 where
    // the server gave no good answer, and 95902 after goods that come when the player no longer
    // waits for them. In ab12 the first payment goes to b, the latest purchase, and the second to
    // a, which gets the 95902.
    struct Case { const char *steps, *notes, *why; };
    for (const Case& c : {Case{"a1", "a", "paid"},
                          {"a11", "a", "answered twice"},
                          {"a0", " 95001 ", "cancelled"},
                          {"a0b11", " 95001 b", "cancelled, then bought"},
                          {"a01", " 95001 a 95902 ", "the store has changed its mind"},
                          {"aX", " 95001 ", "forged"},
                          {"ab12", "ba 95902 ", "silent, while something else is bought"},
                          {"aO1W", " 95901 a 95902 ", "the server was away"},
                          {"aL1", "a 95902 ", "slow, and its player has gone on"},
                          {"aLX", " 95001 ", "forged meanwhile"},
                          {"aLO1W", " 95901 a 95902 ", "the server was away meanwhile"},
                          {"abL01", " 95001 a 95902 ", "cancelled meanwhile, and an earlier one paid"}}) {
        Begin();
        // The steps are the prefix of the order. In a11 both digits pay the order a111, so the
        // second is a repeat, while ab12 pays ab121 and ab122.
        order = c.steps;  // orders are new in each case
        for (const char* step = c.steps; *step; ++step)
            Do(*step);
        EXPECT_EQ(s_notes, c.notes) << c.why;
        EXPECT_FALSE(covered) << c.why;
    }
}

TEST_F(PurchasesTest, OnlyWhatIsKnownOpensTheStore) {
    Purchases::Buy("no such price", "lamp");
    Purchases::Buy("4.99", "no such goods");
    // Both an unknown price and unknown goods are turned down before the device is asked.
    EXPECT_EQ(store.device->Count("shopBuyRequest"), 0);
    EXPECT_EQ(s_notes, " 95001  95001 ");
    EXPECT_FALSE(covered);
    Buy("a");
    EXPECT_TRUE(covered);
    EXPECT_NE(store.device->calls.back().find(R"("productId":"4.99","productName")"), std::string::npos)
        << store.device->calls.back();
    store.Pay("first");
    Buy("b");
    store.Pay("second");
    // Of the two payments, the first alone is reported as a first purchase, while event 930 is
    // sent for both.
    EXPECT_EQ(store.device->Count("first_purchase 4.99"), 1);
    EXPECT_EQ(store.device->Count("BuryingPoint 930"), 2);
}

TEST_F(PurchasesTest, WhatAnAccountHasPaidForWaitsForIt) {
    Buy("a");
    // Has to be set before the payment, so that the one failing answer hits the check of this
    // receipt.
    store.server.Break("v1/account/add", {.status = 500, .times = 1});
    store.Pay("o");
    store.SignIn("bea");
    Wait();
    EXPECT_EQ(s_notes, " 95901 ") << "not hers";
    store.SignIn("anna");
    EXPECT_EQ(s_notes, " 95901 a 95902 ");
}

TEST_F(PurchasesTest, TheDiskHasWhatIsBoughtBeforeTheStoreOpensAndItsReceiptBeforeItForgets) {
    const TempFolder folder;
    const std::string file = folder.path + "/progress", asked = folder.path + "/asked", paid = folder.path + "/paid";
    Store::Open(file);
    // Called from the cover event during Buy, so the note of the lamp must be on disk by then.
    // copy_file throws if its target exists, so a second cover would fail the test.
    opens = [&] { std::filesystem::copy_file(file, asked); };  // without its journal, which a loss of power may take
    Buy("a");
    // Sends the receipt without the second answer that Pay would add. The copy below shows what is
    // on disk as soon as the receipt has come.
    store.device->Answer("BuyGoodsSuccess", R"({"transaction_id":"the order","product_id":"4.99"})");
    std::filesystem::copy_file(file, paid);
    for (const auto& [copy, text] : {std::pair{asked, "lamp"}, {paid, "the order"}}) {
        Store::Open(copy);
        EXPECT_NE(Store::Text("pendingPurchase").find(text), std::string::npos) << text;
    }
    // Leaves the copied file before the folder goes at the end of the scope.
    Store::Open("");
}

TEST_F(PurchasesTest, WhatIsSoldOnceIsSoldToEachPlayer) {
    auto buys = [&] { Purchases::Buy("4.99", "pass"); };
    buys();
    store.server.Break("v1/account/add", {.status = 500, .times = 1});
    store.Pay("o");
    s_notes.clear();
    // The first pass is paid but not yet confirmed. Asking again gives 95901 and no second
    // purchase.
    buys();
    EXPECT_EQ(s_notes, " 95901 ") << "it is still to come";
    store.SignIn("bea");
    s_notes.clear();
    buys();
    // For bea the offer is still open, though anna has paid for hers.
    store.Pay("hers", "p", "4.99", "bea");
    EXPECT_EQ(s_notes, "pass");
    store.SignIn("anna");
    EXPECT_EQ(s_notes, "passpass 95902 ");
}

TEST_F(PurchasesTest, SlowPaymentsOfTwoPlayersReachEachOfThem) {
    Buy("a");
    store.SignIn("bea");
    Buy("b");
    // Bea is signed in, so a payment in anna's name gives nothing yet, and it doesn't use up bea's
    // own purchase of b.
    store.Pay("Anna's");
    EXPECT_EQ(s_notes, "");
    store.Pay("hers", "p", "4.99", "bea");
    EXPECT_EQ(s_notes, "b");
    store.SignIn("anna");
    EXPECT_EQ(s_notes, "ba 95902 ");
}

TEST_F(PurchasesTest, APaymentThatCameBeforeItsPlayerIsLookedAtWhenTheyAreThere) {
    Buy("a");
    auto player = std::exchange(CommondInfo::vekUserInfo, nullptr);
    auto login = std::exchange(CommondInfo::loginInfo, nullptr);
    store.Pay("o");
    EXPECT_EQ(std::exchange(s_notes, ""), " 95901 ");
    EXPECT_FALSE(covered) << "nobody waits for a server that is away";
    // Nobody is signed in, so the start of the game gives nothing. The receipt is kept until anna
    // is back.
    Hooks::gameReady();
    EXPECT_EQ(s_notes, "");
    store.SignIn("anna");
    EXPECT_EQ(s_notes, "a 95902 ");
}

TEST_F(PurchasesTest, WhatWasPaidForFollowsWhoGoesOnWithAnotherAccount) {
    Buy("a");
    store.Pay("early");
    Buy("b");
    // The latest purchase takes the next payment: unseen pays for c, and slow, at the end, for b.
    Buy("c");
    store.server.Break("v1/account/add", {.status = 500, .times = 1});
    store.Pay("unseen");
    bool left = false;
    NetManager::MoveOut([&](bool good) { left = good; });
    store.Settle();
    ASSERT_TRUE(left);
    s_notes.clear();
    store.server.Break("v1/account/moveIn", {.status = 500, .times = 1});
    store.SignIn("bound");
    CommondInfo::loginInfo->accesstoken.clear();  // as while the game is loading again
    Wait();
    // Here the answer is lost rather than refused. The next sign-in asks again, and c must still
    // come just once.
    store.server.Break("v1/account/moveIn", {.lose = true, .times = 1});
    store.SignIn("bound");
    EXPECT_EQ(s_notes, "") << "the answer was lost";
    store.SignIn("bound");
    EXPECT_EQ(s_notes, "c 95902 ") << "and what is here already doesn't come again";
    store.Pay("slow");
    EXPECT_EQ(s_notes, "c 95902 b 95902 ");
}

TEST_F(PurchasesTest, AnotherProgressOfThePlayerGetsWhatItHasNot) {
    Buy("a");
    store.Pay("one");
    Buy("b");
    store.Pay("two");
    s_notes.clear();
    auto starts = [&] {
        Hooks::gameReady();
        store.Settle();
        return std::exchange(s_notes, "");
    };
    EXPECT_EQ(starts(), "");
    const std::string progress = GameData::Instance().SetGameServerData();
    Begin();
    // Reset after Begin, so that writes made while reading the player don't count.
    s_writes = 0;
    EXPECT_EQ(starts(), "ab 95902 ") << "one from before, or none at all";
    EXPECT_EQ(s_writes, 1) << "the game stands still for the disk once, however many come";
    EXPECT_EQ(starts(), "");
    Begin();
    // This progress has the order one but not two, so b is owed and a is not.
    Store::SetText("received", R"({"orders":["one"]})");
    ReadPlayer();
    store.server.Break("v1/account/orders", {.status = 500, .times = 1});
    EXPECT_EQ(starts(), "");
    Wait();
    EXPECT_EQ(s_notes, "b 95902 ") << "as soon as the server answers";
    EXPECT_NE(progress.find(R"("received":{"orders":["one","two"])"), std::string::npos) << "the cloud's copy knows what it has";
    Buy("c");
    starts();
    store.Pay("three");
    EXPECT_EQ(s_notes, "c 95902 ") << "the store's cover has gone with the map";
}

TEST_F(PurchasesTest, APurchaseBelongsToTheAccountThatHasPaidAndToItsStory) {
    Buy("a");
    store.Pay("one");
    const std::string annas = Received::Stories();
    // Wipes the store and signs in, which begins a story with no purchases of its own. Returns
    // what the account brings to it.
    auto begins = [&](const char* account) {
        Store::DeleteAll();
        ReadNewPlayer();
        s_notes.clear();
        store.SignIn(account);
        return Comes();
    };
    EXPECT_EQ(begins("guest"), "");
    store.SignIn("anna");
    EXPECT_EQ(Comes(), "") << "another story in her account";
    // Paid by anna but in the guest's story. Her own story gets b after joining that one.
    Buy("b");
    store.Pay("two");
    EXPECT_EQ(Comes(), "b");
    EXPECT_EQ(begins("anna"), "a 95902 ") << "and nothing of that one's";
    Received::Join("guest");
    EXPECT_EQ(Comes(), "b 95902 ") << "until it is given up for this one";
    EXPECT_EQ(begins("bea"), "");
    // Sharing the story isn't enough: the orders belong to anna's account, and bea is signed in.
    Received::Join(annas);
    EXPECT_EQ(Comes(), "") << "somebody else has paid";
    begins("new phone");
    // Paid in anna's name on a phone that has no note of it, so no story is known for this order.
    store.Pay("slow");
    begins("guest");
    store.SignIn("anna");
    EXPECT_EQ(Comes(), "b 95902 ") << "she may be choosing between two stories";
    // While this is false the order without a story is held back. Once it is true, it is given as
    // gems.
    CommondInfo::isLoginFoundOpen = true;
    EXPECT_EQ(Comes(), "gems for 4.99 95902 ") << "nobody has told its story: it is for the one that she has chosen";
    EXPECT_EQ(begins("anna"), "agems for 4.99 95902 ") << "and for each that is played in her account";
}

TEST_F(PurchasesTest, WhatCantBeGivenAnyMoreComesInGems) {
    Buy("gone");
    store.Pay("one");
    EXPECT_EQ(std::exchange(s_notes, ""), "gems for 4.99") << "an update has taken it away";
    Buy("a");
    store.Pay("two");
    Begin();
    Store::SetText("received", R"({"orders":["one"]})");
    ReadPlayer();
    // The same order is reported again to a progress that lacks it. Nothing comes at once, and the
    // lamp follows with the next second, from what the server has kept.
    store.Pay("two");
    EXPECT_EQ(s_notes, "") << "this phone has no note of it";
    EXPECT_EQ(Comes(), "a 95902 ") << "but the server knows for what it was";
    CommondInfo::isLoginFoundOpen = true;
    store.Pay("three");
    EXPECT_EQ(Comes(), "gems for 4.99 95902 ") << "nobody does";
    // A repeated order gives nothing more, and neither does a receipt signed with the wrong
    // secret.
    store.Pay("three");
    store.Pay("four", "guessed");
    EXPECT_EQ(Comes(), "");
}

TEST_F(PurchasesTest, WhatANewerGameHasSoldWaitsForIt) {
    static int games = 0;
    const std::string newest = "balloon" + std::to_string(++games);  // unknown also when the test runs again
    BuyGoodsInfo paid{0, Sign("p", {"purchase", "anna", "one", "4.99"}), "one", "4.99", 0, "anna"};
    paid.goods = newest;
    paid.story = Received::Story();
    // Goes straight to the server and past Purchases, so nothing here has noted the purchase.
    NetManager::UpdateBuyGoodsInfo(paid, [](NetResult, bool) {});  // from another phone
    store.Settle();
    auto starts = [&] {
        Hooks::gameReady();
        return Comes();
    };
    // Goods with an unknown name are held back rather than turned into gems. They come at the
    // first start after the offer has been added.
    EXPECT_EQ(starts(), "");
    Purchases::AddOffer(newest, [](const std::string&) { s_notes += "balloon"; });
    EXPECT_EQ(starts(), "balloon 95902 ");
}
