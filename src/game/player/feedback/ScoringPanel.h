#pragma once

#include "game/ui/BaseDialog.h"

// Asks a player who has come far how they like the game: fans may rate it, others write to support.
class ScoringPanel : public BaseDialog {
public:
    void InitUI() override;
    void ClickBtnEvent(int type);
    void ClickCloseEvent() { CloseAction(); }
};
