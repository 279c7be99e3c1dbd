/*
 * Plays through the packs that an island puts on sale. Running short of stamina, reaching a star
 * level or clearing land brings an offer, which shows as a dialog and as a button beside it.
 * TestStore stands in for the shop: a test presses the pay button or calls Purchases::Buy, and the
 * goods arrive when it calls Pay, which may be after the island has ended. Tests and game share
 * the state held by IsolaDataCtl, so it is filled and saved before the scene loads. Time is moved
 * by Clock::Shift, and the frames after it let the game notice.
 */
#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/maps/island/LandEnergy.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PayButton.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "tests/game/net/TestStore.h"
#include "tests/game/play/MapTest.h"

namespace {

// A player on the first island, whose stamina is low.
class IslandPacksTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        IslandRuns::InitFixLandInfo();
        Info().firstEnter = 2;
        Info().GetBuyTiLiList().front()->buyTime = 1;
        Info().recoverTiLiTime = Clock::Now();
        data.SaveIsolaStateInfo();
        Scene::Load("LandActivity701Scene");
        Frames(40);
        PopupQueue::GreetAgain();  // they have been at play for a while
    }
    // The island's state and the opened cells belong to global objects that outlive the test, so
    // the next one would begin with them.
    void TearDown() override {
        data.isolaStateInfo.Clear();
        GlobalManager::isolaMapCtl().m_openDic.Clear();
        MapTest::TearDown();
    }
    IsolaStateInfo& Info() { return *data.isolaStateInfo; }
    // A button that is on its way out can still be found for some frames, but counts as gone.
    static bool Offers(const std::string& button) {
        auto found = Scene::Find("ui/landbtn")->Find(button);
        return found && !found->Dying();
    }
    static void RunShort() { EventManager::dispatchEvent(EventType::OPENTILISHOP); }
    static void Close(const std::string& dialog) {
        if (auto open = Scene::Find(dialog))
            open->Destroy();
        Frames(2);
    }

    IsolaDataCtl& data = IsolaDataCtl::Instance();
};

}

TEST_F(IslandPacksTest, WhoRunsShortIsOfferedAPackOnceADayUntilItIsBought) {
    TestStore store;
    RunShort();
    Frames(30);
    ASSERT_TRUE(Scene::Find("LandTiliBag"));
    TakePicture("bag");
    std::string first = Store::Text("landTiliBagType");
    EXPECT_TRUE(first == "100" || first == "010") << first;
    Object* bolt = Scene::Find<IsolaItemCreateCtl>()->CreateItemByPosition("2072", {});
    // The first shortage brings the pack. Closing it and running short again brings the ordinary
    // shop, which the second round closes, and the shortage after that must not bring the pack
    // back.
    for (const char* offer : {"LandTiliBag", "StrengthShopDlg"}) {
        ASSERT_TRUE(Scene::Find(offer));
        Close(offer);
        Frames(5);
        EXPECT_TRUE(bolt->Find("jianTou")) << "some lies there for free";
        Frames(240);
        EXPECT_TRUE(Offers("landTiliBag"));
        RunShort();
        Frames(2);
    }
    EXPECT_FALSE(Scene::Find("LandTiliBag")) << "it comes once a day";
    Clock::Shift(43200);
    Frames(70);
    EXPECT_FALSE(Offers("landTiliBag"));
    // 43200 + 43201 seconds are just over a day since the first offer, so the next may come.
    Clock::Shift(43201);
    RunShort();
    Frames(30);
    EXPECT_EQ(Store::Text("landTiliBagType"), first == "100" ? "010" : "100");

    // The kind has changed since it was read: if the first offer was "100", the one now open is
    // the large pack of 350, otherwise the small one of 120.
    bool small = first != "100";
    int before = Info().tiLiNum;
    Scene::Find("LandTiliBag/view/buyBtn")->Get<PayButton>()->ClickPay();
    store.Pay("bag", "p", small ? "stamina_supplement_pack_1" : "stamina_pack_2");
    EXPECT_EQ(Info().tiLiNum, before + (small ? 120 : 350));
    EXPECT_TRUE(Scene::Find("ui/tilibox/num")->Get<Label>()->GetText().find(ToText(Info().tiLiNum)) != std::string::npos);
    EXPECT_EQ(Store::Text("landTiliBagType"), small ? "200" : "020");
    Frames(60);
    EXPECT_FALSE(Offers("landTiliBag"));
    RunShort();
    EXPECT_TRUE(Scene::Find("LandTiliBag")) << "the next one comes at once";
}

TEST_F(IslandPacksTest, WhatWasPaidLateForAnEarlierIslandLeavesTheOffersOfThisOneOnSale) {
    TestStore store;
    RunShort();
    Frames(30);
    Close("LandTiliBag");
    Info().starLevel = 2;
    // Exactly the stars that level 3 asks for, so the island rises from level 2 and its dialog
    // appears.
    IslandStars::AddStarNum(IslandRows::GetLandStarLevelInfo(3, 701)->needStar);
    Frames(40);
    Scene::Find("LandStateDlg")->Send("ClickClose");
    Frames(100);
    // Inside the loop the name data means the text sent along with the order and hides the member
    // of the fixture.
    for (auto [offer, price, data] : {std::tuple{"landTiliBag", "stamina_pack_2", "7,1"}, {"landSell", "9.99", "7,701,6"}}) {
        ASSERT_TRUE(Offers(offer)) << offer;
        Purchases::Buy(price, offer, data);
        store.Pay(offer, "p", price);
        Frames(2);
        EXPECT_TRUE(Offers(offer)) << offer;
    }
}

TEST_F(IslandPacksTest, ALevelsPackThatIsClosedFliesToItsButton) {
    Info().starLevel = 2;
    IslandStars::AddStarNum(IslandRows::GetLandStarLevelInfo(3, 701)->needStar);
    Frames(40);
    Scene::Find("LandStateDlg")->Send("ClickClose");
    Frames(100);
    EXPECT_TRUE(Offers("landSell")) << "on sale at once";
    EXPECT_FALSE(Scene::Find("LandActivitySellDlg")) << "nothing follows on the heels of a star";
    Frames(130);
    Scene::Find("LandActivitySellDlg")->Send("CickBtnCloseEvent");
    Frames(40);
    EXPECT_TRUE(Scene::Find("Canvas/landSell(Copy)"));
    TakePicture("flight");
}

TEST_F(IslandPacksTest, ALevelsPackIsPaidForAlsoWhenTheIslandHasGoneMeanwhile) {
    TestStore store;
    Info().starLevel = 2;
    IslandStars::AddStarNum(IslandRows::GetLandStarLevelInfo(3, 701)->needStar);
    Frames(40);
    Scene::Find("LandStateDlg")->Send("ClickClose");
    Frames(100);
    EXPECT_TRUE(Offers("landSell")) << "on sale at once";
    EXPECT_FALSE(Scene::Find("LandActivitySellDlg")) << "nothing follows on the heels of a star";
    Frames(130);
    ASSERT_TRUE(Scene::Find("LandActivitySellDlg"));
    TakePicture("pack");
    EXPECT_TRUE(Offers("landSell"));
    int gems = player().zuanShi;
    Scene::Find("LandActivitySellDlg/view/buyBtn")->Get<PayButton>()->ClickPay();
    Info().fixedLandInfo->gameTime = 1;
    Clock::Shift(2);
    IslandRuns::EndRun();
    // The end of the run may pay gems of its own. They are measured apart, so that the 300 of the
    // pack can be told from them.
    int paid = player().zuanShi - gems;
    store.Pay("pack", "p", "character_completion_package_6.99");
    EXPECT_EQ(player().zuanShi, gems + paid + 300);
    EXPECT_EQ(Info().extendTili, 300) << "for the next island";
    EXPECT_FALSE(Info().landSellInfo);
    LandEnergy::ShowExtendEnergy({});
    TakePicture("extend");
    // Reading back from the disk shows that the stamina had been moved over and saved before any
    // button was pressed.
    data.isolaStateInfo.Read();  // the game ends before anybody presses anything
    EXPECT_EQ(Info().tiLiNum, 300);
    EXPECT_EQ(Info().extendTili, 0);
}

TEST_F(IslandPacksTest, BoughtStaminaIsSpentLastAndSailsAlong) {
    constexpr int kMinutes = 20;
    // The time already gone plus 20 minutes, so the run ends 1200 seconds from now.
    Info().fixedLandInfo->gameTime = int(Clock::Now() - Info().fixedLandInfo->openTime) + kMinutes * 60;
    Info().tiLiNum = 60;
    RunShort();
    Frames(30);
    EXPECT_TRUE(TimedOffer::IsOn("landTiliBag"));
    Rewards::Give({{2079, 350}});
    data.AddTiLiNum(-100, {});
    data.SaveIsolaStateInfo();
    data.isolaStateInfo.Read();
    Info().tiLiNum += 5;  // some comes back
    Clock::Shift(kMinutes * 60 + 1);
    EXPECT_FALSE(TimedOffer::IsOn("landTiliBag")) << "the pack doesn't stay longer than the island";
    IslandRuns::EndRun();
    // Of 60 + 350 the 100 spent take the player's own 60 first and then 40 of the bought ones,
    // which leaves 350 - 40 = 310. The 5 that came back are not bought and stay behind.
    EXPECT_EQ(Info().extendTili, 310);
}

TEST_F(IslandPacksTest, WhoClearsTheLandIsOfferedAPackForTwoLands) {
    TestStore store;
    ActivityServerInfo entry{.activity_number = 124, .activity_time = ToText(Clock::Now()), .scope = 1};
    CommondInfo::activityDic[124] = std::make_shared<ActivityServerInfo>(entry);
    for (int star : {2, 3}) {
        Info().starLevel = star;
        Info().tiLiNum = 75;
        Scene::Find<IsolaItemCreateCtl>()->GetItemListByKindType(ItemInfo::Felling).at(size_t(star))->Send("ClickCaiJi");
        Frames(60);
        EXPECT_EQ(Offers("oneAddOnePayBtn"), star == 3);
    }
    ASSERT_TRUE(Scene::Find("OneAddOnePay")) << "it shows itself";
    TakePicture("twoLands");
    Scene::Find("OneAddOnePay/view/0/buyBtn")->Get<PayButton>()->ClickPay();
    store.Pay("lands", "p", "event_surprise_pack_5.99");
    // Read after the payment, so that the difference below is the gift alone.
    int stamina = Info().tiLiNum;
    Scene::Find("OneAddOnePay/view/1")->Send("ClickGift");
    EXPECT_EQ(Info().tiLiNum, stamina + 300);
    Frames(90);
    EXPECT_FALSE(Offers("oneAddOnePayBtn"));
    CommondInfo::activityDic.Clear();
}
