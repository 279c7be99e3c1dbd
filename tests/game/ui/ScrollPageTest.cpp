/*
 * Drives a pager of three pages by arrows, swipes and direct calls, and checks its index, the
 * offset of its list and what it reports. Pages that were bought drop out. The purchases live in
 * the shared GameData, so each test sets them before the scene is loaded and TearDown clears them
 * for the next.
 */
#include "engine/assets/Layouts.h"
#include "engine/core/Log.h"
#include "game/core/GameData.h"
#include "game/ui/ScrollPage.h"
#include "tests/engine/Screen.h"

namespace {
class ScrollPageTest : public ScreenTest {
protected:
    static void SetUpTestSuite() {
        ASSERT_TRUE(App::Open({.assets = ASSETS, .headless = true, .plain = true, .blind = true}));
    }
    void TearDown() override {
        ScreenTest::TearDown();
        GameData::Instance().playInfo->firstImPage = {0, 0, 0};
        Layouts::Forget();
    }
    // A pager as layouts write it, with three pages.
    ScrollPage& Pages(std::vector<int> bought) {
        GameData::Instance().playInfo->firstImPage = std::move(bought);
        Scene::Load("widgets");
        Frames(2);
        return *Scene::Find<ScrollPage>();
    }
    static void Swipe(float from, float to, float up = 0) {
        // The finger passes a point halfway, so the pager sees a drag and not a jump; 40 frames
        // let the glide end.
        Press(from, 176);
        MoveTo((from + to) / 2, 176 + up / 2);
        MoveTo(to, 176 + up);
        Release();
        Frames(40);
    }
};
}

TEST_F(ScrollPageTest, SwipesAndArrowsGlideFromPageToPage) {
    ScrollPage& pages = Pages({0, 0, 0});
    Object& owner = pages.Owner();
    auto list = owner.Find("list")->Get<ScrollView>();
    std::string reached;
    pages.OnPageChanged = [&](int page) { reached += std::to_string(page); };
    EXPECT_FALSE(owner.Find("left")->Shown());
    pages.RightBtn();
    Frames(5);
    EXPECT_EQ(pages.currentPageIndex, 0) << "not there yet";
    Frames(40);
    EXPECT_EQ(pages.currentPageIndex, 1);
    // A page is 520 wide: page 1 lies at 520 and page 2 at 1040.
    EXPECT_EQ(list->Offset(), 520);
    // The first way is too short for a swipe, the second goes more up than sideways.
    for (Vec2 way : {Vec2(-18, 0), Vec2(-30, 50)}) {
        Swipe(-200, -200 + way.x, way.y);
        EXPECT_EQ(pages.currentPageIndex, 1) << "whoever taps or goes up turns no page";
        EXPECT_EQ(list->Offset(), 520);
    }
    reached.clear();
    Swipe(-200, -300);
    EXPECT_EQ(pages.currentPageIndex, 2);
    EXPECT_FALSE(owner.Find("right")->Shown());
    Swipe(-200, -300);
    EXPECT_EQ(list->Offset(), 1040) << "the last page slides back";
    Swipe(-300, -200);
    // Page 2 is reported on arrival and again when it slides back from the end, then page 1.
    EXPECT_EQ(reached, "221");
    int warnings = WarningCount();
    // Pages count from 0 to 2, so 3 only warns and doesn't move.
    pages.pageTo(3);
    EXPECT_EQ(WarningCount(), warnings + 1);
    // A step of -1 leads forward, from page 1 to page 2.
    pages.SetIndexMove(-1);
    Frames(40);
    EXPECT_EQ(pages.currentPageIndex, 2);
}

TEST_F(ScrollPageTest, WhatIsBoughtIsNoPageAnyMore) {
    // Two of three are bought, so a single page is left, without arrow, dots or anywhere to swipe
    // to.
    ScrollPage& pages = Pages({1, 0, 1});
    EXPECT_FALSE(pages.Owner().Find("right")->Shown());
    EXPECT_EQ(pages.Owner().Find("dots")->GetDown<Toggle>(), nullptr);
    Swipe(-200, -300);
    EXPECT_EQ(pages.currentPageIndex, 0);
}
