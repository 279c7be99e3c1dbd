/*
 * Opens land in several orders and asks after the steps whether something on it is hidden;
 * FromAbove::Hidden answers with an empty text when nothing is. Land opens through an OPENMAPTYPE
 * event with the row of its type, clouds by paying for one after another, and coasts by a
 * decoration event. One FromAbove stays in use while more land opens, so its answers have to
 * follow the changes.
 */
#include "FromAbove.h"
#include "game/core/EventManager.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/SeasonRows.h"
#include "game/core/rows/SeasonUnLockInfo.h"
#include "game/land/GridManager.h"
#include "game/shop/passes/Season.h"
#include "tests/game/calendar/EventTest.h"

namespace {
// Whatever lies on open land is seen, however far and in whatever order that has opened.
class SeenTest : public EventTest {
protected:
    void SetUp() override {
        // These come before the base class's SetUp, so that it already works with the size
        // FromAbove asks for.
        width = FromAbove::width, height = FromAbove::height;
        EventTest::SetUp();
    }
    static void Open(int type) { EventManager::dispatchEvent(EventType::OPENMAPTYPE, LandRows::GetMainUnLock(type)); }
};
}

TEST_F(SeenTest, OnAllLandsThatOpenOneAfterAnother) {
    const FromAbove above;
    EXPECT_EQ(above.Hidden(), "");
    for (const auto& area : LandRows::mainUnLockList())
        if (area->needRole >= 0) {
            Open(area->mapType);
            EXPECT_EQ(above.Hidden(), "") << "with land " << area->mapType;
        }
}

// Those of one level open as their player likes, and islands are bought whenever they can be.
TEST_F(SeenTest, InAnotherOrderToo) {
    for (int type : {25, 26, 27, 2, 3, 4, 5, 6, 7}) {
        Open(type);
        if (auto keeper = Scene::Find("isle" + ToText(type)))
            keeper->SetActive(false);
    }
    const FromAbove above;
    for (int type : {10, 9, 8, 13, 12, 11, 15, 14}) {
        Open(type);
        EXPECT_EQ(above.Hidden(), "") << "with land " << type;
    }
}

TEST_F(SeenTest, WhereCloudsLiftOneByOne) {
    Announce(Season::kId, 0, "28");
    Scene::Find("isle25")->SetActive(false);
    Open(GridManager::pirateBay);
    const FromAbove above;
    auto& game = GameData::Instance();
    // The loop ends because a turn pays exactly what the cloud needs, which moves GetCurOpenSeason
    // on. A plot that costs gems gets its exact price, too, and the same amount is taken off
    // again.
    for (auto cloud = SeasonRows::GetCurOpenSeason(); cloud; cloud = SeasonRows::GetCurOpenSeason()) {
        EXPECT_EQ(above.Hidden(), "") << "before cloud " << cloud->index;
        player().seasonGold = cloud->needPoint;
        EventManager::dispatchEvent(EventType::COLLECTSEASONGOLD, cloud);
        if (auto plot = LandRows::GetCurOpenZsDikuai(); plot && !plot->IsFree()) {
            player().zuanShi = plot->needZs;
            game.playInfoCtl.AddPlayInfoDiamond(-plot->needZs);
        }
    }
    EXPECT_EQ(above.Hidden(), "");
}

TEST_F(SeenTest, BesideACoastThatIsBuilt) {
    for (const auto& area : LandRows::mainUnLockList())
        if (area->needRole >= 0)
            Open(area->mapType);
    const FromAbove above;
    // The pairs name the shore first, but the event wants the coast first: {1, 1004} is sent as
    // (1004, 1, 9, false).
    for (auto [shore, coast] : {std::pair{1, 1004}, {1, 1101}, {1, 2001}, {2, 1001}, {2, 1102}, {3, 1002}, {4, 1003}}) {
        EventManager::dispatchEvent(EventType::DECORATIONBOARDEVENT, std::tuple(coast, shore, 9, false));
        EXPECT_EQ(above.Hidden(), "") << "with coast " << coast;
    }
}
