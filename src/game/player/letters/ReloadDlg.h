#pragma once

#include "game/ui/BaseDialog.h"

// Offers an older progress that support has brought back. Whoever takes it begins anew with it at once.
class ReloadDlg : public BaseDialog {
public:
    void ClickReloadEevnt();
    void ClickNoReloadEvent();
};
