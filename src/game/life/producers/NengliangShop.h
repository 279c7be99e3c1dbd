#pragma once

#include "game/ui/BaseDialog.h"

// Sells energy for coins and gems, some of it every day.
class NengliangShop : public BaseDialog {
public:
    void InitUI() override;
    void OnResize() override;
    void ClickBuyBtn(int place);

private:
    void InitItem();
    void UpdateItem(int place);
    void ShowPacks();
    void AwaitDay();
    void Give(int place);
};
