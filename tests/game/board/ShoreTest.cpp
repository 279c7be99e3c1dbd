#include "game/board/Shore.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/world/Grid.h"

// A land of twenty cells by twenty, on every screen and at every zoom: however far a player looks out to sea, a good part of
// the screen is land, and all of the land can be brought to where no button covers it.
TEST(ShoreTest, ASmallLandNeverLeavesTheScreen) {
    std::vector<Vec2> land;
    for (int x = -10; x < 10; ++x)
        for (int y = -10; y < 10; ++y)
            land.push_back(Grid::Centre({x, y}).XY());
    Shore shore(land);
    for (float aspect : {1.33f, 1.78f, 2.17f})
        for (float size : {3.4f, 5.3f, 7.5f}) {
            Vec2 window{size * aspect, size};
            auto shows = [&](Vec2 centre, Vec2 place, float part) {
                return std::abs(place.x - centre.x) <= window.x * part && std::abs(place.y - centre.y) <= window.y * part;
            };
            for (Vec2 far : {Vec2(99, 0), Vec2(-99, 0), Vec2(0, 99), Vec2(0, -99), Vec2(99, 70), Vec2(-99, 70), Vec2(-99, -99)}) {
                Vec2 centre = shore.Nearest(far, window);
                auto shown = std::ranges::count_if(land, [&](Vec2 place) { return shows(centre, place, 1); });
                float covered = float(shown) * Grid::width * Grid::height / 2, all = window.x * window.y * 4;
                EXPECT_GT(covered / all, 0.2f) << aspect << ", " << size << ": " << far.x << ", " << far.y;
            }
            for (Vec2 place : land)
                EXPECT_TRUE(shows(shore.Nearest(place, window), place, 0.6f)) << aspect << ", " << size << ": " << place.x << ", " << place.y;
        }
}

// A land that runs down to the right: what lies at its lower edge isn't hidden by the line that speaks of it.
TEST(ShoreTest, WhatTheMapLeadsToStaysOutOfTheFootOfTheScreen) {
    std::vector<Vec2> land;
    for (int x = -16; x < 16; ++x)
        for (int y = -4; y < 4; ++y)
            land.push_back(Grid::Centre({x, y}).XY());
    const Shore shore(land, 2);
    for (const float size : {3.4f, 5.3f, 7.5f}) {
        const Vec2 window{size * 1.78f, size};
        const auto isHidden = [&](Vec2 place, Vec2 centre) { return centre.y - place.y > 0.56f * size; };
        EXPECT_GT(std::ranges::count_if(land, [&](Vec2 place) { return isHidden(place, shore.Nearest(place, window)); }), 0) << size;
        EXPECT_EQ(std::ranges::count_if(land, [&](Vec2 place) { return isHidden(place, shore.BestFor(place, window)); }), 0) << size;
    }
}

TEST(ShoreTest, AnyLandHasOne) {
    EXPECT_EQ(Shore().Nearest({3, 4}, {1, 1}), Vec2(3, 4));
    EXPECT_EQ(Shore({{1, 2}}).Nearest({3, 4}, {1, 1}), Vec2(1, 2));
    EXPECT_NEAR(Shore({{0, 0}, {10, 0}}).Nearest({4, 5}, {1, 1}).y, 0, 0.01f);
}
