/*
 * Checks that rewards are stored at once while the numbers on the screen follow when the icons
 * arrive. The saved state is game.playInfo and the shown one is game.UIInfo; the tests compare the
 * two before, during and after a flight. Flights look for an object whose tag is the item's
 * number, so a test creates such a counter where icons shall fly and leaves it out where the
 * number shall change directly.
 */
#include "game/ui/Rewards.h"

#include "PlayerTest.h"
#include "engine/draw/View.h"
#include "game/core/Hooks.h"
#include "game/core/Deliveries.h"
#include "game/core/ItemIds.h"
#include "game/core/ShownMoney.h"
#include "game/ui/FlyUIGold.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/NewGetRewardDlg.h"
#include "game/ui/Wallet.h"

namespace {
class RewardsTest : public PlayerTest {
protected:
    void SetUp() override {
        PlayerTest::SetUp();
        // Both states begin equal, so that a later difference comes from the test alone.
        game.UIInfo = *game.playInfo;
    }
    // What a restart would find
    PlayInfo& Restarted() {
        // One frame passes before the player is read back, so only what was stored by then is
        // found.
        Frames(1);
        ReadPlayer();
        return *game.playInfo;
    }
};
}

TEST_F(RewardsTest, TheyAreSavedBeforeTheyFly) {
    int gold = game.playInfo->gold, gems = game.playInfo->zuanShi, counted = 0;
    Living tasks;
    // Only action 20 is counted. The call is bound to tasks, which is destroyed before counted, so
    // it can't write to a variable that is gone.
    Hooks::weeklyTask.Add(&tasks, [&counted](int action, int count) { counted += action == 20 ? count : 0; });
    // 2015 raises gold and 2075 raises zuanShi, while 60 goes to the deliveries with one entry for
    // each piece: two pieces become "60", "60".
    Rewards::Grant({{2015, 50}, {2075, 3}, {60, 2}});
    EXPECT_EQ(counted, 50) << "for the tasks, too: the game may be killed before they arrive";
    EXPECT_EQ(game.UIInfo.gold, gold) << "the screen's number follows later";
    EXPECT_EQ(Restarted().gold, gold + 50);
    EXPECT_EQ(game.playInfo->zuanShi, gems + 3);
    EXPECT_EQ(Deliveries::Main().List().back()->itemList, (std::vector<std::string>{"60", "60"}));
}

TEST_F(RewardsTest, WhatIsSpentBeforeItArrivesLeavesNoDebt) {
    game.playInfo->zuanShi = game.UIInfo.zuanShi = 0;
    Object::Create("counter", canvas)->tag = "2075";
    Rewards::Grant({{2075, 100}});
    FlyingReward::FlyGoldItem("2075", {}, 100);
    // The 100 gems are stored but still flying when they are spent. Neither state may go to -100
    // now, nor the shown one to 100 when the icons land.
    Wallet::Pay({ItemIds::kGems, 100}, canvas->Get<Canvas>(), [] {});
    EXPECT_EQ(game.playInfo->zuanShi, 0);
    EXPECT_EQ(ShownMoney::Gems(), 0);
    Frames(180);
    EXPECT_EQ(game.UIInfo.zuanShi, 0);
}

TEST_F(RewardsTest, FlightsSettleWhenTheirSceneEnds) {
    Object::Create("counter", canvas)->tag = "2015";
    Object* effect = Object::Create("effect", canvas);
    FlyUIGold& shower = effect->Add<FlyUIGold>();
    shower.goldObj = Object::Create("start", canvas);
    for (int i = 0; i < 3; ++i) {
        shower.goldpos.emplace_back(Object::Create("stop", canvas));
        shower.goldCenterPos.emplace_back(Object::Create("bend", canvas));
    }
    int shown = game.UIInfo.gold;
    shower.FlyGold(7);
    std::vector<int> steps;
    for (int i = 0; i < 120; ++i) {
        Frames(1);
        // Notes a value only when it has risen above the last one, so frames without an arrival
        // add nothing.
        if (int now = game.UIInfo.gold - shown; steps.empty() ? now > 0 : now > steps.back())
            steps.push_back(now);
    }
    // Three stops share 7 pieces: 7 / 3 = 2 for each, and the third brings 2 + 1, hence 2, 4, 7.
    EXPECT_EQ(steps, (std::vector{2, 4, 7})) << "the last one brings what is left over";
    shower.FlyGold(7);
    Frames(50);
    // The second shower is cut off after 50 frames. What was still flying must be added when the
    // scene goes: 7 + 7 = 14 in all.
    Scene::Clear();
    EXPECT_EQ(game.UIInfo.gold, shown + 14);
    EXPECT_EQ(game.playInfo->gold, game.UIInfo.gold);
}

// Each amount arrives whole, in up to five icons. Points of an event count already.
TEST_F(RewardsTest, IconsBringTheWholeAmount) {
    for (const char* itemId : {"2015", "balloon"})
        Object::Create("spot", canvas)->tag = itemId;
    auto flying = [&] { return int(Scene::FindAll<FlyingReward>().size()); };
    struct Case {
        int amount, icons;
    };
    // An amount of 3 flies as three icons and 12 as five; zero and negative amounts fly none and
    // change nothing. Both kinds of flight are started, hence twice the icons, but only the one
    // for 2015 raises the gold.
    for (const Case& c : {Case{3, 3}, Case{12, 5}, Case{0, 0}, Case{-4, 0}}) {
        int shown = game.UIInfo.gold;
        FlyingReward::FlyGoldItem("2015", {}, c.amount);
        FlyingReward::FlySceneGoldItem("balloon", {}, c.amount);
        EXPECT_EQ(flying(), 2 * c.icons);
        EXPECT_EQ(game.UIInfo.gold, shown);
        Frames(120);
        EXPECT_EQ(flying(), 0);
        EXPECT_EQ(game.UIInfo.gold - shown, std::max(0, c.amount));
    }
    FlyingReward::FlyGoldItem("2075", {}, 7);
    EXPECT_EQ(game.UIInfo.zuanShi, game.playInfo->zuanShi + 7) << "nothing on the screen shows gems";
}

TEST_F(RewardsTest, AnEventsCurrencyIsPaidAtOnceAndOnlyOnce) {
    // The registered function can outlive this test, so what it counts in is static.
    static int s_flour = 0;
    Rewards::AddCurrency(77001, [](int count) { s_flour += count; });
    Object::Create("spot", canvas)->tag = "77001";
    EXPECT_FALSE(Rewards::Grant({{77001, 5}})) << "nothing for a plane";
    // Grant has paid the 5 already and Fly only shows them; if Fly paid too, the count would be
    // 10.
    Rewards::Fly({{77001, 5}}, {});
    Frames(120);
    EXPECT_EQ(s_flour, 5);
}

TEST_F(RewardsTest, CurrenciesTakenOutOfADialogNeedNoPlane) {
    int gold = game.playInfo->gold, shown = game.UIInfo.gold;
    auto dialog = DialogManager::Open<BaseDialog>("FreshConfigDlg");
    dialog->FlyItemToUIShip(dialog->Owner().Find("view/price/icon"), "2015", 30);
    EXPECT_EQ(game.playInfo->gold, gold + 30);
    EXPECT_EQ(dialog->Owner().Find("uipanelship"), nullptr);
    EXPECT_EQ(game.UIInfo.gold, shown + 30) << "there is no counter to fly to";
}

TEST_F(RewardsTest, AParcelIsTheirsWhenItOpensAndStaysForAMoment) {
    int gold = game.playInfo->gold, called = 0;
    auto dialog = DialogManager::Open<NewGetRewardDlg>("NewGetRewardDlg");
    dialog->InitRewardPanel({{2015, 30}, {9983, 5}}, [&] { ++called; });
    EXPECT_EQ(game.playInfo->gold, gold + 30);
    Frames(20);
    // The same tap is tried twice: after 20 frames it is ignored, after 60 it closes the dialog.
    Tap(0, -300);
    EXPECT_FALSE(dialog->Closing());
    Frames(40);
    Tap(0, -300);
    EXPECT_TRUE(dialog->Closing());
    Frames(30);
    EXPECT_EQ(called, 0) << "the costume is looked at first";
    // The callback waits beyond the closing: not yet after 30 frames, but once after 90. The gold
    // stays at 30 more, so closing doesn't pay again.
    Frames(60);
    EXPECT_EQ(called, 1);
    EXPECT_EQ(game.playInfo->gold, gold + 30);
}

TEST_F(RewardsTest, TheirBannerIsSeenWholeOnEachScreenAndWhenItChanges) {
    // The two ends of the banner in the coordinates of the view. Both must lie in the visible part
    // of the world at every width below.
    constexpr float kBegins = -580, kEnds = 490;
    Window::Resize(422, 750);
    Frames(1);
    auto dialog = DialogManager::Open<NewGetRewardDlg>("NewGetRewardDlg");
    dialog->InitRewardPanel({{60, 2}}, {});
    Frames(60);
    auto view = dialog->Owner().Find("view"), plane = dialog->Owner().Find("uipanelship");
    // The widths jump between narrow and wide while the dialog stays open, so the layout has to
    // follow each change and not only fit when it opens. The scale must stay above 0.75, so
    // shrinking alone can't pass.
    for (int width : {422, 1000, 1624, 750, 1334}) {
        SCOPED_TRACE(width);
        Window::Resize(width, 750);
        Frames(2);
        EXPECT_GT(view->LocalScale().x, 0.75f);
        for (float end : {kBegins, kEnds})
            EXPECT_TRUE(View::ShownNow().Holds(view->ToWorld({end, 0}).XY())) << end;
        EXPECT_LT((plane->Position() - view->Find("feiji")->Position()).Length(), 0.1f) << "it pulls the banner";
    }
}
