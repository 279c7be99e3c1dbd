#pragma once

#include "engine/core/Component.h"
#include "engine/draw/Label.h"

// Two ways to pay for a row of the server's price list, on a sheet that slides in from below: for the local market, to
// which nothing in this build leads.
class AndroidPayPanel : public Component {
public:
    void Init(const std::string& i_product_id, const std::string& i_description, float i_money);
    void OnFirstFrame() override;
    void OnClickedWxPayBtn();
    void OnClickedAlipayBtn();
    void OnClickedCloseBtn();

private:
    float Below(float way) const;

    std::string product_id;
    float money = 0;
    Ref<Object> bg = Child("bg");
    Ref<Label> DescText = Child("bg/desc"), PriceText = Child("bg/price");
};
