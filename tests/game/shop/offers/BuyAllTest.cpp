/*
 * Buys each product of a table through Purchases::Buy and checks that its goods arrive exactly
 * once, whatever the store answers and whenever the game is restarted. All puts what a player owns
 * into one Ledger, News gives the change since it was last called, and Read turns the goods of a
 * row into the same form, so the two can be compared whole. The other tests cover button texts the
 * game can't place, a new start under the same account and the counters on screen. A last one
 * demands a row for each registered kind of goods.
 */
#include "OfferTest.h"
#include "engine/core/Lists.h"
#include "game/life/producers/StatueGifts.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/zoo/RoleData.h"
#include "game/net/CloudNotes.h"
#include "game/shop/offers/JumpCdPay.h"
#include "game/ui/Rewards.h"

namespace {
// The offer, price and data go to Purchases::Buy as they stand. The goods are "item,count" pairs,
// where negative items are the numbers of the enum below: -9 is kWorkerDays, and it counts up to
// -3, kInBag.
struct Product {
    const char *offer, *price, *data, *goods;
    const char* again = nullptr;  // what the second payment for it brings, where that is something else
};

// What isn't an item has a number here too.
enum { kWorkerDays = -9, kDaysWithoutVideos, kFund, kIslands, kStatues, kPasses, kInBag };
}

// What money buys, and what it is: each with the text that its button passes along, of a run that is long over.
static const Product kProducts[] = {
    {"xiangou", "1.99", "7", "2078,120;2075,60;2015,120;2115,1", "2078,120;2075,60;2015,120;2140,1"},
    {"xiangou", "1.99", "7", "2078,180;2075,60;2015,120", "2078,180;2075,60;2015,120"},
    {"fastBuy", "value_pack_1", "7:0", "2075,500;2015,500;12001,10"},
    {"fastBuy", "value_pack_2", "7:1", "2075,1000;2015,1000;12002,2;1740,2;1920,3;20003,1"},
    {"supervaluePay", "character_completion_package_6.99", "7,2075,588;2078,70;1740,1", "2075,588;2078,70;1740,1"},
    {"yearActivity", "9.99", "", "2075,500;2015,500;2014,2;2081,1"},
    {"endlessPay", "spin_pay1_1", "7/30,2075,90;1740,1", "2075,90;1740,1"},
    {"endlessPayPet", "spin_pay1_1", "7/30,2075,80", "2075,80"},
    {"oneAddOnePay", "event_surprise_pack_5.99", "7", "2078,300;2079,300;2075,200"},
    {"threeChoseOne", "type1_three_choice_gift_package1_1.99", "7,1,0", "2075,110;1740,1;2149,1"},
    {"magnet", "value_pack_1", "MainScene", "2075,100"},
    {"firstImpulse", "1.99", "1", "2075,280;2015,600"},
    {"starterBundle", "character_completion_package_6.99", "", "2075,750;1955,300"},
    {"finishNow", "immediately_complete_the_package4_12.99", "863@0/0/0,4", "2075,900;2015,2000"},
    {"boostPack", "4.99", "22:7,1", "2015,1350;2078,280"},
    {"weekendFun", "9.99", "", "2075,550;2015,1250;-3,2"},
    {"statuePack", "statue_completion_package_9.99", "", "2075,500;2078,500;2110,2"},
    {"awakePack", "character_completion_package_6.99", "", "2075,600;2140,3;1740,3"},
    {"lockYunPay", "essence_gift_pack4_49.99", "15", "1955,1760;2078,550;2148,2"},
    {"orderExtra", "event_surprise_pack_5.99", "7,1", "2151,2;2152,2;2153,2;2154,2"},
    {"orderSpeedPack", "4.99", "1", "1955,350;2015,1000"},
    {"dressPack", "whimsy_pack_1", "7,9.99", "2078,600;2075,600"},
    {"tiliBag", "stamina_supplement_pack_1", "7,1", "2078,100;2015,150"},
    {"freeTiliBag", "stamina_pack_2", "7,2", "2078,550"},
    {"tiliBank", "4.99", "7,640", "2078,640"},
    {"explorBank", "4.99", "7,640", "2078,640"},  // the explorers have gone home
    {"firstRecharge", "spin_pay1_2", "2", "2015,350;2078,240"},
    {"buffDropPack", "collection_booster_pack", "", "2015,700;2075,150;2078,500"},
    {"heroSale", "4.99", "30", "1820,3;2110,1"},
    {"starPack", "order_event_pack2_3.99", "101:7,0", "2115,3;2110,2"},
    {"dayPack", "essence_gift_pack1_4.99", "40", "2075,380;2130,1;2015,800"},
    {"trial", "value_pack_1", "activity_test_82_1/0", "2075,588;1740,1;1910,3",
     "2075,588;1740,1;1910,3;2075,60;2015,300;2114,1;2078,60;2080,3;20001,1"},
    {"gems", "4.99", "4.99", "2075,320;2015,200"},
    {"petPack", "event_surprise_pack_5.99", "PetPayOne/7", "2078,300;12016,1;12015,1"},
    {"landTiliBag", "stamina_pack_2", "7,1", "2079,350"},
    {"landSell", "9.99", "7,701,6", "2079,400;2075,450;2015,300"},
    {"islandShip", "event_island_luxury_package_14.99", "301", "2075,1000;2015,700;-3,5"},
    {"ingredients", "quick_production_package2_1.99", "1", "-3,75;2015,300"},
    {"extraWorker", "event_surprise_pack_5.99", "", "-9,7"},
    {"jumpCdPay", "event_surprise_pack_5.99", "7,2", "-8,7"},
    {"growthFund", "order_event_pack2_3.99", "", "-7,1", "2078,1350"},
    {"island", "4.99", "25", "-6,1", "2075,320"},
    {"statueGifts", "immediately_complete_the_package4_12.99", "800", "-5,1", "2075,910"},
    {"eventPass", "4.99", "46,4.99", "-4,1"},
    {"zooStarter", "4.99", "", "2075,400;-3,3"},
    {"zooAnimals", "9.99", "4416", "2075,300;-3,3"},
    {"zooIsland", "9.99", "100", "-6,1", "2075,700"},
    {"seasonPass", "4.99", "", "-4,1"},
    {"monthlyPass", "9.99", "", "-4,1"},
};

namespace {
class BuyAllTest : public OfferTest {
protected:
    // Stamina is set high and saved, at home and on the island, so that the differences News
    // reports come from purchases alone. The pets are opened because some products bring things
    // for them.
    void SetUp() override {
        OfferTest::SetUp();
        player().tiLi = 30000;  // none comes back by itself
        GameData::Instance().playInfo.Save();
        IsolaDataCtl::Instance().isolaStateInfo->tiLiNum = 30000;
        IsolaDataCtl::Instance().SaveIsolaStateInfo();
        PetSystemCtl::Instance().OpenPetSystem();
        DrawChests();
    }
    // What the free ones of a trial hold is chance.
    static void DrawChests() { Store::SetText("activity_test_82_1_drawn", "60,60"); }
    static Ledger All() {
        Ledger owned = Owned();
        // Sets the entry rather than adding to it, so a number given here replaces what Owned has
        // said about the same item.
        auto count = [&](int item, int64_t number) { owned[ToText(item)] = int(number); };
        count(1955, player().nengLiang);
        const IsolaStateInfo& island = *IsolaDataCtl::Instance().isolaStateInfo;
        // Island stamina lies in two fields, and only their sum shows a purchase whichever of them
        // it went to.
        count(2079, island.tiLiNum + island.extendTili);
        // Whole days only; the division drops what is left of a day.
        count(kWorkerDays, player().extraWorkerTime / 86400);
        int64_t withoutVideos = JumpCdPayDataCtl::Instance().End(true);
        // Half a day is added to round to the nearest day, as some seconds have passed since the
        // purchase: 604790 left gives 647990 / 86400 = 7, where plain division would give 6. An
        // end of 0 means there is none.
        count(kDaysWithoutVideos, withoutVideos ? (withoutVideos - Clock::Now() + 43200) / 86400 : 0);
        count(kFund, Store::Int("isBuyGrowthFund"));
        count(kIslands, int(player().buyLandType.size()));
        count(kStatues, std::ranges::count_if(StatueGifts::Instance().Tracks(), [](const auto& track) { return track->isbuy; }));
        // Each owed pass is counted by its semicolon.
        count(kPasses, int(std::ranges::count(Store::Text("owedPasses"), ';')));
        const PetSystemData& pets = *PetSystemCtl::Instance().data;
        count(12001, pets.buffactivitynum);
        count(12002, pets.uplevelnum);
        count(12016, pets.wannnengka);
        for (int pack : pets.packs)
            ++owned[ToText(pack)];
        // Of the bag only the total is kept, so a row can say how many things come but not which.
        for (const auto& [item, number] : GameData::Instance().bagDic)
            owned[ToText(kInBag)] += number;
        // What waits in mainSceneItems counts as in the bag, so it makes no difference which of
        // the two a product goes to.
        owned[ToText(kInBag)] += int(RoleData::Instance().mainSceneItems.size());
        return owned;
    }
    // What has come since this was asked last
    Ledger News() {
        // The exchange stores the new count and hands back the old one, so asking also moves the
        // baseline: 100 that became 220 is reported as 120, and as nothing the next time.
        // Unchanged items are left out, which makes "nothing came" an empty ledger.
        Ledger now = All(), news;
        for (const auto& [item, count] : now)
            if (int more = count - std::exchange(m_known[item], count))
                news[item] = more;
        return news;
    }
    static Ledger Read(const char* goods) {
        Ledger read;
        // Adds up, since an item may stand twice in one text: the second payment of the trial has
        // 2075 with 588 and with 60, which makes 648.
        for (const auto& [item, count] : Rewards::Read(goods))
            read[ToText(item)] += count;
        return read;
    }
    // As after a kill: the store tells once more what it has sold, and the server is asked again.
    void Restart() {
        Enter();
        Hooks::gameReady();
        // Comes last, so that what the start has asked the server is answered before anything is
        // counted.
        store.Settle();
    }
    TestStore store;

private:
    // Empty at the start of each test, so the first News reports all that is owned; the tests call
    // it once before buying and drop the result.
    Ledger m_known;
};
}

TEST_F(BuyAllTest, EachProductComesOnceUnderEveryAnswerOfTheStore) {
    const Ledger kNothing;
    int orders = 0;
    for (const Product& sold : kProducts) {
        SCOPED_TRACE(std::string(sold.offer) + " " + sold.price);
        auto buy = [&] { Purchases::Buy(sold.price, sold.offer, sold.data); };
        // Moves the baseline, so that only what this product brings is seen below.
        News();
        buy();
        store.Cancel();
        Restart();
        EXPECT_EQ(News(), kNothing) << "cancelled";

        // Kept in a variable because the same order is paid twice below.
        std::string order = "order" + ToText(++orders);
        buy();
        // The server fails once, so the first check of the receipt gets no answer and the goods
        // must wait for the restart.
        store.server.Break("v1/account/add", {.status = 500, .times = 1});
        store.Pay(order, "p", sold.price);
        EXPECT_EQ(News(), kNothing) << "nobody has checked the receipt";
        Restart();
        EXPECT_EQ(News(), Read(sold.goods)) << "killed after the payment";
        // The same order again, as a store may repeat itself: it has been delivered and must bring
        // nothing.
        store.Pay(order, "p", sold.price);
        Restart();
        EXPECT_EQ(News(), kNothing) << "answered twice";

        buy();
        // Restarted with no answer at all: the purchase stays open and nothing may come yet.
        Restart();
        EXPECT_EQ(News(), kNothing) << "silent";
        // A new order, answered only after the restart, so the offer and its data must have
        // outlasted it.
        store.Pay("order" + ToText(++orders), "p", sold.price);
        Restart();
        // This is the second payment that succeeds, so a product that can be had only once brings
        // its replacement: growthFund gives 2078,1350 now and not the fund.
        EXPECT_EQ(News(), Read(sold.again ? sold.again : sold.goods)) << "paid before the kill, answered after it";
    }
}

// What a newer game has sold, or an older one before an update took a row away.
static const std::pair<const char*, const char*> kUnknown[] = {
    {"boostPack", "23:7,1"}, {"boostPack", "22:7,9"}, {"boostPack", "22"}, {"fastBuy", "7:2"}, {"supervaluePay", "7,2075,588;999999,1"},
    {"endlessPay", "7/30,999999,1"}, {"endlessPayPet", "7/30,2075,-80"}, {"threeChoseOne", "7,3,0"}, {"threeChoseOne", "7,1,3"},
    {"magnet", "MoonScene"}, {"firstImpulse", "5"}, {"finishNow", "863@0/0/0,99"}, {"lockYunPay", "9"}, {"orderExtra", "7,3"},
    {"orderSpeedPack", "5"}, {"dressPack", "7,19.99"}, {"tiliBag", "7,4"}, {"freeTiliBag", "7,4"}, {"tiliBank", "7,more"},
    {"explorBank", "7,-640"}, {"firstRecharge", "5"}, {"heroSale", "15"}, {"starPack", "104:7,0"}, {"starPack", "103:7,999999"},
    {"dayPack", "999"}, {"trial", "activity_test_1/0"}, {"trial", "activity_test_82_1/3"}, {"gems", "5.49"}, {"petPack", "PetPayNine/7"},
    {"landTiliBag", "7,3"}, {"landSell", "7,701,99"}, {"ingredients", "3"}, {"jumpCdPay", "7,99"}, {"island", "8"}, {"island", "99"},
    {"statueGifts", "870"}, {"eventPass", "9999,4.99"}, {"eventPass", "46"}, {"zooAnimals", "999999"}, {"zooIsland", "102"},
};

TEST_F(BuyAllTest, WhatThisVersionDoesntKnowComesInGems) {
    RecordProperty("throws", "meant");
    int orders = 0;
    for (const auto& [offer, data] : kUnknown) {
        SCOPED_TRACE(std::string(offer) + " " + data);
        News();
        // The price is the same for all rows, so each must bring what 4.99 is worth, 320 of item
        // 2075, whatever the offer was.
        Purchases::Buy("4.99", offer, data);
        store.Pay("order" + ToText(++orders));
        EXPECT_EQ(News(), Read("2075,320"));
        // The replacement, too, must not be delivered again after a restart.
        Restart();
        EXPECT_EQ(News(), Ledger());
    }
}

// The server knows what somebody has paid for, and tells it before they see their new map.
TEST_F(BuyAllTest, WhoBeginsAnewHasAllThatWasPaid) {
    // Wipes the local game, signs in and runs the start up to the map. Signing in comes before
    // gameReady, so that the server is asked about this account.
    auto begin = [](const char* who) {
        GameData::Instance().ClearData();
        Scene::Load("LoadingScene");
        Frames(3);
        TestStore::SignIn(who);
        CloudNotes::GoOnFrom("", 0, false);  // no other story is theirs
        CommondInfo::isLoginFoundOpen = true;
        DrawChests();
        Hooks::gameReady();
        TestStore::Settle();
        // The flag stands only until the first answers are in, and is taken back before the map is
        // entered.
        CommondInfo::isLoginFoundOpen = false;
        Enter();
        Frames(60);  // what was heard before there was a map is asked for again
        TestStore::Settle();
        PetSystemCtl::Instance().OpenPetSystem();
        return All();
    };
    // What a new player owns before any purchase; the goods of all payments are added to it below.
    Ledger wanted = begin("anna");
    int orders = 0;
    // Each product is paid twice under different orders, and the second time counts as its
    // replacement where it has one.
    for (const Product& sold : kProducts)
        for (const char* goods : {sold.goods, sold.again ? sold.again : sold.goods}) {
            Purchases::Buy(sold.price, sold.offer, sold.data);
            store.Pay("order" + ToText(++orders), "p", sold.price);
            for (const auto& [item, count] : Read(goods))
                wanted[item] += count;
        }
    // The same name as before, so that the server finds the purchases made above.
    Ledger got = begin("anna");
    for (Ledger* ledger : {&wanted, &got})  // before there are islands, their stamina may come as that of home
        (*ledger)["2078"] += std::exchange((*ledger)["2079"], 0);
    EXPECT_EQ(got, wanted);
}

TEST_F(BuyAllTest, WhatComesLateShowsInTheCounters) {
    int orders = 0;
    for (const Product& sold : kProducts) {
        SCOPED_TRACE(std::string(sold.offer) + " " + sold.price);
        auto hidden = [] {
            // The difference between what the player has and what the counters show, for the four
            // currencies.
            const PlayInfo &real = player(), &shown = GameData::Instance().UIInfo;
            return std::vector{real.gold - shown.gold, real.zuanShi - shown.zuanShi, real.tiLi - shown.tiLi, real.nengLiang - shown.nengLiang};
        };
        // Compared with the state before and not with zero, so that a difference left from earlier
        // isn't blamed on this product.
        auto before = hidden();
        Purchases::Buy(sold.price, sold.offer, sold.data);
        store.Pay("late" + ToText(++orders), "p", sold.price);
        Play(1);
        // One purchase can bring several parcels in a row, so they are closed until no more
        // appear.
        while (auto parcel = Scene::Find("NewGetRewardDlg")) {
            parcel->Send("ClickCloseEvent");
            Play(2);
        }
        Play(3);
        EXPECT_EQ(hidden(), before);
    }
}

namespace {
// As the game registers them, before any test adds goods of its own
class AllGoods : public testing::TestWithParam<std::vector<std::string>> {};
}

TEST_P(AllGoods, AreBoughtHere) {
    // The name is a std::string, so it is compared with the offers by its text and not by pointer.
    // The check goes one way: each registered name needs a row.
    for (const std::string& goods : GetParam())
        EXPECT_TRUE(std::ranges::count(kProducts, goods, &Product::offer)) << goods;
}
// The whole list is a single parameter, so this makes one test that goes through all names.
INSTANTIATE_TEST_SUITE_P(Game, AllGoods, testing::Values(Purchases::AllGoods()));
