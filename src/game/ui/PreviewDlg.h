#pragma once

#include "game/ui/BaseDialog.h"

// A look at what the next level of the player opens.
class PreviewDlg : public BaseDialog {
public:
    // Only what the game has is announced.
    static bool HasFor(int level);

    void InitUI() override;
};
