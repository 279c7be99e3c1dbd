/*
 * Lets a touch flip a setting that a subclass keeps; Tell reads IsOff for its words, so it comes
 * after Switch.
 */
#include "game/calendar/SwitchDlg.h"

#include "game/core/Texts.h"

COMPONENT(SwitchDlg, BaseDialog, ClickBtn);

void SwitchDlg::InitUI() {
    if (IsOff())
        Tell();
}

void SwitchDlg::ClickBtn() {
    Switch();
    Tell();
}

void SwitchDlg::Tell() {
    constexpr int kOn = 874, kOff = 875;
    At<Label>("view/btn/row/text").SetText(Texts::Of(IsOff() ? kOn : kOff));
    At<Label>("view/okBtn/row/text").SetText(Texts::Of(Texts::gotIt));
}
