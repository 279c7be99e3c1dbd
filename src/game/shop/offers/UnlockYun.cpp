/*
 * Leads the player to a clouded area of the main map, after telling how much magic it needs. The
 * opener picks a layout if LandRows knows the area, and its pass step stores the number in yunnum,
 * which both InitUI and the button rely on.
 */
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/core/rows/LandRows.h"
#include "game/land/UnderClouds.h"
#include "game/ui/BaseDialog.h"

namespace {
// Something waits until an area of the main map is free of clouds. Leads there.
class UnlockYun : public BaseDialog {
public:
    void InitUI() override;
    void ClickGoBtn();

    int yunnum = 0;  // the area
};
}
COMPONENT(UnlockYun, BaseDialog, ClickGoBtn);

static const bool s_opener = DialogManager::Add("OpenUnlockYun", {
    .layout = "UnlockYun", .again = DialogManager::Again::Nothing, .sound = "xiaoyouxi_weijiesuo",
    .choose = [](const Value& area) { return LandRows::GetMainUnLock(area.To<int>()) ? "UnlockYun" : ""; },
    .pass = [](Object& dialog, const Value& area) { dialog.Get<UnlockYun>()->yunnum = area.To<int>(); }});

void UnlockYun::InitUI() {
    if (auto area = LandRows::GetMainUnLock(yunnum))
        At<Label>("view/need/num").SetText(ToText(area->needMagic));
    // The label's own text is read back, so the row hides for a need of 0, and an area that isn't
    // found is judged by what the layout holds.
    At<Object>("view/need").SetActive(ToInt(At<Label>("view/need/num").GetText()) > 0);
}

void UnlockYun::ClickGoBtn() {
    CloseAction();
    for (const char* game : {"FindFaultDlg", "FindFaultLevelPanel"})
        if (auto open = Scene::Find(game))
            open->Destroy();
    UnderClouds::LeadTo(yunnum);
}
