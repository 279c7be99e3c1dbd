/*
 * Checks on the trial map how areas and locked cells open, and that both areas and items are there
 * when the scene is loaded again. Loading it twice within a test stands for a game that was killed
 * and restarted.
 */
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "engine/widgets/Button.h"
#include "game/board/BaseMapCtl.h"
#include "tests/game/GameTest.h"

namespace {
class BaseMapTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        Open();
    }
    static void Open() {
        Scene::Load("trialland");
        Frames(3);
    }
    static BaseMapCtl& Land() { return *Scene::Find<BaseMapCtl>(); }
    // Returns the first cell found in the given state, or null if there is none.
    static BaseMapCtl::Tile Find(bool locked) {
        for (const auto& [key, tile] : Land().Cells().m_openDic)
            if (tile->limit == locked)
                return tile;
        return nullptr;
    }
};
}

TEST_F(BaseMapTest, AreasOpenAndAreThereAfterAKill) {
    size_t first = Land().Cells().m_openDic.Count();
    ASSERT_GT(first, 0u);
    EXPECT_EQ(Land().Cells().idleList.size(), first) << "locked cells are free, too";
    Scene::Find("next")->Get<Button>()->Click();
    Frames(2);
    TakePicture("trialland");
    size_t both = Land().Cells().m_openDic.Count();
    EXPECT_GT(both, first);
    EXPECT_EQ(Store::Int("1"), 0) << "the main map's areas are its own";

    BaseMapCtl::Tile tile = Find(false);
    // An item takes its cell out of the idle list, which is why the list is one short of all cells
    // after the reload.
    tile->itemId = "60";
    Land().UpdateOpenMapDic(tile);
    EXPECT_EQ(Land().IsEmptyTile(*tile), -1);
    // Copied as text, since the reload builds the cells anew.
    std::string key = tile->localPos;
    Frames(2);
    Open();
    EXPECT_EQ(Land().Cells().m_openDic.Count(), both);
    EXPECT_EQ(Land().Cells().GetMapTileInfoByLocal(key)->itemId, "60");
    EXPECT_EQ(Land().Cells().idleList.size(), both - 1);
}

TEST_F(BaseMapTest, LocksOpenAroundAClearedCellUpToWhatIsFelled) {
    auto at = [](Cell cell) { return Land().Cells().GetMapTileInfoByLocal(cell.Key()); };
    BaseMapCtl::Tile grass = at({0, 1}), tree = at({0, -1});
    ASSERT_TRUE(grass && tree);
    grass->limit = tree->limit = true;
    tree->itemId = "1250";
    std::vector<std::string> next;
    Land().OpenNearTile("0,0,0", next);
    EXPECT_FALSE(grass->limit || tree->limit);
    // Both neighbours are unlocked, but the one with an item isn't passed on, so opening stops
    // there.
    EXPECT_EQ(next, std::vector<std::string>{grass->localPos});
}
