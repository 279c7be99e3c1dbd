#pragma once

#include "game/ui/BaseDialog.h"

// An island's two traders, each with a tab: what they want, how much of it there is, and what they give for it.
class LandTaskExchangPanel : public BaseDialog {
public:
    void InitUI() override;
    void OnValueChanged(int index);
    void ClickExchangeBtn();
    void ClickSearchBtn();

    int currIndex = 0;

private:
    void ShowPage();
};
