#pragma once

#include "game/ui/BaseDialog.h"

// Sells a basket of ingredients, to who lacks some for an order.
class OrderIngredientPay : public BaseDialog {
public:
    void InitUI() override;
    void ClickRed();
    // Leaving takes a second word.
    void ClickClose();
    void ClickStay();

    // The player looks at an order that lacks something: once a day or so, here is the basket.
    static void Offer();
};
