/*
 * Plays the mine on the main map through its scene object and its saved record. A tap opens its
 * panel or collects what it has found, and ClickCaiJi sets a worker on the next step. The helpers
 * pass the working time by moving the clock and running frames; the tests then look at the record,
 * the item count, the free workers or the mine's child objects.
 */
#include "MapTest.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaModel.h"
#include "game/land/MaxMineraItem.h"

namespace {
class MineTest : public MapTest {
protected:
    // Looked up anew at each call, since Enter loads the scene again and a kept reference would
    // belong to the old one.
    static MaxMineraItem& Mine() { return *Scene::Find("itemParent/MaxmineraItem")->Get<MaxMineraItem>(); }
    static Rec<KanFaStateInfo> Record() { return KanFaModel::Instance().GetKanFaStateInfo("-0.92,-5.44,0"); }
    static void TapMine() {
        // Nobody reaches the mine through news of a level, and one may follow another.
        for (Frames(60); auto level = Scene::Find("LevelDialog"); Frames(60))
            level->Destroy();
        // The view moves onto the mine first, because Tap turns a place on the map into a point on
        // the screen.
        View::Main()->Owner().SetPosition(Vec3(Mine().Owner().Position().XY()));
        Tap(Mine().Owner().Position() + Vec3(0, 0.6f));
    }
    static void WorkAStep() {
        TapMine();
        Mine().ClickCaiJi();
        Frames(100);  // the worker takes up his tool
        // The clock jumps over the working time; the frames after it let the mine notice that and
        // finish the step.
        Clock::SetNow(Clock::Now() + 200);
        Frames(300);
    }
};
}

TEST_F(MineTest, ANewOneStandsThereAfterTheLastStep) {
    player().tiLi = 100;
    int items = ItemCreateManager::Instance()->Count(), steps = int(ProducerRows::GetKanFaInfoByItemId("12101").size());
    for (int step = 1; step <= steps; ++step) {
        WorkAStep();
        ASSERT_EQ(Record()->state, KanFaStateInfo::Done) << step;
        EXPECT_EQ(Record()->step, step);
        EXPECT_EQ(GameData::Instance().playInfoCtl.GetFreeWorkNum(), int(player().workers.size()));
        Enter();  // what it has found waits
        int found = int(Record()->dropList.size());
        EXPECT_GT(found, 1);
        TapMine();
        Frames(60);
        // The expected count grows within the comparison: with 40 things before and 3 found, 43 is
        // expected here, and the next step counts on from 43.
        EXPECT_EQ(ItemCreateManager::Instance()->Count(), items += found);
    }
    EXPECT_EQ(Record()->step, 0);
    TapMine();
    EXPECT_TRUE(Mine().Owner().Find("CaiJiTips")) << "it can be worked again";
}

TEST_F(MineTest, AQuickFingerTakesWhatIsFoundBeforeTheWorkerHasPutAwayHisTool) {
    player().tiLi = 100;
    TapMine();
    Mine().ClickCaiJi();
    Frames(100);
    const int items = ItemCreateManager::Instance()->Count();
    Clock::SetNow(Clock::Now() + 200);
    // A single frame, so that the time is up but the record still says Working when the click
    // comes.
    Frames(1);
    ASSERT_EQ(Record()->state, KanFaStateInfo::Working);
    Mine().Owner().Send("ClickPrefaItem");
    EXPECT_GT(ItemCreateManager::Instance()->Count(), items);
    EXPECT_EQ(Record()->step, 1);
    Frames(300);
    EXPECT_EQ(Record()->step, 1) << "and no second step is done for it";
}

TEST_F(MineTest, WhatItGivesLandsBesideIt) {
    constexpr const char* kAlone = "2014";  // there is no other beside which it could lie
    WorkAStep();
    Record()->dropList = {kAlone};
    // Picked before the tap, because the tap puts something on the map and the answer could then
    // be another cell.
    const auto cell = GlobalManager::mainMapCtl().GetNearTile(Grid::At(Mine().Owner().Position()), 1).front();
    TapMine();
    EXPECT_EQ(cell->itemId, kAlone);
}

TEST_F(MineTest, ItsWorkerStaysWithItAfterAStart) {
    player().tiLi = 100;
    TapMine();
    Mine().ClickCaiJi();
    Frames(10);
    Enter();
    Frames(200);
    EXPECT_EQ(GameData::Instance().playInfoCtl.GetFreeWorkNum(), int(player().workers.size()) - 1);
}

TEST_F(MineTest, ItsWorkerIsShownToWhoWaitsForOne) {
    player().tiLi = 100;
    TapMine();
    Mine().ClickCaiJi();
    // Whoever is still free, with state 0, is given 20 to go, more than the 15 the clock then
    // moves by.
    for (const auto& worker : player().workers)
        if (worker->state == 0)
            worker->state = 1, worker->leftTime = 20;
    Clock::Shift(15);
    Frames(90);
    Hooks::showTip(Texts::workersAreBusy);
    EXPECT_TRUE(Mine().Owner().Find("jianTou"));
}

TEST_F(MineTest, ItsBarMakesWayForThePanel) {
    WorkAStep();
    auto bar = [] { return Mine().Owner().Find("progress")->Active(); };
    EXPECT_FALSE(bar()) << "what it has found waits";
    TapMine();
    Frames(60);
    EXPECT_TRUE(bar());
    TapMine();
    EXPECT_FALSE(bar());
    TapMine();
    Frames(2);
    EXPECT_TRUE(bar());
}

TEST_F(MineTest, ItsPanelKeepsClearOfTheLineAtTheBottom) {
    constexpr float kLine = 85.f / 750;
    TapMine();
    TapMine();
    Frames(60);
    // With the view 4.5 above it the mine sits low on the screen. TapMine would centre it again,
    // hence the plain Tap.
    View::Main()->Owner().SetPosition(Vec3(Mine().Owner().Position().XY()) + Vec3(0, 4.5f));
    Tap(Mine().Owner().Position() + Vec3(0, 0.6f));
    Frames(60);
    auto button = Mine().Owner().Find("CaiJiTips/view/btn");
    ASSERT_TRUE(button);
    const Vec3 foot = button->ToWorld({0, -button->Size().y / 2});
    EXPECT_GT(View::Main()->WorldToView(foot).y, kLine);
}

TEST_F(MineTest, GivesMagicThingsOnlyWhileSomebodyNeedsThem) {
    auto magic = [] {
        int count = 0;
        for (const std::string& id : Record()->dropList) {
            std::string family = ItemRows::GetItemInfoById(id)->itemType;
            count += family == "264" || family == "266";
        }
        return count;
    };
    WorkAStep();
    EXPECT_EQ(magic(), 0);
    // The first finds are collected before the need is entered in magicLeft, so the second count
    // covers only what the second step found.
    TapMine();
    Frames(60);
    struct Pot : Living {
    } pot;
    MaxMineraItem::magicLeft.Add(1, &pot, [] { return 3600; });
    WorkAStep();
    EXPECT_EQ(magic(), 2);
}
