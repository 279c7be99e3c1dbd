/*
 * Checks ways over a small field: how long they are, where they end when the goal can't be
 * reached, and that equal choices don't depend on the order in which the cells were set. Each
 * expected length counts both the first and the last cell.
 */
#include "game/board/PathFinder.h"

#include <gtest/gtest.h>

namespace {
// A pond in the middle, "#", and an island that nobody reaches.
class PathFinderTest : public testing::Test {
protected:
    static PathFinder Field(PathFinder::Steps steps) {
        static const char* kRows[] = {"......", ".####.", ".#..#.", ".####.", "......"};
        PathFinder paths(steps);
        for (int y = 0; y < 5; ++y)
            for (int x = 0; x < 6; ++x)
                paths.Set({x, y}, kRows[y][x] == '.');
        return paths;
    }
};
}

TEST_F(PathFinderTest, GoesRoundWhatIsInTheWayAndThroughWhenItHasGone) {
    PathFinder paths = Field(PathFinder::Straight);
    auto round = paths.Find({0, 1}, {5, 1});
    EXPECT_TRUE(round.reached);
    // Up to row 0, along its six cells and down again: 1 + 6 + 1 = 8. With the pond's upper edge
    // opened, the straight row takes 6.
    EXPECT_EQ(round.cells.size(), 8u);
    EXPECT_EQ(round.cells.front(), (Cell{0, 1}));
    EXPECT_EQ(round.cells.back(), (Cell{5, 1}));
    for (int x = 1; x < 5; ++x)
        paths.Set({x, 1}, true);
    EXPECT_EQ(paths.Find({0, 1}, {5, 1}).cells.size(), 6u);
    EXPECT_EQ(Field(PathFinder::Crosswise).Find({0, 1}, {5, 1}).cells.size(), 8u) << "nobody squeezes past a corner of the pond";
}

TEST_F(PathFinderTest, ComesAsNearAsItCan) {
    PathFinder paths = Field(PathFinder::Straight);
    auto shore = paths.Find({0, 0}, {3, 2});
    EXPECT_FALSE(shore.reached);
    // Counted in cells (3, 0) would be nearer, two steps against three, but distance is measured
    // between places on the screen.
    EXPECT_EQ(shore.cells.back(), (Cell{2, 0})) << "as one sees it, not counted in cells";
    EXPECT_EQ(paths.Find({0, 0}, {30, 4}).cells.back(), (Cell{5, 0})) << "a place without ground";
    // From the island no step brings one nearer, so the way is just its start.
    EXPECT_EQ(paths.Find({2, 2}, {0, 0}).cells.back(), (Cell{2, 2}));
    EXPECT_LT(paths.Find({0, 0}, {5, 4}, 3).cells.size(), 4u) << "it looks at three cells only";
}

TEST_F(PathFinderTest, OfEqualWaysItTakesTheSameAlways) {
    PathFinder forwards(PathFinder::Crosswise), backwards(PathFinder::Crosswise);
    for (int i = 0; i < 64; ++i) {
        forwards.Set({i % 8, i / 8}, true);
        backwards.Set({(63 - i) % 8, (63 - i) / 8}, true);
    }
    EXPECT_EQ(forwards.Find({0, 3}, {7, 5}).cells, backwards.Find({0, 3}, {7, 5}).cells);
    // Both bushes are two cells from (3, 3), so only a fixed rule for ties gives both fields the
    // same answer.
    auto isBush = [](Cell cell) { return cell == Cell{5, 3} || cell == Cell{3, 5}; };
    EXPECT_EQ(forwards.FindAny({3, 3}, isBush).cells, backwards.FindAny({3, 3}, isBush).cells);
    // Unlike Find, it offers no way to somewhere near when nothing fits.
    EXPECT_TRUE(forwards.FindAny({3, 3}, [](Cell) { return false; }).cells.empty());
    EXPECT_EQ(forwards.Nearest(Grid::Centre({9, 4})), (Cell{7, 3}));
    EXPECT_FALSE(PathFinder().Nearest({}));
}
