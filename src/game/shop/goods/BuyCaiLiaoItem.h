#pragma once

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/core/rows/ShopInfo.h"

// A row of the shop, in the template "stallware": what it is, how many are left, what it costs. It sells them.
class BuyCaiLiaoItem : public Component {
public:
    static constexpr int kDiscountBuff = 12024;  // of a pet, on what costs coins

    void UpdateShoInfo(const Rec<ShopInfo>& row);
    bool IsFree() const { return m_row->isfree && Left() > 0; }
    bool IsSoldOut() const { return Left() < 1; }
    bool Sells(const std::string& itemId) const { return m_row->forSell.at(0) == itemId; }
    void ClickBuyBtn();
    void ClickDescBtn();

private:
    int Left() const;
    ItemReawrdInfo Price() const;
    void ShowPrice();
    void ShowExtraTili();
    void ShowFree();
    void ShowStock(bool sold);
    void Bought();
    void BuyCaiLiao();

    Rec<ShopInfo> m_row;
    ItemReawrdInfo m_price;  // as it is shown: a pet may stop helping meanwhile
    Ref<Object> m_icon = Child("icon");
    std::string m_tag = At<Image>("left").PictureName();  // unless it is the last one
};
