#pragma once

#include <functional>
#include <string>

#include "engine/core/Object.h"
#include "engine/draw/Label.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/ui/CostDiamond.h"

// Sells something. For money, in the template "pay", it shows the price from the price list, and calls back when
// the goods are the player's, also when another page has sold them:
//     m_buy->Sell("4.99", "magnet", [this] { CloseAction(); });
// What is bought is granted by the model that has registered the goods, whatever becomes of the dialog. For gems or
// coins, in the template "price", the callback grants it, in the same step as the payment:
//     m_more->SellFor({ItemIds::kCoins, 100}, [this] { MoreForks(); });
class PayButton : public Component {
public:
    void OnCreate() override;
    // A price key of the price list, the goods' name, and what their model wants to know of this purchase.
    void Sell(const std::string& priceKey, const std::string& goods, std::function<void()> bought = {},
              const std::string& data = {});
    void SellFor(const ItemReawrdInfo& price, std::function<void()> bought);
    // For gems where the button stands among others, and for many gems anywhere: a tap asks first, and shows what is sold.
    void AskFor(const CostDiamond::Ware& ware, int gems, std::function<void()> bought);
    // There is nothing more to buy: it says so instead of the price.
    void SetSold(int text = 458);
    void ClickPay();
    // What a price key costs, as players read it: in the store's own words where the device knows them.
    static std::string PriceOf(const std::string& priceKey);
    // What it cost before, in the template "former". A store that tells its own prices knows of none.
    static void ShowFormer(Object& former, const std::string& priceKey, float dollars);

    int lead = 0;  // a text before the price

private:
    void SetPrice(const std::string& text);

    std::string m_key, m_goods, m_data;
    ItemReawrdInfo m_price;    // when it isn't sold for money
    CostDiamond::Ware m_ware;  // when it asks first
    std::function<void()> m_bought;
    Ref<Label> m_text = Child("row/text");
};
