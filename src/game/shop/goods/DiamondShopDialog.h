#pragma once

#include "game/core/rows/ShopInfo.h"
#include "game/shop/goods/DayPack.h"
#include "game/ui/BaseDialog.h"

// Sells gems for money, and the pack of the day: seven dwarfs with what they have dug.
class DiamondShopDialog : public BaseDialog {
public:
    void InitUI() override;
    // Where the gems of a row are sold, if that is open
    static Sought<Object> CardOf(const ShopInfo& row);

    int missing = 0;  // gems, for what has led here

private:
    void ShowDayPack();
    void ShowHeaps(const Object& row, const std::vector<ItemReawrdInfo>& goods);
    void ShowSleeper(bool sleeps);
    void UpDateDiamondItem(Object& card, const ShopInfo& row);
    void Praise(Object& card, const ShopInfo& row);
};
