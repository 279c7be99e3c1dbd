/*
 * Fills the text and the clock of a dialog and, when the player agrees, runs the callback its
 * opener has set before it closes.
 */
#include "game/ui/UseRedWorkerNotenough.h"

#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"

COMPONENT(UseRedWorkerNotenough, BaseDialog, ClickOkBtn);

constexpr int kNotEnoughTime = 1057;

void UseRedWorkerNotenough::InitUI() {
    TextAt("view/desc1")->SetText(Replace(CommonUtils::SetLanguageText(kNotEnoughTime), "|icon|", CommonUtils::Sprite("2115")));
}

void UseRedWorkerNotenough::UpdateTime(int time) { TextAt("view/timeTf")->SetText(TimeUtil::FormatTime(time)); }

void UseRedWorkerNotenough::ClickOkBtn() {
    // A second tap during the closing would run the callback again.
    if (Closing())
        return;
    if (callBackClickEvent)
        callBackClickEvent();
    CloseAction();
}
