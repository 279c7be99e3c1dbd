/*
 * Asks for new land in five ways and checks that each ends at the sign of the next level, with an
 * arrow in the part of the view that nothing covers.
 */
#include "game/core/EventManager.h"
#include "game/land/MapLockItem.h"
#include "game/life/people/BuyDialog.h"
#include "game/life/tasks/Ways.h"
#include "game/player/gallery/EndPanel.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/ui/DialogManager.h"
#include "tests/game/play/MapTest.h"

namespace {
class UnderCloudsTest : public MapTest {};
}

// At the fourth level nobody has a sign yet but the next one.
TEST_F(UnderCloudsTest, WhoAsksForLandUnderCloudsIsLedToTheOneThatComesFirst) {
    // The first asker wants level 10, which has no sign yet, and must still be led to the one of
    // level 4.
    constexpr int kNext = 4, kLater = 10;
    player().playerLevel = kNext;
    player().roleLevel = 1;
    player().openMapTypeList = {1, 2, 3};
    EventManager::dispatchEvent(EventType::UPDATELEVELUP);
    auto sign = Scene::Find("Grid/level4");
    ASSERT_TRUE(sign && !Scene::Find("Grid/level10"));
    // Waits first, so that the window has opened before its button is pressed.
    const auto press = [](const char* dialog, const char* button) {
        Frames(60);
        Scene::Find(dialog)->Send(button);
    };
    const std::pair<const char*, std::function<void()>> kAskers[]{
        {"a locked picture", [&] { DialogManager::Call("OpenUnlockYun", kLater); press("UnlockYun", "ClickGoBtn"); }},
        {"the picture after this one", [&] { EndPanel::Open(Differences, 1, 2, 60); press("EndPanel", "ClickGo"); }},
        {"who needs magic", [&] { DialogManager::Open("NengliangShow"); press("NengliangShow", "ClickBtnFour"); }},
        {"an order for eggs", [&] {
             DialogManager::Open<BuyDialog>("BuyDialog")->itemDic = {{"1160", 1}};
             press("BuyDialog", "ClickFindBtn");
         }},
        {"an errand", Way::NextLand().lead},
    };
    for (const auto& [who, ask] : kAskers) {
        // Back to the middle, or a view left at the sign by the last asker would pass for this
        // one's work.
        View::Main()->Owner().SetPosition({});
        ask();
        Frames(60);
        auto arrow = sign->Find("jianTou");
        ASSERT_TRUE(arrow) << who;
        EXPECT_TRUE(MapLockItem::ClearOf(View::ShownNow()).Holds(arrow->Position().XY())) << who;
        // An arrow left hanging would be found again for the next asker, even if that one showed
        // none.
        arrow->Destroy();
        Frames(300);
    }
}
