/*
 * Checks the day of quick cooking and the offers that come with it. Event 42 is announced, and the
 * tests compare the cooking time of one sample order, the dialogs and the shop buttons. The switch
 * for the speed lies in GameData, which all tests share, so TearDown sets it back to 0.
 */
#include "engine/core/Lists.h"
#include "engine/data/Store.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/LandRows.h"
#include "game/life/people/Orders.h"
#include "game/ui/SideButtons.h"
#include "game/ui/Wallet.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/net/TestStore.h"

namespace {
class KitchenTest : public EventTest {
protected:
    void TearDown() override {
        GameData::Instance().isOpenOrderSpeed = 0;
        EventTest::TearDown();
    }
    // Both times are equal, so the result is 600 or, halved, 300, whichever of them is used.
    static int CookingTime() { return Orders::CookingTime({.needTime1 = 600, .needTime2 = 600}); }
};
}

TEST_F(KitchenTest, OrdersTakeHalfTheTimeForADay) {
    EXPECT_EQ(CookingTime(), 600);
    Announce(42, 82799);
    Play(3);
    EXPECT_EQ(CookingTime(), 300);
    EXPECT_NE(Scene::Find("OrderSpeedDlg"), nullptr);
    Quiet();
    GameData::Instance().isOpenOrderSpeed = 0;  // as after a new start
    Play(1.1f);
    EXPECT_EQ(CookingTime(), 300);
    Clock::Shift(3600);
    Play(1.1f);
    EXPECT_EQ(CookingTime(), 600);
    EXPECT_EQ(Store::Int("orderSpeedTime"), 0);
}

TEST_F(KitchenTest, TheServerCanKeepItQuiet) {
    // The text "1" holds back the dialog but not the shorter cooking time.
    Announce(42, 0, "1");
    Play(1.1f);
    EXPECT_EQ(CookingTime(), 300);
    EXPECT_EQ(Scene::Find("OrderSpeedDlg"), nullptr);
}

TEST_F(KitchenTest, ThePackOfItsFirstLookStaysUntilItIsBought) {
    TestStore store;
    player().playerLevel = 10;
    Announce(42);
    Quiet();
    SideButtons::Reveal(Scene::Find("orderSpeedPayBtn"));
    Play(1);
    TapOn("orderSpeedPayBtn");
    Play(1);
    EXPECT_EQ(Store::Int("orderSpeedState"), 1);
    // The level rises between two looks at the pack; the state stored at the first look must not
    // follow it.
    player().playerLevel = 30;
    Close("OrderSpeedPay");
    SideButtons::Reveal(Scene::Find("orderSpeedPayBtn"));
    Play(1);
    TapOn("orderSpeedPayBtn");
    Play(1);
    EXPECT_EQ(Store::Int("orderSpeedState"), 1);
    int magic = player().nengLiang;
    TapOn("OrderSpeedPay/view/buyBtn");
    store.Pay("order");
    EXPECT_EQ(player().nengLiang, magic + 350);
    Play(1);
    EXPECT_EQ(Scene::Find("orderSpeedPayBtn"), nullptr);
}

TEST_F(KitchenTest, MagicIsSoldToWhoHasAUseForIt) {
    constexpr int kMagicShop = 14;
    player().playerLevel = 30;
    player().openFunList.push_back(kMagicShop);
    // The shown amount is kept apart from the player's own, so both start from the same number.
    player().nengLiang = GameData::Instance().UIInfo.nengLiang = 3005;
    Announce(42);
    Announce(91);
    Quiet();
    auto sells = [](bool wanted) {
        Play(0.2f);
        for (const char* button : {"orderSpeedPayBtn", "trialBtn orderspeediostest"})
            EXPECT_EQ(bool(Scene::Find(button)), wanted) << button;
        EXPECT_EQ(Scene::Find("PrefabmainPanel")->Find("powBox/add")->Active(), wanted);
    };
    sells(true);
    for (const auto& [area, row] : LandRows::mainUnLockDic())
        AddOnce(player().openMapTypeList, area);
    // With all areas open, 3005 - 5 = 3000 is still enough to need no more. One less, 2999, brings
    // the offers back.
    Wallet::Pay({ItemIds::kEnergy, 5}, &*Scene::Find<PopupQueue>(), [] {});
    sells(false);
    Wallet::Pay({ItemIds::kEnergy, 1}, &*Scene::Find<PopupQueue>(), [] {});
    sells(true);
}
