/*
 * Writes the gems spent and needed for the plot that is next to open, such as "120/500", or
 * another text without numbers if the plot is free. Without such a plot the label stays untouched.
 */
#include "game/land/ZsDikuaiShowPanel.h"

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/core/rows/LandRows.h"

COMPONENT(ZsDikuaiShowPanel, BaseDialog);

void ZsDikuaiShowPanel::InitUI() {
    constexpr int kSpent = 293, kForFree = 295;
    Rec<ZuanshiDikuaiInfo> plot = LandRows::GetCurOpenZsDikuai();
    if (!plot)
        return;
    std::string count = ToText(GameData::Instance().playInfo->useZuanshi) + "/" + ToText(plot->needZs);
    At<Label>("view/desc2").SetText(plot->IsFree() ? Texts::Of(kForFree) : Texts::Of(kSpent) + count);
}
