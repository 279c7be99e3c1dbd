#pragma once

#include "game/core/PlayInfo.h"
#include "game/ui/BaseDialog.h"

// Sells the coins that are missing for something, for gems; what they are for is bought with them.
class GoldBuyDlg : public BaseDialog {
public:
    void UpdatePanel(const OpenGoldDlgData& order);
    void ClickBuyBtn();
    static int PriceOf(int coins);

private:
    OpenGoldDlgData m_order;
};
