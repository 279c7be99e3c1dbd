/*
 * Loads two scenes full of widgets, works some of them by clicks, messages and calls, and looks at
 * what they show. The count of warnings is taken before the first scene and must be the same at
 * the end, so a broken piece that only warns fails the test, too.
 */
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/ProgressBar.h"
#include "engine/widgets/ScrollGridVertical.h"
#include "game/core/GameData.h"
#include "game/ui/ScrollPage.h"
#include "tests/game/GameTest.h"

namespace {
// The scenes that show designers every template and widget. With LOOK=FOLDER each leaves its picture there.
class WidgetsTest : public GameTest {
protected:
    void Open(const std::string& scene) {
        Scene::Load(scene);
        Frames(2);
    }
};
}

TEST_F(WidgetsTest, TheGalleriesShowEveryPiece) {
    int warnings = WarningCount();
    GameData::Instance().playInfo->firstImPage = {0, 0, 0};  // the pager has a page for each
    Open("gallery");
    TakePicture("gallery");
    auto block = Scene::Find("description/block");
    const float in = block->LocalPosition().x;
    // The first click brings the block out and the second takes it back, with the arrow mirrored
    // each time.
    for (bool out : {true, false}) {
        Scene::Find("description/btn")->Get<Button>()->Click();
        Frames(30);
        EXPECT_EQ(block->Alpha(), out ? 1 : 0);
        EXPECT_EQ(block->LocalPosition().x > in, out);
        EXPECT_EQ(Scene::Find("description/btn/jiantou")->LocalScale().x, out ? 1 : -1);
        TakePicture(out ? "gallery-described" : "gallery-back");
    }
    Open("widgets");
    auto grid = Scene::Find<ScrollGridVertical>();
    // The listener is there before the count is set, so the cells find somebody to fill them.
    grid->AddCellListener(grid, [](ScrollGridCell& cell) {
        cell.At<Label>("num").SetText(std::to_string(cell.index));
    });
    grid->SetCellCount(100);
    Scene::Find<ProgressBar>()->updatePressBar("5,2");
    Scene::Find("hover")->Send("SetInEffect", true);
    Scene::Find<ScrollPage>()->RightBtn();
    Frames(90);
    TakePicture("widgets");
    EXPECT_EQ(Scene::Find<ScrollPage>()->currentPageIndex, 1);
    EXPECT_EQ(WarningCount(), warnings);
}
