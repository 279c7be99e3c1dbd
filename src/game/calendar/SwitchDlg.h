#pragma once

#include "game/ui/BaseDialog.h"

// Whether an event goes on bringing things when there is nothing more to win with them. As long as it does, its layout asks,
// and who says yes leaves it so.
class SwitchDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickBtn();

protected:
    virtual bool IsOff() const = 0;
    virtual void Switch() = 0;
    virtual void Tell();
};
