#pragma once

#include "game/ui/BaseDialog.h"

// The seven gifts beside the costume that is the last of them.
class SignInDlg : public BaseDialog {
public:
    void InitUI() override;

private:
    void UpdateRewardItem(Object& cell, int day);
    void ClickGetBtn(int day);
};
