/*
 * Plays the small board of the prototype scene and looks in on the gallery scene. SetUp loads a
 * fresh board for each test; Keep thins it out to a known few items, Drag carries one of them, and
 * Kinds counts what the board then lists by id. Tests that need another start load the scene
 * again, because Keep can only take items away.
 */
#include <map>
#include <set>

#include "engine/anim/Figure.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/draw/View.h"
#include "game/board/PrefabGrid.h"
#include "game/board/PrefabItem.h"
#include "tests/game/GameTest.h"
#include "tests/game/ui/TestPanel.h"

namespace {
class PrototypeTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        Scene::Load("prototype");
        Frames(3);
    }
    // Looked up on each call, since a test may load the scene again and a kept reference would
    // point to the old board.
    static GameMapCtl& Board() { return *Scene::Find<GameMapCtl>(); }
    static std::map<std::string, int> Kinds() {
        std::map<std::string, int> kinds;
        for (const auto& item : Board().Items())
            ++kinds[item->itemId];
        return kinds;
    }
    // Only these stay: as many in a row, and one apart.
    static void Keep(int row) {
        // Walks over a copy, because RemoveInList changes the board's own list on the way.
        for (const auto& item : std::vector(Board().Items())) {
            Cell cell = item->worldtile.LocalPlace;
            // Keep(4) leaves x up to 0 in the row y = -2, so -3 to 0, and with the one apart that
            // makes five.
            if ((cell.y == -2 && cell.x < -3 + row) || cell == kApart)
                continue;
            // Off the list first, so that the board doesn't list an item that is already
            // destroyed.
            Board().RemoveInList(*item);
            item->Owner().Destroy();
        }
        Frames(2);
    }
    static void Drag(Cell from, Cell to) {
        Input::Press(0, View::ToScreen(Grid::Centre(from)));
        Frames(2);
        for (float part : {0.3f, 0.7f, 1.f}) {
            Input::Move(0, View::ToScreen(Grid::Centre(from) + (Grid::Centre(to) - Grid::Centre(from)) * part));
            Frames(10);
        }
        TakePicture("prototype");
        Input::Release(0);
        // Gives a merge, a swap or a way back a second and a half to finish before the test looks.
        Frames(90);
    }
    static constexpr Cell kApart{-2, 0};
};
}

// Four in the row and the one dropped on them make five, which become two of 110. Three and one
// make four: three become one 110 and the fourth stays 100.
TEST_F(PrototypeTest, FiveMakeTwoAndFourMakeOneAndLeaveOne) {
    EXPECT_EQ(Kinds(), (std::map<std::string, int>{{"100", 20}}));
    Keep(4);
    Drag(kApart, {-2, -2});
    EXPECT_EQ(Kinds(), (std::map<std::string, int>{{"110", 2}}));

    Scene::Load("prototype");
    Frames(3);
    Keep(3);
    Drag(kApart, {-2, -2});
    EXPECT_EQ(Kinds(), (std::map<std::string, int>{{"100", 1}, {"110", 1}}));
}

TEST_F(PrototypeTest, ItemsSwapMoveAndComeBackFromTheWater) {
    Keep(1);
    // These refs follow the items, not the cells, so they tell after a swap which of two equal
    // items went where.
    auto apart = Ref<PrefabItem>(Board().GetItemByLocalPlace(kApart)), first = Ref<PrefabItem>(Board().GetItemByLocalPlace({-3, -2}));
    ASSERT_TRUE(apart && first);
    Drag(kApart, {-3, -2});
    EXPECT_EQ(apart->worldtile.LocalPlace, (Cell{-3, -2}));
    EXPECT_EQ(first->worldtile.LocalPlace, kApart);
    // After the swap it is the first item that lies on the cell apart, so this drag moves that
    // one.
    Drag(kApart, {2, 2});
    EXPECT_EQ(first->worldtile.LocalPlace, (Cell{2, 2}));
    Drag({2, 2}, {5, 2});
    EXPECT_EQ(first->worldtile.LocalPlace, (Cell{2, 2}));
}

TEST_F(PrototypeTest, TwoFingersMergeAnItemOnce) {
    Keep(4);
    // Leaves three in the row and two single ones, one for each finger.
    Drag({0, -2}, {2, 2});
    // Leaves the finger down, so that both items hang over the row at once.
    auto carry = [](int finger, Cell from, Cell to) {
        Input::Press(finger, View::ToScreen(Grid::Centre(from)));
        Frames(2);
        Input::Move(finger, View::ToScreen(Grid::Centre(to)));
        Frames(5);
    };
    carry(0, kApart, {-2, -2});
    carry(1, {2, 2}, {-3, -2});
    Input::Release(0);
    Frames(2);
    Input::Release(1);
    Frames(150);
    // Five items less the three that merged leave two; an item used by both fingers would upset
    // this sum.
    EXPECT_EQ(Kinds(), (std::map<std::string, int>{{"100", 2}, {"110", 1}}));
}

TEST_F(PrototypeTest, TestersPutAnItemIntoTheMiddle) {
    TestPanel tester;
    Scene::Load("prototype");
    Frames(3);
    EXPECT_EQ(Scene::Find("fourPrefab")->Position().XY(), Vec2());
    Object& grid = Scene::Find<PrefabGrid>()->Owner();
    TestPanel::Press(23, "no such thing");
    EXPECT_TRUE(grid.Children().empty());
    TestPanel::Press(23, "110");
    ASSERT_EQ(grid.Children().size(), 1u);
    EXPECT_EQ(grid.ChildAt(0)->Get<PrefabItem>()->itemId, "110");
    EXPECT_EQ(grid.ChildAt(0)->Position().XY(), Vec2());
    TakePicture("prototype_tester");
}

TEST_F(PrototypeTest, ACloudBreathesWhenItIsTappedAndALeafFallsAway) {
    auto breathes = [](Cell tapped) {
        auto clouds = Scene::Find("clouds");
        Input::Press(0, View::ToScreen(Grid::Centre(tapped)));
        Frames(2);
        Input::Release(0);
        Frames(10);
        return clouds->LocalScale().x > 1.02f;
    };
    // Takes a cell from the tile map itself, so the test doesn't depend on where the clouds are
    // drawn.
    Cell cloud = Scene::Find("clouds")->Get<TileMap>()->Tiles().begin()->first;
    EXPECT_TRUE(breathes(cloud));
    // The scale must be back at exactly 1, or the tap beside the clouds would be measured against
    // a breath still under way.
    Frames(40);
    EXPECT_EQ(Scene::Find("clouds")->LocalScale().x, 1);
    EXPECT_FALSE(breathes({0, 0}));

    ASSERT_TRUE(Scene::Find("leaf"));
    // Set far down, so that two seconds are enough for it to disappear.
    Scene::Find("leaf")->SetPosition({0, -16.9f});
    Frames(120);
    EXPECT_FALSE(Scene::Find("leaf"));
}

TEST_F(PrototypeTest, InTheGallerySomebodyWalksRoundAndRests) {
    SetLogInfo(true);
    testing::internal::CaptureStderr();
    Scene::Load("gallery");
    Frames(30);
    SetLogInfo(false);
    EXPECT_NE(testing::internal::GetCapturedStderr().find("ItemExcel/itemList: "), std::string::npos);
    auto walker = Scene::Find("Canvas/walker");
    ASSERT_TRUE(walker);
    Vec3 home = walker->LocalPosition();
    std::set<std::string> clips;
    // Looks 100 times, 6 frames apart, which makes ten seconds. The set must match exactly, so an
    // unexpected clip fails as well as a missing one.
    for (int i = 0; i < 100; ++i) {
        clips.insert(walker->Get<Figure>()->Playing());
        Frames(6);
    }
    TakePicture("gallery");
    EXPECT_EQ(clips, (std::set<std::string>{"43stand", "43walk", "43walk2", "b_walk", "b_walk2"}));
    Frames(10);
    // Home was noted 610 frames earlier, 600 in the loop and 10 after it; other counts would catch
    // the walker elsewhere on the round.
    EXPECT_NEAR((walker->LocalPosition() - home).XY().Length(), 0, 1) << "home again";
}
