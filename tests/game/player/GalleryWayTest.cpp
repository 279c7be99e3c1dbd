#include "engine/draw/Label.h"
#include "game/core/Texts.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/ui/SideButtons.h"
#include "tests/game/play/MapTest.h"

namespace {
class GalleryWayTest : public MapTest {
protected:
    static bool& Waits() { return FindFaultDataCtl::Instance().findFaultData->isIngoodsguide; }
    static Object* Guide() { return Scene::Find("Canvas/guideMask"); }
};
}

TEST_F(GalleryWayTest, WhoHasLeftBeforeTheFirstHiddenThingIsLedBackOnce) {
    player().roleLevel = 2;
    SideButtons::Update();
    Frames(180);
    EXPECT_FALSE(Guide());
    Waits() = true;
    Frames(180);
    ASSERT_TRUE(Guide());
    EXPECT_EQ(Guide()->Find("said/text")->Get<Label>()->GetText(), Texts::Of(8991));
    TakePicture("galleryway");
    Tap(SideButtons::Of("findFaultbtn")->Position());
    Frames(60);
    Object* gallery = Scene::Find("FindFaultDlg");
    ASSERT_TRUE(gallery);
    gallery->Destroy();
    Waits() = true;
    Frames(240);
    EXPECT_FALSE(Guide());
}
