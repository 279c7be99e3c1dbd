/*
 * Plays a drinks event through its shared object, now by calling it, now by tapping its dialog.
 * The fixture announces event 41; a test then writes the situation it needs straight into
 * event.run (orders, picked fruit, points) and acts through Make, FindStand, FindMissing or the
 * dialog. What came of it is read from the map, from what the player owns or from the scene. As
 * the event object is shared, its run is cleared after each test, before the base fixture is torn
 * down.
 */
#include "engine/core/Lists.h"
#include "engine/widgets/Button.h"
#include "game/board/CollectUI.h"
#include "game/events/drinks/MakeDrinkEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/story/Stories.h"
#include "game/ui/BaseDialog.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class DrinksTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Announce(41);
        Quiet();
    }
    void TearDown() override {
        event.run.Clear();
        EventTest::TearDown();
    }
    static int On(const char* id) { return ItemCreateManager::Instance()->GetItemNumById(id); }
    static Object* Put(const char* id) { return ItemCreateManager::Instance()->CreateItemByPosition(id, {}); }
    // Replaces the first order, so the list must already hold one. A need is written as id and
    // count pairs with semicolons between them: "10613,2;10625,4" asks for two of the one and four
    // of the other.
    void Ask(const char* need, int points = 0, const char* pays = "2091,1") {
        event.run->drinklist[0] = std::make_shared<MakeDrinkTaskInfo>(
            MakeDrinkTaskInfo{.need = need, .rewardJf = points, .rewardItem = pays});
    }
    MakeDrinkEvent& event = MakeDrinkEvent::Instance();
};
}

TEST_F(DrinksTest, TheFirstDrinkTakesNothingFromTheMapAndOthersDo) {
    EXPECT_EQ(event.run->drinklist.at(0)->need, "10615,1");
    EXPECT_NE(event.Ready(), nullptr) << "with nothing on the map";
    Put("10613");
    // Only one 10613 lies on the map and the order asks for it, yet it is still there afterwards,
    // since the first drink takes nothing.
    Ask("10613,1;10615,1");
    EXPECT_EQ(event.Make(0).size(), 1u);
    EXPECT_EQ(On("10613"), 1);
    // Three lie there now, so an order for two leaves 3 - 2 = 1.
    Put("10613");
    Put("10613");
    Ask("10613,2");
    event.Make(0);
    EXPECT_EQ(On("10613"), 1);
    Ask("10613,2");
    // An order that can't be met in full returns nothing and takes nothing: the single 10613 isn't
    // used up towards the two.
    EXPECT_TRUE(event.Make(0).empty()) << "there is only one";
    EXPECT_EQ(On("10613"), 1);
    // Picked fruit is counted by kind, and index 3 stands for 10625: of five, the order takes
    // three and leaves two.
    event.run->yuanliao.assign(4, 5);
    Ask("10625,3");
    event.Make(0);
    EXPECT_EQ(event.run->yuanliao[3], 2) << "of what has been picked, too";
}

TEST_F(DrinksTest, PointsBringGuestsAndFruitOneStepAtATime) {
    // Each row has the points of one order and what is expected after it. The sum runs 95, 350,
    // 350, 1050, 3050. The third row adds no points and still brings a guest and a kind, while the
    // last adds 2000 and brings neither.
    struct { int points; size_t guests, kinds; } const kSteps[] = {
        {95, 1, 3}, {255, 2, 4}, {0, 3, 5}, {700, 3, 6}, {2000, 3, 6}};
    for (const auto& step : kSteps) {
        // Set again before each order, so that every row starts from the same state and no fruit
        // has to be gathered for it.
        event.run->isFree = false;
        Ask("10615,1", step.points);
        event.Make(0);
        EXPECT_EQ(event.run->drinklist.size(), step.guests) << step.points;
        EXPECT_EQ(event.run->yuanliao.size(), step.kinds) << step.points;
    }
    event.FindStand();
    EXPECT_EQ(On("10640"), 1);
    // Both counts are added up, so one leftover of either stand is enough to fail.
    EXPECT_EQ(On("10620") + On("10630"), 0);
}

// Whoever leaves meanwhile has their pay all the same, and a new guest is announced when the drink has been seen.
TEST_F(DrinksTest, ADrinkIsPaidBeforeItIsMixedAndTheNextGuestCanBeChosenMeanwhile) {
    // A new run has three kinds, so this entry becomes the fourth, which is 10625.
    event.run->yuanliao.push_back(10);
    // Despite its name, an order made while this is true does take its fruit: ten fall to eight
    // below.
    event.run->isFree = true;
    Ask("10625,2", 300, "2141,1");
    // Copies the pointer and not the order, so both guests share one and the same order. The
    // second is needed for the tap on order1.
    event.run->drinklist.push_back(event.run->drinklist[0]);
    event.Open();
    Play(1.5f);
    TapOn("MakeDrinkDlg/view/act");
    // No time is played between the tap and these checks, so fruit and pay must be settled by the
    // tap itself and not at the end of the mixing.
    EXPECT_EQ(event.GetYuanliaoNum("10625"), 8);
    EXPECT_EQ(Owned()["2141"], 1);
    const Button& make = *Scene::Find("MakeDrinkDlg/view/act")->Get<Button>();
    EXPECT_FALSE(make.Interactive());
    TapOn("MakeDrinkDlg/view/orders/order1");
    EXPECT_TRUE(Scene::Find("MakeDrinkDlg/view/orders/order1/chosedi"));
    Play(2);
    EXPECT_TRUE(Scene::Find("MakeDrinkDlg"));
    Play(5);
    EXPECT_FALSE(Scene::Find("MakeDrinkDlg"));
    Quiet();
    // Still one: neither the end of the mixing nor the closing of the dialog pays a second time.
    EXPECT_EQ(Owned()["2141"], 1);
}

TEST_F(DrinksTest, OnlyWhoAsksForTheNewStandHearsThatThereIsNoRoom) {
    // Creating an item gives null once there is no room, which ends the loop with a full map.
    while (Put("859"))
        ;
    event.run->yuanliao.assign(4, 0);  // the first lemons
    event.Open();
    Play(1);
    Scene::Find("MakeDrinkDlg")->Get<BaseDialog>()->CloseAction();
    Play(1);
    // Opening and closing the dialog stays silent about the full map; only the direct request
    // below brings the message.
    EXPECT_FALSE(Scene::Find("Canvas/PrefabUITips"));
    event.FindStand();
    EXPECT_TRUE(Scene::Find("Canvas/PrefabUITips"));
}

TEST_F(DrinksTest, WhoCannotBeServedYetIsLedToWhatIsMissing) {
    // The arrow is a child of the item it points at. The item is dereferenced unchecked, so it has
    // to be on the map when this is asked.
    auto isPointedAt = [](const char* id) { return bool(ItemCreateManager::Instance()->GetItemByItemId(id)->Find("jianTou")); };
    event.run->yuanliao.assign(4, 0);
    event.FindStand();
    Frames(60);
    event.FindStand();  // both are known by now
    EXPECT_TRUE(isPointedAt("10620"));
    EXPECT_FALSE(isPointedAt("10610")) << "there is fruit elsewhere";
    // Gives the arrow on 10620 time to go, because the next check wants it gone from there.
    Frames(300);
    auto find = [&](const char* need) {
        Ask(need);
        event.FindMissing(*event.run->drinklist[0]);
    };
    // Missing 10613 leads to 10610 and missing 10625 leads to 10620, the things on the map that
    // they come from.
    find("10613,2");
    EXPECT_TRUE(isPointedAt("10610"));
    EXPECT_FALSE(isPointedAt("10620"));
    find("10625,4");
    EXPECT_TRUE(isPointedAt("10620"));
    Put("10625");
    // Both kinds are missing, but a 10625 already lies on the map, so the arrow goes there rather
    // than to either source.
    find("10613,2;10625,4");
    EXPECT_TRUE(isPointedAt("10625")) << "it only has to be picked up";
}

TEST_F(DrinksTest, WhoLeftBeforeTheyHeardOfTheLemonsHearsOfThemAsLongAsTheBarIsOpen) {
    constexpr int kLemons = 3660;
    // Both lengths are read before the first round. The shifts add up, so the second absence ends
    // an hour beyond the whole length of the plan, and IsOpen gives the expected answer in either
    // case.
    for (int64_t away : {int64_t(3600), event.GetPlan().length}) {
        Stories::Await(kLemons);
        Clock::Shift(away);
        Enter();
        EXPECT_EQ(Holds(Stories::Due(), kLemons), event.IsOpen());
        Quiet();
    }
}

TEST_F(DrinksTest, OrdersGoOnAfterTheLastNumberAndWantOnlyWhatThereIs) {
    for (int served = 0, points = 0; served < 160; ++served) {
        // Before every serving, all orders on the list are checked: each thing asked for must be a
        // kind that is already available.
        for (const auto& guest : event.run->drinklist)
            for (const auto& need : MakeDrinkEvent::Needs(*guest)) {
                const auto& ids = event.Ingredients();
                // An id that is no ingredient gives the size of the list, an index past its last
                // entry.
                size_t kind = size_t(std::find(ids.begin(), ids.end(), ToText(need.itemId)) - ids.begin());
                ASSERT_LT(kind, event.run->yuanliao.size()) << "order " << event.run->orderId << " after " << points;
            }
        // Guests take turns. The remainder is taken anew each time because the list grows along
        // the way.
        size_t guest = size_t(served) % event.run->drinklist.size();
        points += event.run->drinklist[guest]->rewardJf;
        // Only the need is replaced, so that any order can be made without gathering; its points
        // stay and drive the event on.
        event.run->drinklist[guest]->need = "10615,1";
        event.run->isFree = false;
        event.Make(guest);
    }
    // 160 orders were served, so the number stands still at the last one while new orders keep
    // coming.
    EXPECT_EQ(event.run->orderId, 149);
}

TEST_F(DrinksTest, AShakenTreeKeepsWhatFindsNoRoom) {
    event.run->yuanliao.push_back(0);
    Object* tree = Put("10624");
    int had = On("10625");
    // Leaves exactly four cells free, fewer than the tree has fruit for.
    while (GlobalManager::mainMapCtl().ManyCellsLeft() > 4)
        Put("320");
    tree->Send("ClickPrefaItem");
    Play(1);
    EXPECT_EQ(On("10625") - had, 4);
    // The tree stays because it still holds what found no room.
    ASSERT_EQ(On("10624"), 1);
    ItemCreateManager::Instance()->GetItemByItemId("10625")->Send("ClickPrefaItem");
    Play(1);
    EXPECT_EQ(event.GetYuanliaoNum("10625"), 4) << "one tap takes all up";
    // The four cells are free again after the tap, so the tree can drop four more.
    tree->Send("ClickPrefaItem");
    Play(1);
    EXPECT_EQ(On("10625"), 4);
}

TEST_F(DrinksTest, WhatWasBakedComesByPlaneWhenTheLandIsFull) {
    event.run->cakeDropList = std::vector<std::string>(5, "10651");
    while (GlobalManager::mainMapCtl().hasIdleTile())
        Put("320");
    // One second past the end, with five 10651 still to be dropped and no cell to drop them on.
    Clock::Shift(event.LeftTime() + 1);
    Quiet();
    EXPECT_FALSE(event.HasRun());
    EXPECT_EQ(Owned()["1959"], 5) << "which are worth coins from now on";
}

TEST_F(DrinksTest, TheLastGiftComesAgainAndAgain) {
    size_t gifts = event.Gifts().size();
    event.run->jifenSum = 5000;
    EXPECT_GT(event.Gifts().size(), gifts);
    // However many points there are, the list grows until its last gift lies beyond them. That is
    // why nothing is ready any more after PayAll.
    EXPECT_GT(event.Gifts().back().needed, 5000);
    event.PayAll();
    EXPECT_FALSE(event.AnyReady());
}

TEST_F(DrinksTest, AGrandCakeBringsAGiftAlsoToWhoForgetsIt) {
    EXPECT_FALSE(event.CanGetSpecialReward());
    Put("10656");
    EXPECT_TRUE(event.CanGetSpecialReward());
    Clock::Shift(3 * 86400 + 1);
    Play(2);
    // The dialog comes up by itself after the end, and the run lasts until it is closed; closing
    // it pays the gift.
    ASSERT_NE(Scene::Find("MakeDrinkDlg"), nullptr);
    EXPECT_TRUE(event.HasRun());
    Close("MakeDrinkDlg");
    Play(1);
    EXPECT_FALSE(event.HasRun());
    const auto gift = MakeDrinkEvent::SpecialReward().front();
    EXPECT_EQ(Owned()[ToText(gift.itemId)], gift.itemNum);
    // The cake outlives the event and can still be traded by a tap, first through CollectUI and
    // then through the question in BalloonChange.
    ASSERT_EQ(On("10656"), 1);
    ItemCreateManager::Instance()->GetItemByItemId("10656")->Send("ClickPrefaItem");
    Play(1);
    ASSERT_NE(Scene::Find<CollectUI>(), nullptr);
    Scene::Find<CollectUI>()->collectCallBack();
    Play(1);
    TapOn("BalloonChange/view/okBtn");
    Play(1);
    EXPECT_EQ(On("10656"), 0) << "traded for an orb";
}
