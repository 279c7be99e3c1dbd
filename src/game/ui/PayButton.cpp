/*
 * Sells one thing at a time, and `m_price.itemId` decides how: zero means money and goes through
 * Purchases, anything else is paid from the Wallet or asked about by CostDiamond first. Sell,
 * SellFor and AskFor each replace the former offer and make the button work again after SetSold. A
 * money purchase reports back by name through Purchases::hasCome, while the other two ways take
 * the callback along.
 */
#include "game/ui/PayButton.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Button.h"
#include "game/core/CommonUtils.h"
#include "game/core/ItemIds.h"
#include "game/core/SoundManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProductInfo.h"
#include "game/core/rows/ShopRows.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/ui/Wallet.h"

COMPONENT(PayButton, Component, ClickPay);
SETTINGS(PayButton, lead);

static std::string DollarsOf(const std::string& priceKey) {
    Rec<ProductInfo> product = ShopRows::GetProduct("android", priceKey);
    return product ? product->money : priceKey;
}

std::string PayButton::PriceOf(const std::string& priceKey) {
    const std::string told = AdManager::GetPrice(priceKey);
    return told.empty() ? std::string(Trim(CommonUtils::GetPriceText(DollarsOf(priceKey)))) : told;
}

void PayButton::ShowFormer(Object& former, const std::string& priceKey, float dollars) {
    former.SetActive(dollars > 0 && AdManager::GetPrice(priceKey).empty());
    former.At<Label>("text").SetText(std::string(Trim(CommonUtils::GetFormerPriceText(DollarsOf(priceKey), dollars))));
}

void PayButton::OnCreate() {
    Purchases::hasCome.Add(this, [this](const std::string& name) {
        // The name is made of goods and data together, so both have to match what has come. A
        // button that has changed to gems or coins meanwhile ignores it.
        const bool isThis = !m_price.itemId && name == Purchases::NameOf(m_goods, m_data);
        // Called through a copy, since a new Sell inside the callback replaces `m_bought` while it
        // runs.
        if (auto bought = isThis ? m_bought : nullptr)  // which may sell the next thing here
            bought();
    });
}

void PayButton::Sell(const std::string& priceKey, const std::string& goods, std::function<void()> bought,
                     const std::string& data) {
    m_key = priceKey;
    m_goods = goods;
    m_data = data;
    m_bought = std::move(bought);
    m_price = {};
    SetPrice(PriceOf(priceKey));
}

void PayButton::SellFor(const ItemReawrdInfo& price, std::function<void()> bought) {
    m_price = price;
    m_ware = {};
    m_bought = std::move(bought);
    At<Image>("row/icon").SetPicture(ItemRows::IconOf(ToText(price.itemId)));
    SetPrice(ToText(price.itemNum));
}

void PayButton::AskFor(const CostDiamond::Ware& ware, int gems, std::function<void()> bought) {
    SellFor({ItemIds::kGems, gems}, std::move(bought));
    // Has to follow SellFor, which clears the ware: without a picture in it, ClickPay goes to the
    // wallet and doesn't ask.
    m_ware = ware;
}

void PayButton::SetPrice(const std::string& text) {
    m_text->SetText((lead ? Texts::Of(lead) + " " : "") + text);
    Owner().Get<Button>()->SetInteractive(true);
}

void PayButton::SetSold(int text) {
    m_text->SetText(Texts::Of(text));
    Owner().Get<Button>()->SetInteractive(false);
}

void PayButton::ClickPay() {
    if (m_price.itemId && !m_ware.picture.empty())
        return void(CostDiamond::Ask(m_ware, m_price.itemNum, this, m_bought));
    if (!m_price.itemId || Wallet::CanPay(m_price))  // or the wallet says no
        SoundManager::PlaySoundEffect("get_soft_cur");
    if (m_price.itemId)
        return Wallet::Pay(m_price, this, m_bought);
    if (!Wallet::StillAsks(this))
        return;
    Purchases::Buy(m_key, m_goods, m_data);
}
