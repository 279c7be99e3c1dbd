#pragma once

#include "game/core/rows/LevelInfo.h"
#include "game/ui/BaseDialog.h"

// Celebrates a new level and pays what comes with it. The level rises when the player has pressed the button; each
// dialog takes one level.
class LevelDialog : public BaseDialog {
public:
    void InitUI() override;
    void DoMoveView() override;
    void ClickBtnEvent();

private:
    void PayRewards();

    Rec<LevelInfo> m_levelInfo;
    bool m_paid = false;
};
