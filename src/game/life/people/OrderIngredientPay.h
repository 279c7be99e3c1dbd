#pragma once

#include "game/ui/BaseDialog.h"
#include "game/ui/LastWord.h"

// Sells a basket of ingredients, to who lacks some for an order.
class OrderIngredientPay : public BaseDialog {
public:
    void InitUI() override;
    void ClickRed();
    void ClickClose() { At<LastWord>("view/sure").Leave(*this); }

    // The player looks at an order that lacks something: once a day or so, here is the basket.
    static void Offer();
};
