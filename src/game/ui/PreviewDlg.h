#pragma once

#include "game/ui/BaseDialog.h"

// A look at what the next level of the player opens.
class PreviewDlg : public BaseDialog {
public:
    void InitUI() override;
};
