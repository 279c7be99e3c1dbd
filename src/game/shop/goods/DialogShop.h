#pragma once

#include "game/shop/goods/GoodsShop.h"

// The shop of the main map
class DialogShop : public GoodsShop {
public:
    enum Page { Coins, Materials, Statues, Others, Magic };

    void AwakeUI() override;
    void InitUI() override;
    ShopModel::Rows RowsOf(int page) const override;
    void ClickMySteryshopBtn();
};
