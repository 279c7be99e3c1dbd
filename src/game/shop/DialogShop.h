#pragma once

#include "game/core/ShopModel.h"
#include "game/ui/BaseDialog.h"

// The shop of the main map. Its goods last for a period of six hours; then, or for gems at once, there are new ones. What is
// bought waits in a plane, which goes on to the map when the shop closes.
class DialogShop : public BaseDialog {
public:
    enum Page { Coins, Materials, Statues, Others, Magic };

    void AwakeUI() override;
    void InitUI() override;
    void ChangePage(int page);
    void OnClickFreshTime();
    void ClickMySteryshopBtn();
    // Shows its page as it is now.
    void FreshPanel();

    int currentPage = Coins;

private:
    void ShowFirstFree();
    void AwaitGoods();
};
