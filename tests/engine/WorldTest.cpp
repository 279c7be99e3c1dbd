/*
 * Checks the grid's arithmetic and what tile maps, clouds and roads put on the screen. The grid
 * tests need no objects at all. The map and cloud tests change objects, run frames with Frames()
 * and then read Drawing::LastFrame(), so a count speaks only of the last frame that was run. The
 * road tests run no frame: they paint straight into a vector of quads and measure its geometry.
 */
#include "Screen.h"

#include "engine/draw/Atlas.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Painter.h"
#include "engine/world/Grid.h"
#include "engine/world/Road.h"
#include "engine/world/TileMap.h"

TEST(GridTest, CellsAndPlacesAgree) {
    for (Cell cell : {Cell{0, 0}, Cell{5, -3}, Cell{-2, 6}, Cell{-40, -40}}) {
        Vec3 corner = Grid::ToWorld(cell), middle = Grid::Centre(cell);
        EXPECT_EQ(Grid::At(middle), cell);
        // ToWorld gives the lowest corner of a cell, so a point just above it is inside.
        EXPECT_EQ(Grid::At(corner + Vec3(0, 0.01f)), cell);
        // At the height of the centre a cell reaches half its width to either side: 0.49 is still
        // in, 0.51 is in a neighbour.
        EXPECT_EQ(Grid::At(middle + Vec3(Grid::width * 0.49f, 0)), cell);
        EXPECT_NE(Grid::At(middle + Vec3(Grid::width * 0.51f, 0)), cell);
        EXPECT_EQ(Cell::Of(cell.Key()), cell);
    }
    // The corner itself is shared with neighbours, and rounding could give it to one of them; 120
    // by 120 cells on both sides of zero must each get their own back. ASSERT ends the test at the
    // first miss instead of printing thousands.
    for (int x = -60; x < 60; ++x)
        for (int y = -60; y < 60; ++y)
            for (float above : {0.f, 0.53f})
                ASSERT_EQ(Grid::At(Grid::ToWorld({x, y}) + Vec3(0, above)), (Cell{x, y})) << "at the edge and above";
    EXPECT_GT(Grid::ToWorld({1, 0}).x, 0) << "x grows to the upper right";
    EXPECT_LT(Grid::ToWorld({0, 1}).x, 0);
    // A key has exactly three whole numbers: none may be missing, empty or a letter, and a fourth
    // is refused.
    for (const char* bad : {"", "1,2", "1,2,x", "1,2,3,4", "1,,3"})
        EXPECT_FALSE(Cell::IsKey(bad)) << bad;
    // -0.735 has no exact float, so the text must carry enough digits to read back the very same
    // value.
    Vec3 point{1.25f, -0.735f, 0};
    EXPECT_EQ(Grid::Read(Grid::Write(point)), point);
}

namespace {
class TileMapTest : public ScreenTest {};
}

TEST_F(TileMapTest, RepaintOnlyWhatChanged) {
    TileMap& map = Object::Create("ground")->Add<TileMap>();
    for (int x = 0; x < 40; ++x)
        for (int y = 0; y < 40; ++y)
            map.Set({x, y}, "grass");
    Frames(1);
    // The first frame paints the new map; in the second nothing has changed, so it must paint
    // nothing.
    Frames(1);
    EXPECT_EQ(Drawing::LastFrame().painted, 0);
    map.Clear({12, 12});
    EXPECT_FALSE(map.Has({12, 12}));
    Frames(1);
    EXPECT_LE(Drawing::LastFrame().painted, 2);
}

TEST_F(TileMapTest, LandEndsWhereNoShownMapGoesOn) {
    TileMap& first = Object::Create("first")->Add<TileMap>();
    TileMap& second = Object::Create("second")->Add<TileMap>();
    first.Set({0, 0}, "grass");
    first.Set({0, -1}, "fog");
    second.Set({-1, 0}, "sand");
    // IsLand is asked of all maps together: the sand is in the second one. Fog is a tile too, but
    // no land.
    EXPECT_TRUE(TileMap::IsLand({-1, 0}));
    EXPECT_FALSE(TileMap::IsLand({0, -1}));
    Frames(2);
    second.Clear({-1, 0});
    Frames(1);
    EXPECT_EQ(Drawing::LastFrame().painted, 4) << "the neighbour's map shows its edge now";
    EXPECT_FALSE(TileMap::IsLand({-1, 0}));
    // A map that isn't shown no longer counts as land, yet its bounds still span both its cells,
    // the fog included.
    first.Owner().SetActive(false);
    EXPECT_FALSE(TileMap::IsLand({0, 0}));
    EXPECT_EQ(first.Bounds().Centre(), (Grid::Centre({0, 0}) + Grid::Centre({0, -1})).XY() / 2);
}

namespace {
// With graphics as players have them
class CloudsTest : public ScreenTest {
protected:
    static void SetUpTestSuite() { ASSERT_TRUE(App::Open({.title = "test", .assets = ASSETS, .headless = true})); }
};
}

TEST_F(CloudsTest, CloudsAreDrawnIntoATextureOnce) {
    // A trial canvas: a negative number means that none could be made. Otherwise it is given back
    // at once, since only the answer matters.
    if (int canvas = Atlas::Canvas(-1, 8, 8); canvas < 0)
        GTEST_SKIP() << "these graphics can't";
    else
        Atlas::Release(canvas);
    TileMap& fog = Object::Create("fog")->Add<TileMap>();
    for (int x = 0; x < 16; ++x)
        for (int y = 0; y < 16; ++y)
            fog.Set({x, y}, "fog");
    Frames(2);
    // The fog has 16 by 16 cells, so even one quad a cell would make 256, far above these 48.
    constexpr int kFew = 4 * 12;
    EXPECT_LE(Drawing::LastFrame().quads, kFew) << "strips of each piece of the map, not clouds";
    View::Main()->Owner().SetPosition({500, 0});
    Frames(2);
    EXPECT_EQ(Drawing::LastFrame().quads, 0);
    View::Main()->Owner().SetPosition({});
    Frames(2);
    EXPECT_GT(Drawing::LastFrame().quads, 0) << "their textures come back";
    EXPECT_LE(Drawing::LastFrame().quads, kFew);
}

namespace {
class OpenRoad : public Road {
public:
    using Road::Paint;
};
COMPONENT(OpenRoad, Road);

class RoadTest : public ScreenTest {
protected:
    // Each call makes a road of its own and a fresh vector, so the quads of an earlier road never
    // mix in.
    static std::vector<PaintedQuad> Painted(const std::vector<Vec2>& places) {
        auto& road = Object::Create("road")->Add<OpenRoad>();
        road.Lay(places, 1, "world/road");
        std::vector<PaintedQuad> quads;
        Painter painter(quads, 75);
        road.Paint(painter);
        return quads;
    }
};
}

TEST_F(RoadTest, GoesThroughAllItsPlacesWithoutAGap) {
    // Only whole pairs count: "x" and the triple "6,-1,0" are left out.
    EXPECT_EQ(Road::Places("0,0 2.5,-1 x 6,-1,0"), (std::vector<Vec2>{{0, 0}, {2.5f, -1}}));
    // A road needs two different places; with none, one, or the same one twice there is no length
    // to paint.
    EXPECT_TRUE(Painted({}).empty());
    EXPECT_TRUE(Painted({{1, 1}}).empty());
    EXPECT_TRUE(Painted({{1, 1}, {1, 1}}).empty());
    std::vector<Vec2> places{{0, 0}, {3, 0.4f}, {4, 3}, {9, 3}};
    auto quads = Painted(places);
    for (Vec2 place : places) {
        float nearest = 1e6f;
        for (const PaintedQuad& quad : quads) {
            // Corners 0 and 1 are the near end of a quad, 2 and 3 the far end. Their midpoints
            // give the middle line, which is walked in tenths to find how close it comes to the
            // place.
            Vec2 from = (quad.places[0] + quad.places[1]) / 2, to = (quad.places[2] + quad.places[3]) / 2;
            for (float part = 0; part <= 1; part += 0.1f)
                nearest = std::min(nearest, (from + (to - from) * part - Road::ToWorld(place)).Length());
        }
        EXPECT_LT(nearest, 0.06f) << place.x;
    }
    // Written as i + 1 < size because size() - 1 would wrap round to a huge number if there were
    // no quads.
    for (size_t i = 0; i + 1 < quads.size(); ++i) {
        EXPECT_LT((quads[i].places[3] - quads[i + 1].places[0]).Length(), 1e-4f) << i;
        EXPECT_LT((quads[i].places[2] - quads[i + 1].places[1]).Length(), 1e-4f) << i;
        // Compared within one quad only: from one quad to the next the picture may jump back to
        // its start.
        EXPECT_LT(quads[i].uvs[0].x, quads[i].uvs[3].x) << "the picture goes on, or begins again";
    }
}
