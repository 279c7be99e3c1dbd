/*
 * Buys in the zoo's shop and follows the wares to the airships that bring them. The fixture gives
 * the zoo a level, leaves, coins and gems and opens the panel; the tests then click wares and read
 * the purses and the cargo in _airList. Wares are found only on the page that is shown, so a test
 * turns the page before it looks for one. Several tests restart the game or shift the clock
 * between two purchases, to see that limits last exactly as long as the goods do.
 */
#include "ZooVisit.h"

#include <set>

#include "engine/draw/View.h"
#include "engine/input/Input.h"
#include "game/core/Deliveries.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/shop/goods/BuyCaiLiaoItem.h"
#include "game/shop/goods/GoodsShop.h"
#include "game/ui/CostDiamond.h"
#include "tests/game/play/Readable.h"

namespace {
// Somebody whose zoo has a shop.
class ZooShopTest : public ZooVisit {
protected:
    void SetUp() override {
        ZooVisit::SetUp();
        Settle();
        Zoo()._level = 5;
        Zoo()._greenGold = Zoo()._blueGold = Zoo()._yellowGold = 30;
        PlayInfo& player = *GameData::Instance().playInfo;
        // The coins and gems on display are set along with those really owned, so both start from
        // the same 1000.
        player.gold = player.zuanShi = GameData::Instance().UIInfo.gold = GameData::Instance().UIInfo.zuanShi = 1000;
        Open();
    }
    static void Open() {
        DialogManager::Call("ZooShopPanel");
        Frames(40);
    }
    static GoodsShop& Shop() { return *Scene::Find<GoodsShop>(); }
    // Finds a ware on the page that is shown, and gives null for one on another page. The tests
    // use the result unasked, so they must turn to the right page first.
    static BuyCaiLiaoItem* Ware(const std::string& itemId) {
        for (auto* ware : Scene::FindAll<BuyCaiLiaoItem>())
            if (ware->Owner().Shown() && ware->Sells(itemId))
                return ware;
        return nullptr;
    }
    // Counts single things over all airships, so it doesn't matter how purchases are spread among
    // them.
    static int OnTheWay(int itemId) {
        int count = 0;
        for (const auto& [key, cargo] : Zoo()._airList)
            count += int(std::ranges::count(cargo, itemId));
        return count;
    }
};
}

TEST_F(ZooShopTest, WhatIsBoughtIsPaidOnceAndComesOnce) {
    Ware("3200")->ClickBuyBtn();
    Ware("3200")->ClickBuyBtn();
    // One free chest brings two things. The second click adds none, or there would be 4.
    EXPECT_EQ(OnTheWay(3200), 2) << "a free chest, once";
    Ware("3170")->ClickBuyBtn();
    auto question = Scene::Find<CostDiamond>();
    question->ClickBuyBtn();
    // The question is answered twice but paid once: 1000 gems less 10 are 990.
    question->ClickBuyBtn();
    Frames(30);
    EXPECT_EQ(GameData::Instance().playInfo->zuanShi, 990);
    Shop().ChangePage(3);
    Frames(2);
    // 30 leaves go to 15 and then to 0, and the third click brings nothing.
    for (int i = 0; i < 3; ++i)
        Ware("3210")->ClickBuyBtn();
    EXPECT_EQ(Zoo()._greenGold, 0) << "two for 15 each, then it is sold out";

    Enter();  // killed before the airship has left the shop
    EXPECT_EQ(OnTheWay(3200), 2);
    EXPECT_EQ(OnTheWay(3170), 1);
    EXPECT_EQ(OnTheWay(3210), 2);
    Open();
    Shop().ChangePage(2);
    Frames(2);
    // The free chest was taken before the restart, so this click must leave the count at 2.
    Ware("3200")->ClickBuyBtn();
    EXPECT_EQ(OnTheWay(3200), 2);
    Ware("3170")->ClickBuyBtn();
    Scene::Find<CostDiamond>()->ClickBuyBtn();
    Frames(60);
    Shop().CloseAction();
    Frames(120);
    EXPECT_EQ(OnTheWay(3170), 2);
    // The five things bought before the restart share one airship; the one bought after it comes
    // with a second.
    EXPECT_EQ(Zoo()._airList.Count(), 2u) << "an airship for each visit";
}

TEST_F(ZooShopTest, WhatIsSoldIsExplained) {
    struct Ware { const char* itemId; const char* dialog; };
    for (auto [itemId, dialog] : {Ware{"3170", "ZooBoxListPanel"}, Ware{"3230", "ZooBoxListPanel"}, Ware{"3410", "StatueDialog"},
                                  Ware{"3450", "StatueDialog"}, Ware{"2081", "DialogDec"}, Ware{"2084", "DialogDec"}}) {
        Shop().ClickDescPage(GameModelManager::Instance().GetItemInfoById(itemId), nullptr);
        Frames(30);
        ASSERT_TRUE(Scene::Find(dialog)) << itemId;
        // The dialog is removed before the next ware is asked about, since several wares open the
        // same one and an old one would pass for the new.
        Scene::Find(dialog)->Destroy();
        Frames(2);
    }
}

TEST_F(ZooShopTest, TheDirectorLooksAtWhatIsTouched) {
    auto keeper = Scene::Find("ZooShopPanel/view/keeper");
    Input::Press(0, View::ToScreen(Scene::Find("ZooShopPanel/view/tabs/row/tab3")->Position()));
    Frames(2);
    Input::Release(0);
    Frames(20);
    // The keeper turns towards the touched tab, and is back at exactly 0 once the touch is long
    // over.
    EXPECT_GT(keeper->LocalRotation(), 3);
    Frames(150);
    EXPECT_EQ(keeper->LocalRotation(), 0);
}

TEST_F(ZooShopTest, ADecorationTellsHowManyOneHas) {
    // The next to last set of goods is what page 3 shows. It is replaced before the page is
    // turned, with 5281 as its only ware and none of it bought.
    Zoo()._shopGoods[Zoo()._shopGoods.size() - 2] = {};
    Zoo()._shopGoods[Zoo()._shopGoods.size() - 2][5281] = 0;
    Zoo()._decorateList[5281] = 1;
    // One in store and two on the way make the 3 that the dialog tells. The 3210 between them
    // mustn't be counted.
    Zoo()._airList["1,2,0$5%0"] = {5281, 3210, 5281};
    Shop().ChangePage(3);
    Frames(2);
    Ware("5281")->ClickDescBtn();
    Frames(30);
    EXPECT_NE(Scene::Find("DialogDec")->At<Label>("view/desc").GetText().find("You have: 3"), std::string::npos);
    LooksRight(*Scene::Find("DialogDec"));
    TakePicture("zoodecoration");
}

TEST_F(ZooShopTest, LeavesMustSuffice) {
    // One leaf less than the price of 15.
    Zoo()._greenGold = 14;
    Shop().ChangePage(3);
    Frames(2);
    Ware("3210")->ClickBuyBtn();
    EXPECT_EQ(Zoo()._greenGold, 14);
    EXPECT_EQ(OnTheWay(3210), 0);
}

TEST_F(ZooShopTest, WhatIsOfNoUseInTheZooGoesHome) {
    // The last set of goods is what page 4 shows.
    Zoo()._shopGoods.back().Clear();
    Zoo()._shopGoods.back()[2011] = 0;
    Shop().ChangePage(4);
    Frames(2);
    Ware("2011")->ClickBuyBtn();
    Ware("2011")->ClickBuyBtn();
    Frames(60);
    Shop().CloseAction();
    Frames(120);
    // Nothing of it is left for the zoo; it must turn up among the deliveries of the main map
    // instead.
    EXPECT_EQ(OnTheWay(2011), 0);
    int home = 0;
    for (const auto& plane : Deliveries::Main().List())
        home += int(std::ranges::count(plane->itemList, "2011"));
    EXPECT_EQ(home, 2) << "a pair; coins for a second one are missing";
}

TEST_F(ZooShopTest, WhatIsSoldOutIsSoldOutAfterAStartToo) {
    auto limits = [] {
        std::vector<int> limits;
        for (int animal = 0; animal < 30; ++animal)
            limits.push_back(Zoo().GetLimit(animal));
        return limits;
    };
    // The limits of thirty animals are compared as a whole, so a single one that changes with the
    // restart is noticed.
    const auto before = limits();
    Enter();
    EXPECT_EQ(limits(), before);
    Zoo().DrawGoods();
    EXPECT_NE(limits(), before) << "with new goods they are drawn anew";
}

TEST_F(ZooShopTest, ItSellsOnlyKindsThatTheZooHasReached) {
    const auto& levels = GameModelManager::Instance().ZooLevelInfo();
    std::set<int> reached;
    // The zoo's own level counts too, so at _level 5 the rows 0 to 5 give the kinds.
    for (int level = 0; level <= Zoo()._level; ++level)
        reached.insert(levels[size_t(level)]->unlock);
    // One draw shows only a few wares, so thirty are looked through.
    for (int day = 0; day < 30; ++day) {
        Zoo().DrawGoods();
        for (const auto& [itemId, bought] : Zoo()._shopGoods.front())
            EXPECT_TRUE(reached.contains(GameModelManager::Instance().ZooZooInfo().Get(itemId)->type)) << itemId;
    }
}

TEST_F(ZooShopTest, NewGoodsComeWhileOneLooksOn) {
    Ware("3200")->ClickBuyBtn();
    Clock::Shift(ShopStateInfo::kPeriod);
    // The panel stays open here, so the shop itself has to notice that the period is over.
    Frames(90);
    EXPECT_EQ(Zoo()._freeRewardReceive, 0);
    Ware("3200")->ClickBuyBtn();
    // Two from the old goods and two from the new ones.
    EXPECT_EQ(OnTheWay(3200), 4);
}

TEST_F(ZooShopTest, WhoeverPaysForNewGoodsAtHomeHasSomeHereTooAndALookBringsNone) {
    Ware("3200")->ClickBuyBtn();
    // New goods in the shop at home free the chest in the zoo's shop as well.
    ShopModel::Instance().ResetFreshTime();
    EXPECT_EQ(Zoo()._freeRewardReceive, 0) << "with another free chest";
    Shop().CloseAction();
    Frames(60);

    Zoo()._level = 1;  // there is no shop yet
    Zoo()._shopGoods.clear();
    Zoo()._shopLastRefreshTime = 0;
    // An hour passes, so that a period begun anew by the panel would show in curTime.
    Clock::Shift(3600);
    const int64_t began = ShopModel::Instance().shopStateInfo->curTime;
    DialogManager::Call("ZooDecoratePanel");
    Frames(40);
    EXPECT_EQ(ShopModel::Instance().shopStateInfo->curTime, began) << "or free gifts at home came again and again";
}

TEST_F(ZooShopTest, AClockThatIsPutBackKeepsNoGoodsForever) {
    constexpr int64_t kMonth = 30 * 86400;
    Clock::Shift(kMonth);
    Frames(90);
    // The chest is taken from goods that were drawn a month ahead of the clock that follows.
    Ware("3200")->ClickBuyBtn();
    Clock::Shift(-kMonth);
    Shop().CloseAction();
    Frames(60);
    Open();
    // Going back alone brings no second free chest, but one ordinary period later there are new
    // goods, and not only after the month has passed again.
    EXPECT_EQ(Zoo()._freeRewardReceive, 1);
    Clock::Shift(ShopStateInfo::kPeriod);
    Frames(90);
    EXPECT_EQ(Zoo()._freeRewardReceive, 0);
}

TEST_F(ZooShopTest, TheButtonTellsOfNewGoods) {
    auto tells = [] { return Scene::Find("ui/shopBtn/redPoint") != nullptr; };
    // The free chest is taken first, because the button would otherwise have something to tell
    // already.
    Ware("3200")->ClickBuyBtn();
    Settle(2);
    EXPECT_FALSE(tells());
    Clock::Shift(ShopStateInfo::kPeriod);
    Frames(90);
    EXPECT_TRUE(tells());
}

TEST_F(ZooShopTest, EachTabHasGoodsInEveryLanguage) {
    for (const char* language : {"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"}) {
        SCOPED_TRACE(language);
        Speak(language);
        Shop().CloseAction();
        Frames(60);
        // The panel is closed and opened again after the change, so that it is built with the
        // texts of the new language.
        Open();
        // Each pair is a page and the fewest rows it must have: 6 on page 2, 3 on page 3 and 2 on
        // page 4.
        for (auto [page, least] : {std::pair{2, 6}, {3, 3}, {4, 2}}) {
            Shop().ChangePage(page);
            Frames(10);
            EXPECT_GE(int(Shop().RowsOf(page).size()), least);
            LooksRight(Shop().Owner());
            auto list = Shop().Owner().Find("view/list");
            for (const auto* ware : Scene::FindAll<BuyCaiLiaoItem>())
                EXPECT_LE(list->ToLocal(ware->Owner().Find("left")->Position()).x, list->Size().x / 2) << "so many are left: cut off";
            TakePicture("zooshop" + ToText(page) + language);
        }
    }
    // Back to English, which other tests rely on when they look for a text such as the number one
    // has.
    Speak("en");
}
