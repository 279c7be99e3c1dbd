/*
 * Checks the mystery shop and the market where coins earned with videos are swapped for goods. The
 * tests set the player, the clock or the drawn goods directly, press the buttons of the dialogs,
 * and compare purse and possessions with what the good promised. The goods live in singletons and
 * are drawn on demand: a test calls IsOpen, FreshShopData or opens the dialog before it relies on
 * them. Time moves by Clock::Shift, which brings new goods once a period is over.
 */
#include <set>

#include "VideoTest.h"
#include "engine/core/Strings.h"
#include "engine/draw/Window.h"
#include "game/core/ItemIds.h"
#include "game/core/Tables.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/life/producers/StatueModel.h"
#include "game/shop/goods/FreeExchangeModel.h"
#include "game/shop/goods/MySteryShopDlg.h"
#include "game/shop/goods/freeExchange.h"
#include "game/ui/CostDiamond.h"
#include "game/ui/FreshConfigDlg.h"

namespace {
// The mystery shop and the swap market, each with goods that were drawn
class MarketsTest : public VideoTest {
protected:
    void SetUp() override {
        VideoTest::SetUp();
        player().playerLevel = 9;
        player().gold = player().zuanShi = 5000;
        // Worked out from the level, so it has to follow the change of playerLevel. The save after
        // it lets Enter find the same player.
        player().UpdateOpenFunList();
        GameData::Instance().playInfo.Save();
    }
    // A fingerprint of the stall: product 26 if bought and 24 if not give "26! 24 ". Equal texts
    // mean the same goods in the same order with the same ones sold.
    static std::string Goods() {
        std::string goods;
        for (const auto& good : MySteryShop::Instance().data->mySteryShopItemInfos)
            goods += ToText(good->productid) + (good->isbuy ? "! " : " ");
        return goods;
    }
    static void Press(const std::string& path) {
        // Gives a dialog time to open. The button is then clicked directly, so it doesn't matter
        // whether a finger could reach it.
        Frames(40);
        Scene::Find("Canvas/" + path)->Get<Button>()->Click();
    }
};
}

TEST_F(MarketsTest, MysteriesStayAsTheyWereDrawn) {
    auto& shop = MySteryShop::Instance();
    ASSERT_TRUE(shop.IsOpen());
    EXPECT_EQ(shop.data->mySteryShopItemInfos.size(), 10u);
    KeyedTable rows("mySteryShopInfos", &MySteryShopInfo::productid, "mysteryshopdata");
    std::set<int> products;
    for (const auto& good : shop.data->mySteryShopItemInfos) {
        SCOPED_TRACE(good->productid);
        // Comparing two truths with != holds when exactly one of them is true, so a good with both
        // prices or with none fails.
        EXPECT_TRUE((good->buycoin > 0) != (good->buydiamond > 0)) << "one currency each";
        EXPECT_TRUE(products.insert(good->productid).second) << "twice";
        const auto row = rows.Find(good->productid);
        const int full = good->buycoin > 0 ? row->needcoin : row->needdiamond;
        // Adding 99 before the division rounds up: 25 coins at a discount of 30 are 1750 / 100,
        // and (1750 + 99) / 100 gives 18 and not 17.
        EXPECT_EQ(good->buycoin + good->buydiamond, (full * (100 - good->discount) + 99) / 100) << "as its tag says";
    }
    std::string goods = Goods();
    auto first = shop.data->mySteryShopItemInfos[0];
    DialogManager::Open("MysteryShpDlg");
    int coins = player().gold, gems = player().zuanShi;
    auto before = Owned();
    Press("MysteryShpDlg/view/list/good(Copy)/buyBtn");
    // Not each good asks for confirmation, and which one lies first depends on the draw, so both
    // ways have to work.
    if (auto question = Scene::Find<CostDiamond>()) {
        // New goods come while one thinks: the price that was tapped counts.
        shop.FreshShopData();
        goods = Goods();
        // Two clicks, but the sums below allow for only one purchase.
        question->ClickBuyBtn();
        question->ClickBuyBtn();
    }
    EXPECT_EQ(player().gold, coins - first->buycoin);
    EXPECT_EQ(player().zuanShi, gems - first->buydiamond);
    EXPECT_EQ(Owned()[ToText(first->itemId)], before[ToText(first->itemId)] + first->itemnum);
    goods = Goods();
    Enter();
    EXPECT_TRUE(shop.IsOpen());
    EXPECT_EQ(Goods(), goods) << "after a restart";
    // Ten seconds before three hours are over the goods are still the same. The other ten complete
    // the period, and IsOpen draws new ones.
    Clock::Shift(3 * 3600 - 10);
    EXPECT_TRUE(shop.IsOpen());
    EXPECT_EQ(Goods(), goods);
    Clock::Shift(10);
    EXPECT_TRUE(shop.IsOpen());
    EXPECT_NE(Goods(), goods);

    // Exactly the price of new goods, so the purse must end at 0.
    player().zuanShi = 30;
    DialogManager::Open("MysteryShpDlg");
    goods = Goods();
    Press("MysteryShpDlg/view/freshBtn");
    Scene::Find<FreshConfigDlg>()->ClickFreshBtn();
    EXPECT_EQ(player().zuanShi, 0);
    EXPECT_NE(Goods(), goods);
}

TEST_F(MarketsTest, WhatAFriendNeededIsSoldOutWhenTheyAreHere) {
    constexpr int kForTheSecond = 26;
    player().roleLevel = 1;
    MySteryShop& shop = MySteryShop::Instance();
    shop.IsOpen();
    // Put in by hand, since the draw may not bring this product at all.
    shop.data->mySteryShopItemInfos[0]->productid = kForTheSecond;
    for (bool isHere : {false, true}) {
        // The bool adds 0 in the first pass and 1 in the second, so the friend arrives in between.
        // IsOpen then marks the good as bought.
        player().roleLevel += isHere;
        shop.IsOpen();
        EXPECT_EQ(shop.data->mySteryShopItemInfos[0]->isbuy, isHere);
    }
}

TEST_F(MarketsTest, AGemChestCountsForTheWeekWhereverItIsBought) {
    constexpr int kBuyGemChest = 2;
    int bought = 0;
    Living here;
    // The callback changes a local variable, so it is bound to an object that ends with the test.
    Hooks::weeklyTask.Add(&here, [&](int task, int num) { bought += task == kBuyGemChest ? num : 0; });
    MySteryShop::Instance().IsOpen();
    auto& good = *MySteryShop::Instance().data->mySteryShopItemInfos[0];
    // Changed in place and before the dialog opens, so that the stall shows a gem chest for 10
    // coins whatever was drawn.
    good.itemId = 2130, good.buycoin = 10, good.buydiamond = 0;
    DialogManager::Open("MysteryShpDlg");
    Press("MysteryShpDlg/view/list/good(Copy)/buyBtn");
    EXPECT_EQ(bought, 1);
}

// Also while one looks on, as when a tablet's window changes
TEST_F(MarketsTest, OnAHighScreenAStallIsHigherAndItsGoodsStayOnTheirShelves) {
    player().playerLevel = 20;
    DialogManager::Open("MysteryShpDlg");
    Frames(5);
    auto shelves = Scene::Find("MysteryShpDlg/view/shelves");
    auto list = Scene::Find("MysteryShpDlg/view/list");
    // How high the last good stands, as a part of the stall, and how large it is
    auto last = [&] {
        const Object* good = list->ChildAt(list->ChildCount() - 1);
        const Vec2 foot = shelves->ToLocal(good->Find("shade")->Position());
        return std::pair(foot.y / shelves->Size().y, good->Find("icon")->Size().y);
    };
    const float high = shelves->Size().y;
    const auto usual = last();
    // First a screen of 4:3, where stall and goods must grow, then the usual width again, where
    // they must return to their old size.
    for (int width : {1000, 1334}) {
        SCOPED_TRACE(width);
        Window::Resize(width, 750);
        Frames(5);
        EXPECT_EQ(list->ChildCount(), 11) << "the model and ten goods";
        EXPECT_NEAR(last().first, usual.first, 0.01f);
        EXPECT_EQ(last().second > usual.second, width == 1000);
        EXPECT_EQ(shelves->Size().y > high + 200, width == 1000);
    }
}

TEST_F(MarketsTest, ThereAreAlwaysTenMysteries) {
    for (int level = 8; level <= 60; ++level) {
        player().playerLevel = level;
        // Runs through 0 to 8 friends while the level rises: level 8 has 8, level 9 has none,
        // level 60 has 6. The pool of fitting goods must yield ten for each of these.
        player().roleLevel = level % 9;
        MySteryShop::Instance().FreshShopData();
        EXPECT_EQ(MySteryShop::Instance().data->mySteryShopItemInfos.size(), 10u) << level;
    }
}

TEST_F(MarketsTest, MysteriesAreOfUse) {
    constexpr int kCalf = 23, kChick = 24, kMonumentBox = 25;
    player().playerLevel = 20;
    StatueModel::Instance().GetStateInfoByType("390")->state = StatueStateInfo::CREATECOMPLETE;
    KeyedTable rows("mySteryShopInfos", &MySteryShopInfo::productid, "mysteryshopdata");
    for (int product : {kCalf, kChick, kMonumentBox})
        EXPECT_TRUE(rows.Find(product)->FitsPlayer()) << product;
    // Four waiting cows make another calf useless, while the chick, which belongs to another shed,
    // still fits.
    LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId(ItemIds::cowShed)->leftItemNum = 4;
    EXPECT_FALSE(rows.Find(kCalf)->FitsPlayer()) << "four cows wait for a stall";
    EXPECT_TRUE(rows.Find(kChick)->FitsPlayer());
    // With all statues there and all their stars reached, nothing is left that the box could be
    // good for.
    player().diaoXiangList = GameData::statueIds;
    for (const std::string& id : GameData::statueIds)
        StatueModel::Instance().GetStateInfoByType(id)->curStar = StatueStateInfo::kMostStars;
    EXPECT_FALSE(rows.Find(kMonumentBox)->FitsPlayer());
}

TEST_F(MarketsTest, NobodyPaysForMysteriesThatComeInAMinute) {
    MySteryShop::Instance().IsOpen();
    DialogManager::Open("MysteryShpDlg");
    Press("MysteryShpDlg/view/freshBtn");
    ASSERT_TRUE(Scene::Find("FreshConfigDlg"));
    // Leaves ten minutes of the goods' stay. The open question must close by itself, and the
    // button that led to it must no longer react.
    Clock::Shift(MySteryShop::kStay - 600);
    Frames(120);
    EXPECT_FALSE(Scene::Find("FreshConfigDlg"));
    EXPECT_FALSE(Scene::Find("MysteryShpDlg/view/freshBtn")->Get<Button>()->Interactive());
}

TEST_F(MarketsTest, FilmCoinsBuyWhatIsThere) {
    auto& market = FreeExchangeModel::Instance();
    DialogManager::Call("OpenFreeExchange");
    Frames(40);
    auto offers = market.m_freeStateInfo->m_freeExchangeList;
    ASSERT_EQ(offers.size(), 6u);
    Press("freeExchange/view/list/offer(Copy)/btn");
    EXPECT_FALSE(offers[0]->isBuy) << "without coins";
    Clock::Shift(3600);
    Scene::Find<freeExchange>()->ClickWatchAdBtn();
    WatchToTheEnd();
    EXPECT_EQ(market.m_freeStateInfo->coinNum, 10);
    // Reads the number on display, which lags behind coinNum while the coins fly.
    auto shown = [] { return Scene::Find("freeExchange/view/adCoin/text")->Get<Label>()->GetText(); };
    EXPECT_LT(ToInt(shown()), 10) << "they are on their way";
    Frames(120);
    EXPECT_EQ(shown(), "10");
    EXPECT_FALSE(market.CanWatch());
    EXPECT_EQ(market.NextVideo(), market.m_freeStateInfo->changeTime + FreeExchangeModel::kPeriod) << "with new things to swap";
    // Exactly the price, so that a balance of 0 proves it was taken once and in full.
    market.m_freeStateInfo->coinNum = offers[0]->needHuobi;
    auto before = Owned();
    Press("freeExchange/view/list/offer(Copy)/btn");
    EXPECT_EQ(Scene::Find("Canvas/freeExchange/view/list/offer(Copy)/btn"), nullptr) << "there is one of each";
    EXPECT_EQ(market.m_freeStateInfo->coinNum, 0);
    std::string item = ToText(offers[0]->itemID);
    EXPECT_EQ(Owned()[item], before[item] + offers[0]->itemNum);

    // The periods keep their beat while nobody looks.
    int64_t began = market.m_freeStateInfo->changeTime;
    Clock::Shift(15 * 3600);
    EXPECT_TRUE(market.FreshList());
    // 15 hours later the start of the period has moved on by whole periods, not to the moment when
    // somebody looked. The second FreshList finds nothing left to renew.
    EXPECT_EQ((market.m_freeStateInfo->changeTime - began) % FreeExchangeModel::kPeriod, 0);
    EXPECT_TRUE(market.CanWatch());
    EXPECT_FALSE(market.FreshList());
    Frames(60);
    Scene::Find<freeExchange>()->ClickWatchAdBtn();
    WatchToTheEnd();
    market.m_freeStateInfo->coinNum = market.m_freeStateInfo->m_freeExchangeList[0]->needHuobi;
    // Clicked without Press, whose 40 frames would give the coins time to arrive. Those still
    // flying must not be added to a display that has to end at 0.
    Scene::Find("Canvas/freeExchange/view/list/offer(Copy)/btn")->Get<Button>()->Click();
    EXPECT_EQ(market.m_freeStateInfo->coinNum, 0);
    EXPECT_EQ(shown(), "0") << "spent while they were on their way";
}
