#pragma once

#include "game/ui/BaseDialog.h"

// A piece of the statue that came with a part of the island. When it closes, the piece flies into the statue.
class LandPlotPanel : public BaseDialog {
public:
    // The parts are counted from 1 on.
    static void Show(int plot);
    void InitUI() override;
    void ClickClose();

    int plot = 1;
};
