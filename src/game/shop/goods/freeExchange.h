#pragma once

#include "game/shop/goods/FreeExchangeModel.h"
#include "game/ui/BaseDialog.h"

// The swap market: film coins for goods, and a video for film coins.
class freeExchange : public BaseDialog {
public:
    void InitUI() override;
    void ClickWatchAdBtn();

private:
    void putItem();
    void updataImage(Object& cell, const FreeExchangeInfo& offer);
    void ClickChangeBtn(const Rec<FreeExchangeInfo>& offer, Object* cell);
    void isCanWatchAd();
    void setAdCointext();
    void scaleFn(Object* target);
    void FlyGoldAni();

    int m_flying = 0;  // coins that are the player's, and not on the counter yet
};
