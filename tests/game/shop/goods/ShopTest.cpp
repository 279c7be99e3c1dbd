/*
 * Buys in the shop, the gem shop and the packs and checks three things against each other: what
 * was paid, what arrived and what the screen shows. SetPurse fixes the starting amounts, OpenShop
 * turns to a page, and Ware finds the good by its item, so that most tests need no positions.
 * Purchases with real money go through TestStore, which can cancel, repeat or delay an answer.
 * Several tests change shared singletons or tables, and these have to be put back or set again
 * before the next check.
 */
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Window.h"
#include "engine/widgets/Toggle.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/ProductInfo.h"
#include "game/core/rows/ShopInfo.h"
#include "game/core/rows/ShopRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/Pickups.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/life/producers/StatueModel.h"
#include "game/net/NetManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/BuyCaiLiaoItem.h"
#include "game/shop/goods/DayPack.h"
#include "game/shop/goods/DialogShop.h"
#include "game/shop/goods/GoldBuyDlg.h"
#include "game/shop/goods/ShopModel.h"
#include "game/shop/goods/StallCat.h"
#include "game/shop/passes/Season.h"
#include "game/ui/CostDiamond.h"
#include "game/ui/FreshConfigDlg.h"
#include "game/ui/PayButton.h"
#include "game/ui/RewardCell.h"
#include "tests/game/net/TestStore.h"
#include "tests/game/play/MapTest.h"

namespace {
// A player who has been to some lands, before the open shop.
class ShopTest : public MapTest, public Living {
protected:
    void SetUp() override {
        MapTest::SetUp();
        player().playerLevel = 8;
        player().openFunList = {PlayInfo::Shop, PlayInfo::TiLiShop};
        SetPurse(1000, 1000);
        Hooks::showTip.Add(this, [this](int text) { tip = text; });
        // Only the tasks for buying leave a letter, "d" for the day and "w" for the week. A
        // purchase that counts once for both gives "dw", and one that counted twice would give a
        // longer text.
        Hooks::dailyTask.Add(this, [this](int id, int) { tasks += id == 3 ? "d" : ""; });
        Hooks::weeklyTask.Add(this, [this](int id, int) { tasks += id == 18 ? "w" : ""; });
    }
    void SetPurse(int coins, int gems) {
        // Sets the real amount and the one on display together, or the display would have to catch
        // up with the jump and disturb later comparisons.
        player().gold = GameData::Instance().UIInfo.gold = coins;
        player().zuanShi = GameData::Instance().UIInfo.zuanShi = gems;
        GameData::Instance().playInfo.Save();
    }
    static void OpenShop(int page) {
        DialogManager::Call("OpenShopDialg", page);
        Frames(40);
        // The shop may open on another page than the one asked for, as when something is free, so
        // the page is chosen again.
        Scene::Find<DialogShop>()->ChangePage(page);
    }
    // The ware that sells this
    static BuyCaiLiaoItem* Ware(const std::string& itemId) {
        // Looks only at what is shown, so a ware on another page gives null. Tests rely on that to
        // say that something isn't for sale.
        for (auto* ware : Scene::FindAll<BuyCaiLiaoItem>())
            if (ware->Owner().Shown() && ware->Sells(itemId))
                return ware;
        return nullptr;
    }
    static void Confirm() {
        auto question = Scene::Find<CostDiamond>();
        question->ClickBuyBtn();
        question->ClickBuyBtn();  // a second tap while it slides away
        Frames(30);
    }
    std::string tasks;
    int tip = 0;
};
}

TEST_F(ShopTest, EachPurchaseIsPaidOnceAndArrives) {
    // Costs are subtracted from 1000, so the -50 in the last case means a gain: 10 gems bring 1050
    // coins. An empty delivered stands for goods that don't go onto the land.
    struct Case { int page; const char* item; int coins, gems; const char *delivered, *tasks; };
    for (const Case& c : {Case{DialogShop::Materials, "1900", 20, 0, "1900", "dw"},
                          {DialogShop::Materials, "2080", 0, 6, "2080", "dw"},
                          {DialogShop::Others, "1720", 0, 0, "1720", ""},
                          {DialogShop::Coins, "2016", -50, 10, "", "dw"}}) {
        SetPurse(1000, 1000);
        tasks.clear();
        OpenShop(c.page);
        auto before = Owned();
        Ware(c.item)->ClickBuyBtn();
        // Only what costs gems asks first. Free wares and those for coins are bought with the
        // first click.
        if (c.gems)
            Confirm();
        EXPECT_EQ(player().gold, 1000 - c.coins) << c.item;
        EXPECT_EQ(player().zuanShi, 1000 - c.gems) << c.item;
        if (*c.delivered) {
            EXPECT_EQ(Owned()[c.delivered], before[c.delivered] + 1);
        }
        EXPECT_EQ(tasks, c.tasks) << c.item;
        Scene::Find<DialogShop>()->CloseAction();
        // The amount on display follows the real one with a delay, so it is compared only after
        // more than three seconds.
        Frames(200);
        EXPECT_EQ(GameData::Instance().UIInfo.gold, player().gold) << "what is shown";
    }
}

TEST_F(ShopTest, ADoubleTapBuysOneThing) {
    struct Case { const char* item; int price, frames, bought; };
    player().roleLevel = 4;  // whose things are on sale
    // The same two taps, close together and further apart. After 9 frames the second one is
    // ignored. The ware for 800 accepts it after 40 frames, which leaves 5000 - 2 * 800 = 3400,
    // and the one for 20 after 22.
    for (const Case& c : {Case{"280", 800, 9, 1}, {"280", 800, 40, 2}, {"1900", 20, 9, 1}, {"1900", 20, 22, 2}}) {
        SetPurse(5000, 0);
        // The price also tells on which page the ware lies.
        OpenShop(c.price > 100 ? DialogShop::Others : DialogShop::Materials);
        Frames(2);
        ASSERT_TRUE(Ware(c.item));
        for (int tap = 0; tap < 2; ++tap) {
            TapAgain(Ware(c.item)->Owner().Find("buybtn")->Position());
            Frames(c.frames);
        }
        EXPECT_EQ(player().gold, 5000 - c.bought * c.price) << c.item << " after " << c.frames;
        Scene::Find<DialogShop>()->CloseAction();
        Frames(200);
    }
}

TEST_F(ShopTest, ChestsOfOtherSeasonsAreNotForSale) {
    player().playerLevel = 10;
    Season::Instance().seasonInfo->stage = 2;
    OpenShop(DialogShop::Others);
    EXPECT_TRUE(Ware("2407"));
    EXPECT_FALSE(Ware("2402") || Ware("2412"));
    // The season is a singleton, so the stage set here would otherwise reach other tests.
    Season::Instance().seasonInfo.Clear();
}

TEST_F(ShopTest, EnergyPaysForMagicAsLongAsThereIsSome) {
    player().nengLiang = 30;
    OpenShop(DialogShop::Magic);
    Ware("1980")->ClickBuyBtn();
    Ware("1980")->ClickBuyBtn();
    // The first click took 25 of 30. The second finds only 5, so nothing is paid or delivered and
    // a message appears.
    EXPECT_EQ(player().nengLiang, 5);
    EXPECT_EQ(Scene::Find("DialogShop/view/energy/num")->Get<Label>()->GetText(), "5");
    EXPECT_EQ(Owned()["1980"], 1);
    EXPECT_EQ(Scene::Find("PrefabUITips/Text")->Get<Label>()->GetText(), Texts::Of(1645)) << "not enough";
}

TEST_F(ShopTest, BeginnersSeeOnlyWhatIsForThem) {
    // Opens the shop as a player of this level with so many friends, and returns the numbers of
    // the tabs in sight: "03" means that only the first and the fourth are there.
    auto tabs = [](int level, int friends) {
        player().playerLevel = level;
        player().roleLevel = friends;
        DialogManager::Call("OpenShopDialg", int(DialogShop::Coins));
        Frames(40);
        std::string shown;
        for (int page = 0; page < 5; ++page)
            shown += Scene::Find("DialogShop/view/tabs/row/tab" + ToText(page)) ? ToText(page) : "";
        Scene::Find<DialogShop>()->CloseAction();
        Frames(40);
        return shown;
    };
    EXPECT_EQ(tabs(2, 0), "03");
    EXPECT_EQ(tabs(8, 2), "0123");
    // Without the shop among the open functions even a player of level 8 sees only page 0.
    player().openFunList.clear();
    EXPECT_EQ(tabs(8, 2), "0");
}

TEST_F(ShopTest, ItSellsPartsOfTheNextStatueAsSoonAsTheyAreOfUse) {
    player().roleLevel = 1;
    player().diaoXiangList = {"390", "490"};
    // The parts on sale change with the level: at 8 those of one statue, at 9 those of the next,
    // and not both at once.
    for (auto [level, sold, other] : {std::tuple{8, "420", "520"}, {9, "520", "420"}}) {
        player().playerLevel = level;
        OpenShop(DialogShop::Statues);
        EXPECT_TRUE(Ware(sold)) << level;
        EXPECT_FALSE(Ware(other)) << level;
        Scene::Find<DialogShop>()->CloseAction();
        Frames(40);
    }
}

TEST_F(ShopTest, OnceADayItSaysThatTheStatueIsUnderClouds) {
    player().diaoXiangList = {"390", "490"};
    player().playerLevel = 9;
    const auto says = [] {
        OpenShop(DialogShop::Statues);
        const auto tip = Scene::Find("PrefabUITips");
        const bool isTold = tip && tip->At<Label>("Text").GetText().starts_with("The statue is still under the clouds.");
        // Destroyed without the usual closing. The 200 frames let the message go too, or the next
        // call would read it again.
        Scene::Find("DialogShop")->Destroy();
        Frames(200);
        return isTold;
    };
    EXPECT_TRUE(says());
    EXPECT_FALSE(says());
    // The second visit on the same day was silent. A full day later the message is due again.
    Clock::Shift(Clock::kDay);
    EXPECT_TRUE(says());
    // With this item on the land there is nothing to tell, although another day has passed.
    ASSERT_TRUE(ItemCreateManager::Instance()->CreateItemByPosition("590", {}));
    Clock::Shift(Clock::kDay);
    EXPECT_FALSE(says());
}

TEST_F(ShopTest, AStatueWithAllItsStarsNeedsNoParts) {
    player().playerLevel = 8;
    player().diaoXiangList = {"390", "490"};
    // The passes build on each other: first only 490 has all its stars and 320 is sold for the
    // other statue. Then 390 is full as well, and the empty text means that the tab is switched
    // off.
    for (auto [full, sold] : {std::pair{"490", "320"}, {"390", ""}}) {
        StatueModel::Instance().GetStateInfoByType(full)->curStar = StatueStateInfo::kMostStars;
        DialogManager::Call("OpenShopDialg", int(DialogShop::Statues));
        Frames(40);
        // Asked through the dialog, so that the tab can be examined even when it is switched off.
        EXPECT_EQ(Scene::Find("DialogShop")->Find("view/tabs/row/tab2")->Active(), *sold != 0);
        EXPECT_TRUE(!*sold || Ware(sold));
        Scene::Find<DialogShop>()->CloseAction();
        Frames(40);
    }
    // Now all statues are finished and not just those the player has. The tab isn't merely
    // inactive but gone.
    player().diaoXiangList = GameData::statueIds;
    for (const std::string& id : GameData::statueIds)
        StatueModel::Instance().GetStateInfoByType(id)->curStar = StatueStateInfo::kMostStars;
    OpenShop(DialogShop::Others);
    EXPECT_FALSE(Scene::Find("DialogShop/view/tabs/plain/2")) << "none of them ever will: the other pages move up";
}

TEST_F(ShopTest, ItsTabsFollowThePage) {
    OpenShop(DialogShop::Materials);
    Scene::Find<DialogShop>()->ChangePage(DialogShop::Coins);
    // A tab must follow a page change made by code, not only a tap on itself.
    auto isOn = [](int page) { return Scene::Find("DialogShop/view/tabs/row/tab" + ToText(page))->Get<Toggle>()->IsOn(); };
    EXPECT_TRUE(isOn(DialogShop::Coins));
    EXPECT_FALSE(isOn(DialogShop::Materials));
}

TEST_F(ShopTest, WhatIsSoldOutComesBackWithThePeriod) {
    DialogManager::Call("OpenShopDialg", int(DialogShop::Materials));
    Frames(40);
    // The page of materials was asked for, but this ware lies on another one: something free goes
    // before the wish.
    EXPECT_TRUE(Ware("1720")) << "something is free, and shown first";
    OpenShop(DialogShop::Materials);
    // Four clicks for a single piece: only the first may cost 300.
    for (int i = 0; i < 4; ++i)
        Ware("920")->ClickBuyBtn();
    EXPECT_EQ(player().gold, 1000 - 300) << "there was one";
    Enter();
    OpenShop(DialogShop::Materials);
    Ware("920")->ClickBuyBtn();
    EXPECT_EQ(player().gold, 700) << "after a restart there is still none";
    // Six hours are one period, after which the piece is there again and costs another 300.
    Clock::Shift(6 * 3600);
    Frames(90);
    Ware("920")->ClickBuyBtn();
    EXPECT_EQ(player().gold, 400);

    // New goods at once cost gems, and nothing changes without them.
    Scene::Find<DialogShop>()->OnClickFreshTime();
    Scene::Find<FreshConfigDlg>()->ClickFreshBtn();
    // New goods take 99 of 1000 gems and empty the list of what was bought.
    EXPECT_EQ(player().zuanShi, 901);
    EXPECT_TRUE(ShopModel::Instance().shopStateInfo->buyTimeKeyList.empty());
    // One gem short of the price. The list of purchases has to stay as it is, and the gem shop
    // opens instead.
    SetPurse(1000, 98);
    Ware("920")->ClickBuyBtn();
    Frames(60);
    Scene::Find<DialogShop>()->OnClickFreshTime();
    Scene::Find<FreshConfigDlg>()->ClickFreshBtn();
    EXPECT_EQ(player().zuanShi, 98);
    EXPECT_FALSE(ShopModel::Instance().shopStateInfo->buyTimeKeyList.empty());
    EXPECT_TRUE(DialogManager::IsOpen("DiamondShopDialog")) << "where there are more";
}

TEST_F(ShopTest, NobodyPaysForNewGoodsThatAreThereAnyway) {
    OpenShop(DialogShop::Materials);
    auto refresh = Scene::Find("DialogShop/view/fresh/freshBtn")->Get<Button>();
    // Nothing has been bought yet, so new goods would bring nothing. The first purchase makes the
    // button usable.
    EXPECT_FALSE(refresh->Interactive()) << "all of them still lie there";
    TakePicture("shop-full");
    Ware("920")->ClickBuyBtn();
    EXPECT_TRUE(refresh->Interactive());
    Scene::Find<DialogShop>()->OnClickFreshTime();
    // The period ends while the question is still open. The click that follows must not take gems
    // for goods that have come by themselves.
    Clock::Shift(6 * 3600);
    Scene::Find<FreshConfigDlg>()->ClickFreshBtn();
    EXPECT_EQ(player().zuanShi, 1000);
    Frames(90);
    EXPECT_FALSE(DialogManager::IsOpen("FreshConfigDlg"));
    Ware("920")->ClickBuyBtn();
    EXPECT_TRUE(refresh->Interactive());
    // Only ten minutes are left, so the button is closed although something was bought.
    Clock::Shift(6 * 3600 - 600);
    Frames(90);
    EXPECT_FALSE(refresh->Interactive()) << "they come before long";
}

// Shops and packs in which nobody has to buy what a tap brings
TEST_F(ShopTest, WhoeverWouldPayIsToldWhatLiesOnTheirLand) {
    struct Case { const char* currency; std::function<void()> asks; const char* words; };
    // Each case names the currency, the way to its dialog and the label where the hint should
    // stand. The dialog's own name is the part before the first slash, from which the pictures and
    // the closing below take it.
    const Case cases[] = {
        {ItemIds::stamina, [] { DialogManager::Call("OpenStrengthShop"); }, "StrengthShopDlg/view/words"},
        {ItemIds::stamina, [] { DialogManager::Call("OpenFirstImpulse"); }, "FirstImpulse/view/words"},
        {ItemIds::coins, [] { player().CoinIsEngough(player().gold + 900, [] {}); }, "GoldBuyDlg/view/desc"},
        {ItemIds::gems, [] { player().MoneyIsEngough(player().zuanShi + 90); }, "DiamondShopDialog/view/free/text"},
        {ItemIds::energy, [] { DialogManager::Open("NengliangShop"); }, "NengliangShop/view/wall/words"},
        {ItemIds::energy, [] { DialogManager::Call("LockYunPay", 10); }, "LockYunPay/view/words"}};
    player().firstImPage = {0, 0, 0};
    player().firstImpulseTime = Clock::Now();
    // The things are put on the land in the second pass only, so the same dialogs are seen without
    // the hint first and then with it.
    for (bool lies : {false, true}) {
        for (const char* thing : {"2091", "2000", "2060", "1950"})
            if (lies)
                ItemCreateManager::Instance()->CreateItemByPosition(thing, {});
        for (const Case& c : cases) {
            SCOPED_TRACE(c.words);
            Frames(60);
            c.asks();
            Frames(60);
            auto words = Scene::Find("Canvas/" + std::string(c.words));
            // Without anything on the land TellWhatLies has nothing to say, so a fixed part of the
            // sentence is looked for instead, and it must be absent.
            const std::string told = lies ? TellWhatLies(c.currency, 1) : "lie on the map";
            ASSERT_FALSE(told.empty());
            EXPECT_EQ(words && words->Get<Label>()->GetText().find(told) != std::string::npos, lies);
            TakePicture("lies-" + Split(c.words, '/')[0] + (lies ? "-yes" : "-no"));
            Scene::Find("Canvas/" + Split(c.words, '/')[0])->Get<BaseDialog>()->CloseAction();
            Frames(60);
        }
    }
}

TEST_F(ShopTest, TheNewcomersPackComesToWhoRunsOutOfStaminaUnlessTheShopHasItForLess) {
    player().firstImPage = {0, 0, 0};
    player().firstImpulseTime = Clock::Now();
    ItemCreateManager::Instance()->CreateItemByPosition("2091", {});
    // After one purchase the shop's stamina is still the better offer. After four the newcomers'
    // pack takes its place.
    for (auto [bought, page] : {std::pair(1, "StrengthShopDlg"), {4, "FirstImpulse"}}) {
        ShopModel::Instance().GetTiliInfoByType(BuyTiLiInfo::Pack)->buyTime = bought;
        // Marks the free stamina for a video as used, so that it doesn't influence which dialog
        // comes.
        ShopModel::Instance().GetTiliInfoByType(BuyTiLiInfo::Video)->getState = BuyTiLiInfo::Taken;
        EventManager::dispatchEvent(EventType::OPENTILISHOP);
        Frames(60);
        ASSERT_TRUE(Scene::Find(page)) << bought;
        Scene::Find(page)->Get<BaseDialog>()->CloseAction();
        Frames(60);
    }
}

TEST_F(ShopTest, NobodyBuysACalfWhileFourCowsWait) {
    player().playerLevel = 10;
    // Three waiting cows leave room for one more calf and four don't. The hens have a shed of
    // their own and stay on sale in both cases.
    for (int waiting : {3, 4}) {
        LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId(ItemIds::cowShed)->leftItemNum = waiting;
        OpenShop(DialogShop::Materials);
        EXPECT_EQ(bool(Ware("1030")), waiting < 4);
        EXPECT_TRUE(Ware("1130")) << "the hens have room";
        Scene::Find<DialogShop>()->CloseAction();
        Frames(40);
    }
}

TEST_F(ShopTest, WhoLacksCoinsBuysThemAndGetsWhatTheyWanted) {
    // One gem pays for 4.3 coins, rounded up to whole gems: 43 coins are exactly 10, 44 are 10.2
    // and cost 11, and even a single coin costs 1.
    for (auto [missing, gems] : {std::pair{1, 1}, {43, 10}, {44, 11}, {430, 100}})
        EXPECT_EQ(GoldBuyDlg::PriceOf(missing), gems) << missing;
    SetPurse(37, 10);
    OpenShop(DialogShop::Materials);
    Ware("2091")->ClickBuyBtn();
    auto offer = Scene::Find<GoldBuyDlg>();
    // Declining must leave both purses alone and also forget the ware, so that a new click can ask
    // again.
    offer->CloseAction();
    Frames(30);
    EXPECT_EQ(player().gold, 37) << "declined";
    Ware("2091")->ClickBuyBtn();
    offer = Scene::Find<GoldBuyDlg>();
    // Buys just the missing coins and then the ware, which leaves nothing in either purse. The
    // second click must not begin this anew.
    offer->ClickBuyBtn();
    offer->ClickBuyBtn();
    EXPECT_EQ(player().gold, 0);
    EXPECT_EQ(player().zuanShi, 0);
    EXPECT_EQ(Owned()["2091"], 1);
    Frames(30);

    SetPurse(37, 10);
    Ware("2091")->ClickBuyBtn();
    // The shop goes while the offer still stands. The offer then may not take gems, since the
    // purchase it was made for no longer exists.
    Scene::Find<DialogShop>()->CloseAction();
    Scene::Find<GoldBuyDlg>()->ClickBuyBtn();
    EXPECT_EQ(player().zuanShi, 10) << "nobody wants it any more";
    Frames(30);
    EXPECT_FALSE(Scene::Find<GoldBuyDlg>());
}

TEST_F(ShopTest, GemsComeAfterEveryAnswerOfTheStore) {
    TestStore store;
    struct Case { const char* product; int gems, coins; };
    for (const Case& c : {Case{"1.99", 120, 0}, {"4.99", 320, 200}, {"9.99", 700, 500}, {"19.99", 1500, 1200},
                          {"49.99", 4000, 3500}, {"99.99", 8800, 8000}}) {
        SetPurse(0, 0);
        DialogManager::Call("OpenDiamondShop");
        Frames(40);
        auto button = Scene::Find("Canvas/DiamondShopDialog/view/packs/" + std::string(c.product) + "/Button")->Get<PayButton>();
        // Four ways an order can end: cancelled, paid, reported twice, and paid only after the
        // game was started again.
        button->ClickPay();
        store.Cancel();
        EXPECT_EQ(player().zuanShi, 0) << "cancelled";
        button->ClickPay();
        store.Pay(c.product, "p", c.product);
        // The same order number as before, so the gems may come only once.
        store.Pay(c.product, "p", c.product);  // says it twice
        EXPECT_EQ(player().zuanShi, c.gems);
        EXPECT_EQ(player().gold, c.coins);
        Frames(200);
        // The game is killed while the store is open.
        button->ClickPay();
        Enter();
        // Another order number, so this is a purchase of its own: the total is twice the pack's
        // gems, although the dialog that began it is gone.
        store.Pay(c.product + std::string("late"), "p", c.product);
        EXPECT_EQ(player().zuanShi, 2 * c.gems);
        Frames(200);
        EXPECT_EQ(GameData::Instance().UIInfo.zuanShi, player().zuanShi) << "what is shown";
    }
}

TEST_F(ShopTest, WhoLeavesTheStoresCoverIsToldWhenTheirGemsCome) {
    constexpr int kHasCome = 95902;
    TestStore store;
    for (bool leaves : {false, true}) {
        tip = 0;
        DialogManager::Call("OpenDiamondShop");
        Frames(40);
        Scene::Find("Canvas/DiamondShopDialog/view/packs/4.99/Button")->Get<PayButton>()->ClickPay();
        // 21 seconds without an answer, after which the cover offers a way out.
        Frames(21 * 60);
        if (leaves)
            Scene::Find("Canvas/topMask/leave")->Get<Button>()->Click();
        store.Pay(leaves ? "unseen" : "seen");
        // Those who waited see the gems come and need no message. Only who left the cover is told,
        // and in both cases it must be gone in the end.
        EXPECT_EQ(tip, leaves ? kHasCome : 0);
        EXPECT_EQ(Scene::Find("Canvas/topMask"), nullptr);
    }
}

TEST_F(ShopTest, EachLevelHasAChoiceOfPacksAtThePriceTheyShow) {
    std::map<int, int> choice;
    for (const auto& pack : DayPack::Rows()) {
        auto product = ShopRows::GetProduct("android", pack->productsIdAn);
        ASSERT_TRUE(product) << pack->id;
        // The store's product and the pack state the price separately, so they are held against
        // each other.
        EXPECT_EQ(product->money, ToText(pack->needdoolar)) << pack->id;
        auto levels = Split(pack->levels, ',');
        // The range of levels is written as two numbers with a comma: "5,20" would count for the
        // levels 5 to 20. The end is cut at 60, and the starter pack is left out because it is no
        // choice for a given day.
        for (int level = ToInt(levels.at(0)); pack->id != DayPack::kStarter && level <= std::min(60, ToInt(levels.at(1))); ++level)
            ++choice[level];
    }
    for (int level = 1; level <= 60; ++level)
        EXPECT_GE(choice[level], 2) << level;
    EXPECT_TRUE(DayPack::Find(40) && DayPack::Find(DayPack::kStarter));
}

TEST_F(ShopTest, ThePackOfTheDayIsSoldOnceADay) {
    TestStore store;
    Frames(90);
    auto pack = DayPack::OfToday();
    ASSERT_TRUE(pack);
    auto buy = [&] { Purchases::Buy(pack->productsIdAn, DayPack::goods, ToText(pack->id)); };
    int opened = store.device->Count("shopBuyRequest");
    buy();
    // Fails once only, so the payment is taken while the delivery still waits.
    store.server.Break("v1/account/add", {.status = 500, .times = 1});
    store.Pay("day", "p", pack->productsIdAn);
    buy();  // it is paid for, and the server is away
    // The second buy while the first is undelivered must not open the store again, or the player
    // would pay twice.
    EXPECT_EQ(store.device->Count("shopBuyRequest"), opened + 1);
    int gems = player().zuanShi;
    // Both the clock and the frames move on by 31 seconds, time enough for the purchase to be
    // reported again, now with success.
    Clock::Step(31);
    Frames(31 * 60);
    store.Settle();
    EXPECT_EQ(player().zuanShi, gems + pack->Goods()[0].itemNum);
    // Once delivered, the pack of the day is gone until the date changes.
    EXPECT_EQ(DayPack::OfToday(), nullptr);
    Clock::Shift(86400);
    Frames(90);
    EXPECT_TRUE(DayPack::OfToday()) << "chance may bring the same one again";
}

// One sees what one gets before one reads it; a pack with other numbers needs heaps of its own.
TEST_F(ShopTest, EachPackHasHeapsOfItsSize) {
    // The number itself is part of the picture's name: a row with 120 gems needs gemshop/gems_120.
    // A 0 in the third place means no coins and needs no heap.
    for (const auto& row : ShopModel::GetShowListByType(ShopInfo::Gems)) {
        EXPECT_TRUE(Pictures::Find("gemshop/gems_" + row->forSell.at(1))) << row->dollar;
        EXPECT_TRUE(row->forSell.at(2) == "0" || Pictures::Find("gemshop/coins_" + row->forSell[2])) << row->dollar;
    }
    for (const auto& pack : DayPack::Rows())
        for (const auto& [item, count] : pack->Goods()) {
            EXPECT_TRUE(item != ItemIds::kGems || Pictures::Find("gemshop/gems_" + ToText(count))) << pack->id;
            EXPECT_TRUE(item != ItemIds::kCoins || Pictures::Find("gemshop/cart_coins_" + ToText(count))) << pack->id;
        }
}

TEST_F(ShopTest, TheSeventhDwarfSleepsFromThePurchaseToMidnight) {
    TestStore store;
    Frames(90);
    // Fixes which pack is on sale instead of leaving it to chance, as its contents count below.
    Store::SetInt("BuyDiamonSaveId", 10);  // gems, energy and coins
    DialogManager::Call("OpenDiamondShop");
    Frames(60);
    auto day = Scene::Find("Canvas/DiamondShopDialog/view/day");
    // Asleep means all three at once: the sleeper is shown, and neither button nor goods are.
    auto sleeps = [&] { return day->Find("sleeper")->Shown() && !day->Find("buyBtn")->Shown() && !day->Find("goods")->Shown(); };
    EXPECT_FALSE(sleeps());
    day->At<PayButton>("buyBtn").ClickPay();
    store.Pay("day", "p", "1.99");
    Frames(200);
    EXPECT_TRUE(sleeps());
    TakePicture("gemshop-sleeps");
    // 1000 from the purse and 150 from the pack, shown without opening the dialog again.
    EXPECT_EQ(Scene::Find("Canvas/DiamondShopDialog/view/purse/gems/num")->Get<Label>()->GetText(), "1150") << "what has arrived";
    Clock::Shift(86400);
    Frames(90);
    ASSERT_TRUE(DayPack::OfToday());
    EXPECT_FALSE(sleeps());
    // An exact count, since cells left over from the day before would make it larger.
    EXPECT_EQ(size_t(day->Find("goods")->ChildCount()), DayPack::OfToday()->Goods().size()) << "nothing of yesterday's";
    for (Object* cell : day->Find("goods")->Children()) {
        const int item = cell->Get<RewardCell>()->Reward().itemId;
        EXPECT_EQ(cell->Find("icon")->Shown(), item != ItemIds::kGems && item != ItemIds::kCoins) << "gems and coins lie in heaps";
    }
    TakePicture("gemshop-nextday");
}

// The stall

TEST_F(ShopTest, ThereIsOneCatAndSheSleepsInAGapUntilItIsFilled) {
    // Returns the names of the wares beside which a cat can be seen, so a second cat would add a
    // second name and none gives an empty text.
    auto cats = [] {
        std::string lies;
        for (auto* cat : Scene::FindAll<StallCat>())
            if (auto name = cat->Owner().Parent()->Find("name"); name && cat->Owner().Shown())
                lies += name->Get<Label>()->GetText() + ";";
        return lies;
    };
    Window::Resize(1000, 750);  // where the counters are higher
    OpenShop(DialogShop::Others);
    EXPECT_EQ(cats(), "");
    const std::string first = Ware("1720")->At<Label>("name").GetText() + ";";
    Ware("1720")->ClickBuyBtn();
    Ware("2091")->ClickBuyBtn();
    // Two wares are sold out by now, but the cat lies only in the first gap.
    EXPECT_EQ(cats(), first);
    Frames(180);
    TakePicture("shop-cat");
    const Object& ware = Ware("1720")->Owner();
    EXPECT_LT((ware.Find("cat(Copy)")->Position() - ware.Find("icon")->Position()).XY().Length(), 0.7f) << "where the chest stood";
    // On a page without gaps there is no cat, and on the way back she lies in the same place
    // again.
    Scene::Find<DialogShop>()->ChangePage(DialogShop::Materials);
    EXPECT_EQ(cats(), "");
    Scene::Find<DialogShop>()->ChangePage(DialogShop::Others);
    EXPECT_EQ(cats(), first);
    Scene::Find<DialogShop>()->OnClickFreshTime();
    Scene::Find<FreshConfigDlg>()->ClickFreshBtn();
    Frames(60);
    EXPECT_EQ(cats(), "");
    EXPECT_TRUE(Ware("1720")->IsFree());
}

TEST_F(ShopTest, ABeanRipensEachHour) {
    OpenShop(DialogShop::Materials);
    auto beans = [] {
        // One letter for each bean, "o" when its picture is that of a ripe one and "." otherwise.
        std::string pod;
        for (Object* bean : Scene::Find("DialogShop/view/fresh/beans")->Children())
            pod += bean->Get<Image>()->PictureName() == "stall/bean" ? "o" : ".";
        return pod;
    };
    EXPECT_EQ(beans(), "......");
    // Three and a half hours: three beans are ripe, and the fourth already has the picture at half
    // time. Three hours more pass the end of the period at six hours, and the pod starts again.
    Clock::Shift(3 * 3600 + 1800);
    Frames(21 * 60);
    EXPECT_EQ(beans(), "oooo..") << "one is half ripe";
    Clock::Shift(3 * 3600);
    Frames(180);
    EXPECT_EQ(beans(), "......") << "there are new goods";
}

TEST_F(ShopTest, WhatHasNoRoomFollowsAlongTheCounter) {
    OpenShop(DialogShop::Materials);
    auto view = Scene::Find("DialogShop/view");
    // The list's origin lies in its middle, so a ware is in sight while its distance from there is
    // less than half the width.
    auto inSight = [&](const char* item) {
        auto list = view->Find("list");
        return std::abs(list->ToLocal(Ware(item)->Owner().Position()).x) < list->Size().x / 2;
    };
    Frames(5);
    ASSERT_TRUE(Ware("1900") && Ware("2114"));
    EXPECT_TRUE(inSight("1900") && !inSight("2114"));
    EXPECT_TRUE(view->Find("right")->Active() && !view->Find("left")->Active());
    view->Send("RightBtn");
    Frames(60);
    EXPECT_TRUE(!inSight("1900") && inSight("2114"));
    // The ware's page holds exactly what it shows, so an empty place left as a child would be
    // noticed.
    EXPECT_EQ(Ware("2114")->Owner().Parent()->ChildCount(), 4) << "three goods and the cat: nothing lies there that isn't for sale";
    EXPECT_TRUE(!view->Find("right")->Active() && view->Find("left")->Active());
    // On a higher screen there is a third counter.
    Window::Resize(1000, 750);
    Frames(5);
    EXPECT_TRUE(inSight("1900") && inSight("2114"));
    EXPECT_FALSE(view->Find("right")->Active());
    Window::Resize(1334, 750);
    Frames(5);
    EXPECT_TRUE(view->Find("right")->Active());
}

TEST_F(ShopTest, WhoComesForAWareSeesIt) {
    for (const char* wanted : {"2114", "1900"}) {
        // Opened with an item's id instead of a page. The shop has to find the page, scroll to the
        // ware and point at it with an arrow.
        DialogManager::Call("OpenShopDialg", std::string(wanted));
        Frames(60);
        TakePicture(std::string("wanted") + wanted);
        auto list = Scene::Find("DialogShop/view/list");
        EXPECT_LT(std::abs(list->ToLocal(Ware(wanted)->Owner().Position()).x), list->Size().x / 2) << wanted;
        EXPECT_TRUE(Ware(wanted)->Owner().Find("jiantou")->Active());
        Scene::Find<DialogShop>()->CloseAction();
        Frames(40);
    }
}

TEST_F(ShopTest, NoPageIsLeftWithTheLastFewGoods) {
    player().playerLevel = 7;
    player().roleLevel = 3;
    OpenShop(DialogShop::Others);
    std::vector<int> goods;
    for (const Object* page : Scene::Find("DialogShop/view/list/content")->Children())
        goods.push_back(page->ChildCount());
    // Eight goods are shared out evenly instead of filling the first page and leaving a few for
    // the second.
    EXPECT_EQ(goods, (std::vector{4, 4}));
}

TEST_F(ShopTest, BehindItOneSeesOnlyTheLand) {
    auto display = Scene::Find("PrefabmainPanel");
    // With 3 the shop is opened again 23 frames after closing, when the display may still be on
    // its way back. It must be hidden in that case too.
    for (int frames : {60, 3, 60}) {  // also for who opens it again at once
        DialogManager::Call("OpenShopDialg", int(DialogShop::Coins));
        Frames(60);
        EXPECT_EQ(display->Alpha(), 0);
        Scene::Find<DialogShop>()->CloseAction();
        Frames(20 + frames);
    }
    EXPECT_EQ(display->Alpha(), 1);
}

TEST_F(ShopTest, AParrotMakesCheaperWhatCostsCoins) {
    float helps = 0.2f;
    // Reads the variable at each call, so the test can take the helper away later without touching
    // the hook.
    Hooks::petBuff.Add(this, [&](int buff) { return buff == 12024 ? helps : 0.f; });
    // Opens all areas of the main map, so that the helper's home isn't closed to this player.
    player().openMapTypeList.clear();
    for (const auto& [area, row] : LandRows::mainUnLockDic())
        player().openMapTypeList.push_back(area);
    OpenShop(DialogShop::Materials);
    // A fifth less than 20 makes 16, with the old price beside it.
    EXPECT_EQ(Ware("1900")->At<Label>("buybtn/row/text").GetText(), "16");
    EXPECT_EQ(Ware("1900")->At<Label>("before/text").GetText(), "20");
    EXPECT_FALSE(Ware("2080")->Owner().Find("before")->Shown()) << "it costs gems";
    EXPECT_TRUE(Scene::Find("DialogShop/view/beam/mango")->Shown());
    TakePicture("shop-mango");
    Ware("1900")->ClickBuyBtn();
    EXPECT_EQ(player().gold, 984);
    helps = 0;
    // The ware still shows 16, and that is what counts: 984 - 16 = 968. Only the following
    // purchase costs 20 again and leaves 948.
    Ware("1900")->ClickBuyBtn();
    EXPECT_EQ(player().gold, 968) << "he has gone while one looked at his price";
    Ware("1900")->ClickBuyBtn();
    EXPECT_EQ(player().gold, 948) << "and now one sees it";
    for (int page : {DialogShop::Coins, DialogShop::Magic}) {
        helps = 0.2f;
        Scene::Find<DialogShop>()->ChangePage(page);
        Frames(60);
        EXPECT_FALSE(Scene::Find("DialogShop")->Find("view/beam/mango")->Active()) << "nothing costs coins there: " << page;
        TakePicture("shop-page" + ToText(page));
    }
}

// Whatever the table sells has a place, and its price tells what is praised.
TEST_F(ShopTest, TheMineHasRoomForMoreAndForFewerPacks) {
    // A reference to the table that the whole game shares, not a copy. It is filled again from
    // before in each pass and at the end, or later tests would see the changed packs.
    auto& rows = ShopRows::shopInfoList();
    const auto before = rows;
    for (int more : {0, 3, -2}) {
        rows = before;
        // Adds packs for 0.49, 1.49 and 2.49 in front of the others.
        for (int i = 0; i < more; ++i)
            rows.insert(rows.begin(), std::make_shared<ShopInfo>(ShopInfo{
                .type = ShopInfo::Gems, .forSell = {"2075", ToText(50 + i), "10"}, .dollar = 0.49f + float(i)}));
        // Takes away the two packs below 5, for 1.99 and 4.99, which leaves four.
        if (more < 0)
            std::erase_if(rows, [](const auto& row) { return row->type == ShopInfo::Gems && row->dollar < 5; });
        DialogManager::Call("OpenDiamondShop");
        Frames(60);
        int shown = 0;
        for (Object* pack : Scene::Find("DiamondShopDialog/view/packs")->Children())
            shown += pack->Shown();
        EXPECT_EQ(shown, 6 + more);
        // The flags belong to prices and not to places, so they must stay with these packs however
        // many stand before them.
        for (auto [price, flag] : {std::pair{"9.99", "hot"}, {"99.99", "best"}})
            EXPECT_TRUE(Scene::Find("DiamondShopDialog/view/packs/" + std::string(price) + "/" + flag)) << price;
        TakePicture("gemshop-packs" + ToText(6 + more));
        PartOf<BaseDialog>(Scene::Find("DiamondShopDialog"))->CloseAction();
        Frames(60);
    }
    rows = before;
}

TEST_F(ShopTest, WhoeverIsAwayHearsOfCardsAndNewGoods) {
    player().openFunList = {};
    NoticeDataInfo notice = NetManager::GetNoticeData();
    EXPECT_EQ(notice.second_status + notice.fifth_status, 0) << "neither cards nor the shop are known yet";
    player().openFunList = {PlayInfo::Shop};
    // Starts a new period now, which is why the notice is due exactly six hours from this moment.
    ShopModel::Instance().ResetFreshTime();
    Rec<BuyTiLiInfo> card = ShopModel::Instance().GetTiliInfoByType(BuyTiLiInfo::ScratchCard);
    card->isOpen = true;
    // Today's card has been used, so the notice for the next one lies in the future.
    card->getState = BuyTiLiInfo::Taken;
    notice = NetManager::GetNoticeData();
    EXPECT_EQ(notice.fifth_time, Clock::Now() + 6 * 3600);
    EXPECT_GT(notice.second_time, Clock::Now());
}

TEST_F(ShopTest, WhoAsksForAChestThatStaysClosedHearsItFirst) {
    constexpr int kFriends = 3;
    constexpr const char* kForTheNext = "1840";
    player().roleLevel = kFriends;
    // One level below the needed one the dialog gives the condition in place of the name. From
    // level 6 on the name stands there.
    for (auto [level, says] : {std::pair{5, "Reach level 6 to open this."}, {6, "Small Bean Chest"}}) {
        player().playerLevel = level;
        OpenShop(DialogShop::Others);
        Ware(kForTheNext)->ClickBuyBtn();
        EXPECT_EQ(Scene::Find("CostDiamond/view/name")->Get<Label>()->GetText(), says);
        // The same chest as a part of a larger gift: the condition comes with its picture, so that
        // one can tell which part stays closed. When it can be opened, nothing is added.
        const std::string among = CostDiamond::Gift({{ItemIds::kCoins, 100}, {ToInt(kForTheNext), 1}}).name;
        EXPECT_EQ(among, level == 5 ? Texts::Sprite(kForTheNext) + " " + says : "");
        // Both are removed at once, so that the next pass builds them anew for the other level.
        for (const char* dialog : {"CostDiamond", "DialogShop"})
            Scene::Find(dialog)->Destroy();
        Frames(2);
    }
}
