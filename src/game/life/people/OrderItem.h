#pragma once

#include "engine/core/Component.h"
#include "engine/core/Ref.h"
#include "game/core/ProgressRecords.h"

class CdDialog;

// The card of an order: what it wants, what it gives, how long it takes, and the one thing to do about it now.
class OrderItem : public Component {
public:
    void UpdateOrderInfo(const Rec<OrderInfo>& info);
    // The clock goes on, or its state has changed.
    void UpdateView();
    const Rec<OrderInfo>& Order() const { return m_orderInfo; }

    void ClickItem();
    void OnClickZhiZuoBtn();
    void OnClickLingQu();
    void onClickCdBtn();

    // A row of slots that shows what an order wants. With `left` they say what the bag has of it.
    static void ShowNeeds(Object& row, const OrderInfo& info, bool left);

private:
    void ShowRewards();
    void ShowStars();
    void ShowDiscount();
    void FlyItems();
    void BuyMissing();

    Rec<OrderInfo> m_orderInfo;
    Ref<CdDialog> orderCostObj;
};
