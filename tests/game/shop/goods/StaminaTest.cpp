/*
 * Plays through the stamina shop as a player would, on a clock that the tests shift and with
 * frames that they run by hand. The fixture starts with 100000 gold and no stamina, and its
 * helpers open and leave the shop, find a row by its type and jump to an hour. At first the shop
 * offers just the pack of type 2, so several tests take that one free, leave and visit again
 * before they turn to cards, videos or leftover coins. Prices, cards and states are read from
 * singletons, mostly after some frames have run.
 */
#include <set>

#include "VideoTest.h"
#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/rows/GuaGuaCaiInfo.h"
#include "game/net/Platfrom.h"
#include "game/shop/goods/BuyTiLiItem.h"
#include "game/shop/goods/GuaGuaCaiDialog.h"
#include "game/shop/goods/StrengthShopDialog.h"
#include "game/ui/Countdown.h"
#include "tests/game/ui/TestPanel.h"

namespace {
class StaminaTest : public VideoTest {
protected:
    void SetUp() override {
        VideoTest::SetUp();
        player().gold = 100000;
        player().tiLi = 0;
        GameData::Instance().playInfo.Save();
    }
    // What the shop has today, by type
    static std::string Visit() {
        // The dialog stays open afterwards, so that Way can find its rows; a test that needs the
        // shop rebuilt calls Leave first.
        DialogManager::Call("OpenStrengthShop");
        Frames(40);
        std::string ways;
        for (const auto& cell : ShopModel::Instance().shopStateInfo->tiliList)
            if (cell->isOpen)
                ways += ToText(cell->type);
        return ways;
    }
    static void Leave() {
        Scene::Find<StrengthShopDialog>()->ClickCloseEvent();
        Frames(40);
    }
    // Rows carry no type here, so the type's place among the open ones is the index: with "1234"
    // open type 3 is row 2, with just "2" open type 2 is row 0. The type must be open, or find
    // gives npos and at throws.
    static BuyTiLiItem* Way(int type) {
        auto ways = Scene::FindAll<BuyTiLiItem>();
        std::string open = "1234";
        std::erase_if(open, [](char way) { return !ShopModel::Instance().GetTiliInfoByType(way - '0')->isOpen; });
        return ways.at(open.find(char('0' + type)));
    }
    static BuyTiLiInfo& Cell(int type) { return *ShopModel::Instance().GetTiliInfoByType(type); }
    // At this hour of today or of a later day
    static void GoTo(int hour, int days = 0) {
        std::tm now = CommonUtils::ConvertLongToDateTime(Clock::Now());
        // Lands on the full hour: from 14:20:30, GoTo(17) shifts by 10800 - 1200 - 30 = 9570
        // seconds. An hour that has already passed gives a negative shift, back within the same
        // day, unless days moves it on.
        Clock::Shift((hour - now.tm_hour) * 3600 - now.tm_min * 60 - now.tm_sec + days * 86400);
        Frames(70);
    }
};
}

TEST_F(StaminaTest, TestersSeeWhatIsStillLocked) {
    TestPanel tester;
    Enter();
    TestPanel::Press(19);
    Frames(40);
    Object& way = Way(2)->Owner();
    EXPECT_TRUE(way.Find("graybtn")->Shown() && way.Find("weihao")->Shown());
    EXPECT_FALSE(way.Find("buybtn")->Active());
    TakePicture("stamina-locked");
}

TEST_F(StaminaTest, PacksBecomeDearerUntilADayHasPassed) {
    EXPECT_FALSE(GameData::Instance().playInfoCtl.GetTiLiIsEnough(5));
    EXPECT_TRUE(DialogManager::IsOpen("StrengthShopDlg")) << "who is short of it is led there";
    EXPECT_EQ(Visit(), "2") << "at first there are only packs";
    std::string prices;
    for (int i = 0; i < 9; ++i) {
        int before = player().gold;
        const int price = Cell(2).GetCostBuyTime();
        // Taken before the first tap, because the second one has to hit the same spot even if the
        // row has changed by then.
        const Vec3 button = Way(2)->Owner().Find(price ? "buybtn" : "freebtn")->Position();
        Tap(button);
        // True in the rounds where the price rises: 0 to 350, 350 to 700 and 700 to 1050. If the
        // extra tap bought too, the first round would cost 350 instead of 0 and the stamina would
        // exceed 9 * 90.
        if (Cell(2).GetCostBuyTime() > price)
            TapAgain(button);  // once too often, on a price that nobody has seen
        prices += ToText(before - player().gold) + " ";
        Frames(61);
    }
    EXPECT_EQ(prices, "0 350 350 350 700 700 700 700 1050 ");
    EXPECT_EQ(player().tiLi, 9 * 90);
    Enter();
    EXPECT_EQ(Cell(2).GetCostBuyTime(), 1050);
    Clock::Shift(86400);
    Frames(130);
    // Back to 350 and not to 0: the new day resets the rise, but doesn't bring back the free pack.
    EXPECT_EQ(Cell(2).GetCostBuyTime(), 350);
}

TEST_F(StaminaTest, LeftOverCoinsGiveWhatTheyCan) {
    Visit();
    Way(2)->ClickBuyBtn();
    Leave();
    // One coin short of the 350 that a pack costs after the free one.
    player().gold = 349;
    Frames(70);
    EXPECT_EQ(Visit(), "1234");
    int before = player().tiLi;
    // No frame runs between this and the click, so the row still offers what 349 coins would buy.
    player().gold = 200;
    Way(3)->ClickBuyBtn();
    EXPECT_EQ(player().gold, 200) << "it said 340 until now";
    player().gold = 349;
    Way(3)->ClickBuyBtn();
    // The first click turns 340 coins into 34 stamina, ten coins for each; this one finds 9 coins,
    // too few for even one, and must change nothing.
    Way(3)->ClickBuyBtn();
    EXPECT_EQ(player().tiLi, before + 34);
    EXPECT_EQ(player().gold, 9);
    Frames(2);
    EXPECT_EQ(Scene::FindAll<BuyTiLiItem>().size(), 3u) << "nothing is left";
}

TEST_F(StaminaTest, EachPartOfTheDayHasACardAndNoAmountTwice) {
    Visit();
    Way(2)->ClickBuyBtn();
    Leave();
    Visit();
    auto scratch = [](int card) {
        auto cards = DialogManager::Open<GuaGuaCaiDialog>("GuaGuaCaiDialog");
        Frames(2);
        int before = player().tiLi;
        cards->OnClickEvent(card);
        // A second card in the same visit must add nothing, or the sum returned would be too high.
        cards->OnClickEvent(card + 1);
        Frames(60);
        EXPECT_TRUE(cards->Owner().Find("view/next")->Active()) << "it says when there is another";
        cards->CloseAction();
        Frames(40);
        return player().tiLi - before;
    };
    EXPECT_EQ(scratch(0), 100) << "the first, at any hour";
    Enter();
    EXPECT_EQ(ShopModel::Instance().shopStateInfo->guaguacaiList[0], 100) << "also after a kill";
    EXPECT_EQ(scratch(1), 0) << "that was all for now";
    // Starts with the first card's 100, so three entries at the end mean that the two later cards
    // repeated neither it nor each other.
    std::set<int> amounts{100};
    for (int hour : {17, 21}) {
        GoTo(hour);
        Enter();
        amounts.insert(scratch(hour - 10));
        EXPECT_EQ(scratch(3), 0);
    }
    EXPECT_EQ(amounts.size(), 3u);
    GoTo(7, 1);
    EXPECT_EQ(scratch(0), 0) << "too early";
    // The list holds the amount won under each card's index, and zero for a card not yet won;
    // twelve zeros also show that the early click left no trace.
    EXPECT_EQ(ShopModel::Instance().shopStateInfo->guaguacaiList, std::vector<int>(12)) << "a new day has new cards";
    GoTo(8);
    EXPECT_GT(scratch(0), 0);
}

// Whoever leaves the booth open finds it as somebody who comes in: after a night, and when the next card comes.
TEST_F(StaminaTest, ABoothThatStaysOpenHasTodaysCards) {
    Visit();
    Way(2)->ClickBuyBtn();
    Leave();
    Visit();
    GoTo(21);
    auto booth = DialogManager::Open<GuaGuaCaiDialog>("GuaGuaCaiDialog");
    // Captures by reference, because booth is assigned anew further down and the taps must then
    // reach the new dialog.
    auto scratch = [&](int card) {
        const int before = player().tiLi;
        Tap(booth->Owner().Find("view/cards")->ChildAt(card)->Position());
        Frames(160);
        return player().tiLi - before;
    };
    auto balloons = [&] {
        int shown = 0;
        for (Object* part : booth->Owner().Find("view/air")->Children())
            shown += part->Name().starts_with("balloon") && part->Shown();
        return shown;
    };
    Frames(2);
    EXPECT_EQ(scratch(0), 100);
    EXPECT_EQ(balloons(), 0) << "the first card's has flown away";
    GoTo(9, 1);
    Frames(60);
    EXPECT_TRUE(booth->Owner().Find("view/ask")->Active());
    // One balloon hangs for each likely amount, so a booth left open overnight must have built
    // them again.
    EXPECT_EQ(balloons(), int(GuaGuaCaiDialog::Likely().size()));
    TakePicture("booth-next-day");
    EXPECT_GT(scratch(0), 0) << "it was won yesterday";
    EXPECT_EQ(scratch(1), 0);
    booth->CloseAction();
    Frames(60);
    booth = DialogManager::Open<GuaGuaCaiDialog>("GuaGuaCaiDialog");
    Frames(2);
    EXPECT_EQ(scratch(1), 0) << "too early";
    GoTo(12);
    // Tapping a card already won gives nothing and doesn't use up the turn: the next card still
    // pays.
    EXPECT_EQ(scratch(0), 0) << "won today";
    EXPECT_GT(scratch(1), 0);
    for (int night : {1, 2}) {
        GoTo(2, 1);
        // Cards start at 8, so at 2 about six hours are left; five leaves room for the frames that
        // have run. The second night follows a day on which no card was won.
        EXPECT_GT(booth->At<Countdown>("view/next").Left(), 5 * 3600) << night;
    }
}

TEST_F(StaminaTest, OnlyWhatIsLikelyHangsInTheAir) {
    constexpr int kDraws = 20000;
    Visit();
    Way(2)->ClickBuyBtn();
    Leave();
    Visit();
    EXPECT_EQ(GuaGuaCaiDialog::Likely(), std::vector{100}) << "the first card";
    // Ends the first card's fixed 100, so that the draws below are random.
    Cell(1).isfreeTime = false;
    for (int level : {5, 13, 40}) {
        player().playerLevel = level;
        // An amount in this list counts as won today, so 45 must drop out of the draw at levels 13
        // and 40, while at level 5 it may come.
        ShopModel::Instance().shopStateInfo->guaguacaiList = {level == 5 ? 0 : 45};
        std::map<int, int> drawn;
        for (int i = 0; i < kDraws; ++i)
            ++drawn[GuaGuaCaiDialog::Draw()];
        EXPECT_FALSE(level != 5 && drawn.contains(45)) << "it was won today";
        const auto likely = GuaGuaCaiDialog::Likely();
        // A likely amount must come more than 153 times in 20000, and one that comes 266 times or
        // more must be likely. Between the two either is accepted, so that chance doesn't decide
        // the test. An amount that was not drawn reads as 0 here and fails.
        for (int amount : likely)
            EXPECT_GT(drawn[amount], kDraws / 130) << amount << " at level " << level;
        for (auto [amount, times] : drawn)
            EXPECT_TRUE(times < kDraws / 75 || std::ranges::count(likely, amount)) << amount << " at level " << level;
    }
}

TEST_F(StaminaTest, VideosGiveLessAndLess) {
    Visit();
    Way(2)->ClickBuyBtn();
    Leave();
    Visit();
    int before = player().tiLi;
    Way(4)->ClickVideo();
    Leave();  // it pays without the shop
    WatchToTheEnd();
    EXPECT_EQ(player().tiLi, before + 30);
    EXPECT_EQ(Cell(4).getState, BuyTiLiInfo::Taken);
    GoTo(16);
    EXPECT_EQ(Cell(4).getState, BuyTiLiInfo::Taken) << "at tea time there are none";
    GoTo(17);
    EXPECT_EQ(Cell(4).getState, BuyTiLiInfo::Ready);
    GoTo(7, 1);
    EXPECT_EQ(Cell(4).getState, BuyTiLiInfo::Taken) << "as long as the server hasn't answered";
    Platfrom::Instance().SetAdData({.list = {std::make_shared<VideoInfo>(VideoInfo{.adv_type = 5, .android_param = "86400", .unpay_level = 100})}});
    Frames(70);
    EXPECT_EQ(Cell(4).getState, BuyTiLiInfo::Ready) << "nobody has watched the last one";
    Platfrom::Instance().SetAdData({});
    struct Case { int watched, gives; };
    // 10 and 11, like 20 and 21, lie on either side of a step: the tenth still gives 30, the
    // eleventh 20.
    for (const Case& c : {Case{10, 30}, {11, 20}, {20, 20}, {21, 10}, {31, 5}})
        EXPECT_EQ(BuyTiLiInfo{.buyTime = c.watched}.GetVideoTiLi(), c.gives) << c.watched;
}

// Another map has a shop of its own kind in the same dialog.
TEST_F(StaminaTest, AMapWithStaminaOfItsOwnHasItsOwnShop) {
    // Static, because the lambdas capture nothing and the shop stays registered when the test
    // ends, so what they refer to must outlive it.
    static int stamina = 0;
    // With buyTime at 1 the free pack counts as taken, so this one costs 350.
    static std::vector<Rec<BuyTiLiInfo>> cells{std::make_shared<BuyTiLiInfo>(BuyTiLiInfo{.type = 2, .isOpen = true, .buyTime = 1})};
    TiLiShop::Add({.isHere = [] { return Scene::Name() == "gallery"; }, .cells = []() -> auto& { return cells; }, .save = [] {},
                   .give = [](int gives, Vec3) { stamina += gives; }});
    Scene::Load("gallery");
    Frames(2);
    DialogManager::Call("OpenStrengthShop");
    Frames(40);
    Scene::FindAll<BuyTiLiItem>().at(0)->ClickBuyBtn();
    // The 90 go through give to this map's own count and leave tiLi alone, while the price still
    // comes out of the player's gold.
    EXPECT_EQ(stamina, 90);
    EXPECT_EQ(player().tiLi, 0);
    EXPECT_EQ(player().gold, 100000 - 350);
}
