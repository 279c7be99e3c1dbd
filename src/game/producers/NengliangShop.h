#pragma once

#include "game/core/rows/NengliangInfo.h"
#include "game/ui/BaseDialog.h"

// Sells energy for coins and gems, some of it every day.
class NengliangShop : public BaseDialog {
public:
    void InitUI() override;
    void ClickBuyBtn(int place);
    void BuySuccess();
    void CloseCost();

private:
    void InitItem();
    void UpdateItem(int place);
    Task setResetTime();
    void Ask(const NengliangInfo& pack);
    void Pay();

    int m_chosen = 0;  // the pack that is being bought
};
