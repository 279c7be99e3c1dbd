#pragma once

#include "game/land/Parachute.h"
#include "game/ui/BaseDialog.h"

// Offers what a parcel carries, for gems; now and then at half the price.
class ParachutePanel : public BaseDialog {
public:
    void init(const std::string& itemId, int price, bool isDiscount, Parachute* parcel);
    void onClickedBuyBtn();

private:
    void Drop();

    int m_price = 0;
    bool Discount = false;
    std::string m_itemId;
    Ref<Parachute> m_parcel;
};
