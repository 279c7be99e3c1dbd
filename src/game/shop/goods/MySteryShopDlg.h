#pragma once

#include "game/shop/goods/MySteryShop.h"
#include "game/ui/BaseDialog.h"

// The mystery shop's goods, each there once. It lies behind the shop, and leads back to the page from which one came.
class MySteryShopDlg : public BaseDialog {
public:
    void InitUI() override;
    void OnResize() override;
    void ClickFreshBtn();
    void ClickBackBtn();

    int backpage = 1;

private:
    void InitItemList();
    void ShowMoon();
    void ShowRefresh();
    void ShowCat();
    void UpdateByInfo(Object& cell, const MySteryShopItemInfo& good);
    void Buy(const Rec<MySteryShopItemInfo>& good, Object* cell);
    void Describe(const MySteryShopItemInfo& good, Object* cell);
};
