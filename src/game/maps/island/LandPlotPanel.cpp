#include "game/maps/island/LandPlotPanel.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Button.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/LandDialogs.h"
#include "game/maps/island/LandStatueItem.h"
#include "game/ui/PopupQueue.h"

COMPONENT(LandPlotPanel, BaseDialog, ClickClose);

static std::string PictureOf() {
    auto island = IsolaDataCtl::Instance().Island();
    auto row = island ? IslandRows::GetLandActivityConfig(island->activityId) : nullptr;
    return ItemRows::IconOf(row ? ToText(row->needId) : "");
}

void LandPlotPanel::Show(int plot) {
    PopupQueue::OpenDiaogByName("LandPlotPanel" + ToText(plot), LandDialogs::Story, [=]() -> Object* {
        auto* panel = DialogManager::Open<LandPlotPanel>("LandPlotPanel");
        panel->plot = plot;
        return &panel->Owner();
    });
}

// Nobody taps it away before having seen it.
void LandPlotPanel::InitUI() {
    constexpr float kLook = 1.5f;
    static constexpr int kNames[] = {111407, 112407, 113407, 114407, 115407, 116407, 117407, 118407};
    TextAt("view/name")->SetText(Texts::Of(kNames[std::clamp(plot, 1, 8) - 1]));
    At<Image>("view/item").SetPicture(PictureOf());
    Button& button = At<Button>("bg");
    button.SetInteractive(false);
    After(&Owner(), kLook, [&button] { button.SetInteractive(true); });
}

void LandPlotPanel::ClickClose() {
    if (Closing())
        return;
    LandStatueItem::Fly(PictureOf(), At<Object>("view/item").Position());
    CloseAction();
}
