#pragma once

#include "game/shop/goods/GoodsShop.h"

// The shop of the main map: a stall on the player's own land. Its tabs are lengths of the awning, its goods stand on the counters,
// as many side by side as there is room for; the others follow along the counter.
class DialogShop : public GoodsShop {
public:
    enum Page { Coins, Materials, Statues, Others, Magic };

    void AwakeUI() override;
    void InitUI() override;
    void OnResize() override;
    ShopModel::Rows RowsOf(int page) const override;
    void AddBought(const ShopInfo& row) override;
    void ClickMySteryshopBtn();
    void ClickCoins() { ChangePage(Coins); }
    void ClickGems() { DialogManager::Call("OpenDiamondShop"); }

protected:
    Object* PlaceOf(int ware) override;
    void LeadTo(Object* ware) override;
    void PageShown(int wares) override;
    void NewGoods() override;
    void PeriodIsOver() override;

private:
    void HangCloth();
    bool Build();
    void ShareOut(int wares);
    void ShowPod();
    void ShowEnergy();
    void ShowMango();

    int m_shelves = 2;
};
