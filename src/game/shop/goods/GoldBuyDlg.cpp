/*
 * Opens either the offer for a missing amount of coins or, without such an order, the shop of the
 * current map. The offer shows the amount and its price, takes the gems, adds the coins and then
 * goes on with what they were for.
 */
#include "game/shop/goods/GoldBuyDlg.h"

#include <cmath>

#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/Coins.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/land/Pickups.h"
#include "game/shop/goods/DialogShop.h"
#include "game/ui/Wallet.h"

COMPONENT(GoldBuyDlg, BaseDialog, ClickBuyBtn);

static const char* ShopHere() {
    auto board = ItemCreateFactory::Shown();
    return board && board->Kind() == MapKind::Island ? "IsolaShopDlg" : "DialogShop";
}

// Who only wants more coins, for nothing in particular, finds them in the shop of the map on which they are.
static const bool s_opener = DialogManager::Add("OpenGoldBuyDlg", {
    .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value& order) { return order.Is<OpenGoldDlgData>() ? "GoldBuyDlg" : ShopHere(); },
    .pass = [](Object& dialog, const Value& order) {
        // The opener may have chosen a shop instead, which has no such component and needs no
        // order.
        if (auto offer = dialog.Get<GoldBuyDlg>())
            offer->UpdatePanel(order.To<OpenGoldDlgData>());
    }});

// Rounded up, so a part of a gem costs a whole one: 100 coins are 23.26 gems, and cost 24.
int GoldBuyDlg::PriceOf(int coins) { return int(std::ceil(float(coins) / 4.3f)); }

void GoldBuyDlg::UpdatePanel(const OpenGoldDlgData& order) {
    m_order = order;
    At<Label>("view/money").SetText(ToText(order.needMoney));
    At<Label>("view/buyBtn/row/text").SetText(ToText(PriceOf(order.needMoney)));
    if (const std::string free = TellWhatLies(ItemIds::coins, order.needMoney); !free.empty())
        At<Label>("view/desc").SetText(free);
}

void GoldBuyDlg::ClickBuyBtn() {
    Wallet::Pay({ItemIds::kGems, PriceOf(m_order.needMoney)}, this, [this] {
        Coins::Earn(m_order.needMoney);
        GameData::Instance().playInfoCtl.AddCoin(m_order.needMoney);
        Sounds::Play("buy_soft_curr");
        CloseAction();
        // Runs last, when the coins are there to be spent. An order may come without it.
        if (m_order.callBack)
            m_order.callBack();
    });
}
