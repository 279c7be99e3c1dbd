#pragma once

#include "game/core/rows/LevelInfo.h"
#include "game/ui/BaseDialog.h"

// Celebrates a new level and pays what comes with it. The level rises when the player has pressed the button; each
// dialog takes one level.
class LevelUpDialog : public BaseDialog {
public:
    void InitUI() override;
    void DoMoveView() override;
    void ClickBtnEvent();

private:
    void ShowLand();
    void TakeLevel();
    static void OpenFunctions(int level);
    static void ShowFirstFriend();

    Rec<LevelInfo> m_levelInfo;
};
