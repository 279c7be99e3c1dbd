/*
 * Shows one row of the shop and sells it. UpdateShoInfo has to come first, as it sets the row and
 * the price that the other methods read. A click on the buy button charges the price as shown,
 * through the shop, the wallet or the question about gems; payment then calls Bought, which hands
 * out the goods by BuyCaiLiao. Goods without a price go to BuyCaiLiao directly and so aren't
 * counted by Sold. After each sale the row is drawn again from the same data.
 */
#include "game/shop/goods/BuyCaiLiaoItem.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Pictures.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ShopInfo.h"
#include "game/shop/goods/GoodsShop.h"
#include "game/shop/goods/Sold.h"
#include "game/ui/BoxContents.h"
#include "game/ui/BoxDescDialog.h"
#include "game/ui/CostDiamond.h"
#include "game/ui/DescDialog.h"
#include "game/ui/Rewards.h"
#include "game/ui/StallKeeper.h"
#include "game/ui/Wallet.h"

COMPONENT(BuyCaiLiaoItem, Component, ClickBuyBtn, ClickDescBtn);

// Bundles of coins never run out.
int BuyCaiLiaoItem::Left() const {
    // Without a GoodsShop above it nothing counts as bought, so the whole limit is left.
    const auto shop = Owner().GetUp<GoodsShop>();
    return m_row->type == ShopInfo::Coins ? 1 : m_row->limitNum - (shop ? shop->Bought(*m_row) : 0);
}

// A pet makes cheaper what costs coins.
ItemReawrdInfo BuyCaiLiaoItem::Price() const {
    if (m_row->costList.empty())
        return {};
    int price = ToInt(m_row->costList.at(1));
    // The fraction is cut off in the buyer's favour: 995 coins with a buff of 0.1 make 895.5, and
    // the price is 895.
    if (m_row->costList[0] == ItemIds::coins)
        price = int((1 - Hooks::petBuff(kDiscountBuff)) * float(price));
    return {ToInt(m_row->costList[0]), price};
}

// Where few goods have much room, they are drawn larger.
static std::string PictureOf(const std::string& icon, const Object& ware) {
    // Swaps the folder for "ware": "icons/apple" becomes "ware/apple". The min keeps substr within
    // the text when the icon has no slash; the result is then just "ware".
    const std::string large = "ware" + icon.substr(std::min(icon.find('/'), icon.size()));
    return ware.LocalScale().x > 1 && Pictures::Find(large) ? large : icon;
}

void BuyCaiLiaoItem::UpdateShoInfo(const Rec<ShopInfo>& row) {
    constexpr int kLeft = 490;
    m_row = row;
    // Fixed here for as long as the row is shown, so that the sum on the button and the sum that
    // is charged are the same even if the buff changes.
    m_price = Price();
    auto& tables = GameModelManager::Instance();
    const std::string& itemId = row->forSell.at(0);
    auto write = [&](const char* path, const std::string& text) { At<Label>(path).SetText(text); };
    m_icon->Get<Image>()->SetPicture(PictureOf(tables.IconOf(itemId), Owner()));
    Rec<ItemInfo> item = tables.GetItemInfoById(itemId);
    write("name", Texts::Of(ToInt(item->itemName)));
    write("num", "x" + row->forSell.at(1));
    int left = Left();
    write("left/text", Replace(Texts::Of(kLeft), "|Num|", ToText(left)));
    At<Image>("left").SetPicture(left == 1 ? "skin/tag_red" : m_tag);
    At<Label>("left/text").SetColor(left == 1 ? Color{255, 255, 255, 255} : Color{107, 63, 29, 255});
    bool free = row->isfree, sold = left < 1;
    // The tag with the number is for paid goods with a limit; a limit of 0 shows none, though
    // Left() may still say 1 for coins.
    Owner().Find("left")->SetActive(!free && !sold && row->limitNum > 0);
    Owner().Find("freebtn")->SetActive(free && !sold);
    Owner().Find("buybtn")->SetActive(!free && !sold);
    Owner().Find("sellout")->SetActive(sold);
    ShowStock(sold);
    if (!free)
        ShowPrice();
    ShowExtraTili();
    ShowFree();
}

void BuyCaiLiaoItem::ShowStock(bool sold) {
    StandOnCounter(*m_icon, Owner().Find("shade")->LocalPosition().y);
    // A sold out row keeps its name, paler, while the ware itself leaves the counter.
    for (const char* part : {"icon", "num", "shade"})
        Owner().Find(part)->SetActive(!sold);
    Owner().Find("name")->SetAlpha(sold ? 0.6f : 1);
    Owner().Find("light")->SetActive(!sold && (m_row->isfree || m_row->type == ShopInfo::Coins));
}

// An arrow points at the first free thing that a player ever sees here.
void BuyCaiLiaoItem::ShowFree() {
    constexpr const char* kSeen = "sdjt";
    if (!IsFree()) {
        Owner().Find("jiantou")->SetActive(false);
    } else if (Store::Int(kSeen) == 0) {
        // Noted at once, so the arrow comes a single time. When it has been noted before, neither
        // branch touches the arrow, and one that is already pointing stays through later updates.
        Store::SetInt(kSeen, 1);
        Owner().Find("jiantou")->SetActive(true);
    }
}

// The button's colour tells the currency.
void BuyCaiLiaoItem::ShowPrice() {
    const std::string& currency = m_row->costList.at(0);
    auto button = Owner().Find("buybtn");
    button->Get<Image>()->SetPicture(currency == ItemIds::coins  ? "skin/btn_main"
                                     : currency == ItemIds::gems ? "skin/btn_pay"
                                                                 : "skin/btn_violet");
    button->At<Image>("row/icon").SetPicture(ItemRows::IconOf(currency));
    button->At<Label>("row/text").SetText(ToText(m_price.itemNum));
    // Compares the texts: if the buff changes nothing after rounding, the old price isn't shown
    // beside an equal one.
    bool cheaper = ToText(m_price.itemNum) != m_row->costList[1];
    Owner().Find("before")->SetActive(cheaper);
    At<Label>("before/text").SetText(m_row->costList[1]);
}

static int ExtraTili(const ShopInfo& row) { return GameData::Instance().isOpenExtraTili ? row.tili : 0; }

void BuyCaiLiaoItem::ShowExtraTili() {
    int extra = ExtraTili(*m_row);
    Owner().Find("tiliIcon")->SetActive(extra > 0);
    At<Label>("tiliIcon/text").SetText("+" + ToText(extra));
}

void BuyCaiLiaoItem::ClickBuyBtn() {
    if (Left() < 1)
        return;
    // A copy, so that a redraw of the row during payment can't change what is being paid.
    const ItemReawrdInfo price = m_price;
    if (!price.itemId)
        return BuyCaiLiao();
    auto give = [this] { Bought(); };
    auto shop = Owner().GetUp<GoodsShop>();
    // Gems don't go through Pay: the player is asked first, with the picture, the amount and the
    // name of the ware.
    if (price.itemId != ItemIds::kGems)
        return shop ? shop->Pay(price, this, give) : Wallet::Pay(price, this, give);
    // If WhyClosed has something to say about the item, that text stands in place of the name, so
    // the player reads it before spending gems.
    const std::string name = At<Label>("name").GetText(), closed = WhyClosed(m_row->forSell.at(0));
    CostDiamond::Ask({m_icon->Get<Image>()->PictureName(), "x" + m_row->forSell.at(1), closed.empty() ? name : closed}, price.itemNum, this, give);
}

void BuyCaiLiaoItem::Bought() {
    BuyCaiLiao();
    const auto shop = Owner().GetUp<GoodsShop>();
    // A row outside a GoodsShop counts as well; a shop can decline by CountsForTasks.
    if (!shop || shop->CountsForTasks())
        Sold::Count(m_row->forSell.at(0));
}

void BuyCaiLiaoItem::BuyCaiLiao() {
    const std::string& itemId = m_row->forSell.at(0);
    int count = ToInt(m_row->forSell.at(1));
    bool coins = m_row->type == ShopInfo::Coins;
    auto dialog = Owner().GetUp<BaseDialog>();
    // The extra comes on top of the ware, with coins and goods alike, and depends on the switch at
    // the time of the sale rather than on what the row showed.
    if (int extra = ExtraTili(*m_row))
        dialog->Give({ItemIds::kStamina, extra}, m_icon->Position());
    if (coins) {
        dialog->Give({ItemIds::kCoins, count}, m_icon->Position());
    } else {
        // Has to start before the row is updated below, which hides the icon when this was the
        // last one.
        dialog->FlyItemToUIShip(m_icon, itemId, count);
        if (auto shop = Owner().GetUp<GoodsShop>())
            shop->WareIsBought(*m_row);
    }
    // Comes after WareIsBought, because Left() asks the shop how many were bought.
    UpdateShoInfo(m_row);
    Sounds::Play(coins ? "buy_soft_curr" : "buy_market");
}

void BuyCaiLiaoItem::ClickDescBtn() {
    constexpr int kBox = 1, kText = 2;
    // Three ways to describe a ware: a text with the shop's remark if there is one, the contents
    // of a box, or else the page that the surrounding dialog offers.
    if (m_row->showType == kText) {
        auto about = DialogManager::Open<DescDialog>("DialogDec");
        about->UpdateDesc(m_row->desc, false, Texts::about);
        auto shop = Owner().GetUp<GoodsShop>();
        if (std::string remark = shop ? shop->Remark(*m_row) : ""; !remark.empty())
            about->Add(remark);
    } else if (m_row->showType == kBox)
        DialogManager::Open<BoxDescDialog>("DialogBoxDesc")->UpdateDescItem(m_row->forSell.at(0));
    else if (auto dialog = Owner().GetUp<BaseDialog>())
        dialog->ClickDescPage(ItemRows::GetItemInfoById(m_row->forSell.at(0)), &Owner());
}
