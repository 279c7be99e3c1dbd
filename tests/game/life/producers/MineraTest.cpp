// The mines of the mine events
#include "game/board/FellingItem.h"
#include "game/core/EventManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/MineraItem.h"
#include "tests/game/play/MapTest.h"

namespace {
// Keeps one mine on the land for a run that starts at the present clock time. Mine() looks it up
// by item id on each call, so a null means that it has gone.
class MineraTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        // The lambda reads m_run when it is called, so it can be added before the id and the start
        // time are filled in. For another mine or start time it leaves run as it was.
        MineraItem::runOf.Add(&m_plan, [this](int mineId, int64_t starTime, MineraItem::Run& run) {
            if (mineId == m_run->mineId && starTime == m_run->starTime)
                run = m_run;
        });
        m_run->mineId = 3;
        m_run->itemId = 1754;
        m_run->starTime = Clock::Now();
        MineraItem::Place(m_run);
        Frames(10);
    }
    static Object* Mine() { return ItemCreateManager::Instance()->GetItemByItemId("1754"); }
    static FellingItem& Item() { return *PartOf<FellingItem>(Mine()); }
    static void Wait(int seconds) {
        Clock::Shift(seconds);
        Frames(200);
    }

    MineraItem::Run m_run = std::make_shared<MineActiviTyInfo>();
    Living m_plan;
};
}

TEST_F(MineraTest, GoesWhenItsRunIsOver) {
    Enter();
    ASSERT_TRUE(Mine());
    EXPECT_TRUE(Mine()->Find("LimitTime"));
    Wait(1900);
    EXPECT_FALSE(Mine());
}

TEST_F(MineraTest, StandsWhereOneSeesIt) {
    Object* thing = ItemCreateManager::Instance()->CreateItemByPosition("60", {});
    Frames(60);
    const std::string cell = Mine()->Get<BaseItem>()->Tile()->localPos;
    // The thing stands one unit below the mine, so its open bubble covers the mine's old cell.
    // Placing the run again has to choose another cell.
    thing->SetPosition(Mine()->Position() - Vec3(0, 1));
    thing->Get<BaseItem>()->ShowItemTips("60");
    Mine()->Send("DestroyItem");
    Frames(2);
    Object* mine = MineraItem::Place(m_run);
    ASSERT_TRUE(mine);
    EXPECT_NE(mine->Get<BaseItem>()->Tile()->localPos, cell) << "behind that bubble";
}

TEST_F(MineraTest, WaitsForItsWorkerAndItsHarvest) {
    player().tiLi = 100;
    // After 1780 s the mine still takes a worker. At 1840 s it stands on with its harvest, and it
    // goes when that is taken.
    Clock::Shift(1780);
    Item().ClickCaiJi();
    Wait(60);
    ASSERT_TRUE(Mine());
    Item().ClickPrefaItem();
    Frames(200);
    EXPECT_FALSE(Mine());
}

TEST_F(MineraTest, GivesWayToTheNextRun) {
    // An event that carries a blank run matches nothing here, so the mine stays.
    EventManager::dispatchEvent(EventType::REMOVESUPERMINEEVENT, std::make_shared<MineActiviTyInfo>());
    Frames(10);
    EXPECT_TRUE(Mine());
    EventManager::dispatchEvent(EventType::REMOVESUPERMINEEVENT, m_run);
    Frames(10);
    EXPECT_FALSE(Mine());
}

TEST_F(MineraTest, AsksForTheNextRunWhenItIsWorkedOut) {
    player().tiLi = 1000;
    while (Mine()) {
        Item().ClickCaiJi();
        Wait(40);
        Item().ClickPrefaItem();
        Frames(100);
    }
    EXPECT_TRUE(m_run->isComplete);
}
