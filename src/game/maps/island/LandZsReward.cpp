// The statue of an island is whole, and one like it comes home with the player.

#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/BaseDialog.h"

namespace {
// Shows the statue that the player gets, in front of turning rays, and lets a copy of it fly to
// "ui/enterBtn" when the button is tapped. The opener puts itemId on the dialog, InitUI draws the
// icon from it, and ClickBtn copies that icon.
class LandZsReward : public BaseDialog {
public:
    void InitUI() override;
    void ClickBtn();

    int itemId = 0;
};
}
COMPONENT(LandZsReward, BaseDialog, ClickBtn);

static const bool s_opener = DialogManager::Add("OpenIsolaZsReward", {
    .layout = "IsolaZsReward", .again = DialogManager::Again::Nothing, .sound = "role_jihuo",
    .pass = [](Object& dialog, const Value& itemId) { dialog.Get<LandZsReward>()->itemId = itemId.To<int>(); }});

void LandZsReward::InitUI() {
    At<Image>("view/icon").SetPicture(ItemRows::IconOf(ToText(itemId)));
    Spin(&At<Object>("view/rays"), 24);
}

// It sails ahead.
void LandZsReward::ClickBtn() {
    constexpr float kFlight = 0.5f;
    if (Closing())
        return;
    if (auto home = Scene::Find("ui/enterBtn")) {
        // The copy hangs on the dialog's parent, so it can finish its half second of flight while
        // the dialog closes.
        Object* flying = At<Object>("view/icon").CopyLook(Owner().Parent());
        JumpTo(flying, home->Position(), 1, 1, kFlight);
        ScaleTo(flying, 0.3f, kFlight);
        flying->Destroy(kFlight);
    }
    CloseAction();
}
