#pragma once

#include "game/ui/BaseDialog.h"

// Offers an older progress that support has brought back. Whoever takes it begins anew with it. Whichever the player chooses, the
// other one is gone for good: it takes a second word.
class ReloadDlg : public BaseDialog {
public:
    void ClickReloadEevnt();
    void ClickNoReloadEvent();

private:
    void Reload();
    void Decline();
};
