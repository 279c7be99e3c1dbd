#pragma once

#include "game/core/rows/ShopInfo.h"
#include "game/shop/goods/DayPack.h"
#include "game/ui/BaseDialog.h"

// Sells gems for money, and the pack of the day.
class DiamondShopDialog : public BaseDialog {
public:
    void InitUI() override;
    // Where the gems of a row are sold, if that is open
    static Object* CardOf(const ShopInfo& row);

private:
    void ShowDayPack();
    void UpDateDiamondItem(Object& card, const ShopInfo& row);
};
