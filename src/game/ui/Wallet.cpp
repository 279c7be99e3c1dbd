/*
 * Compares a price with what the player has, takes it and runs the callback that gives the goods.
 * Pay() puts the last check, the taking, the giving and the saving into one function, which runs
 * at once or is handed on until missing coins have been bought. Energy that is short only brings a
 * tip.
 */
#include "game/ui/Wallet.h"

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "game/core/Currency.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/UITipsManager.h"

bool Wallet::CanPay(const ItemReawrdInfo& price) {
    const Currency* currency = Currency::Of(price.itemId);
    return currency && (*GameData::Instance().playInfo).*currency->amount >= price.itemNum;
}

static void Take(const ItemReawrdInfo& price) {
    GameData& game = GameData::Instance();
    // A negative amount would be added below, so only prices from 1 up are taken.
    if (price.itemNum < 1)
        return;
    const Currency& currency = *Currency::Of(price.itemId);
    if (price.itemId == ItemIds::kGems)
        game.playInfoCtl.AddPlayInfoDiamond(-price.itemNum);
    else
        (*game.playInfo).*currency.amount -= price.itemNum;
    (game.playInfoCtl.*currency.show)(-price.itemNum);
}

bool Wallet::StillAsks(const Component* asks) {
    if (!asks)
        return false;
    // An asker that stands in no dialog counts as there for as long as it exists itself.
    auto dialog = asks->Owner().GetUp<BaseDialog>();
    return !dialog || dialog->Lasts();
}

void Wallet::Pay(const ItemReawrdInfo& price, const Component* asks, std::function<void()> give) {
    constexpr int kNotEnough = 1645;
    const PlayInfo& player = *GameData::Instance().playInfo;
    auto pay = [price, asks = Ref<const Component>(asks), give = std::move(give)] {
        // While coins are being bought the asker may go or the money be spent, so both are checked
        // again.
        if (!StillAsks(asks) || !CanPay(price))
            return;
        Take(price);
        give();
        GameData::Instance().playInfo.Save();
    };
    if (price.itemId == ItemIds::kCoins ? player.CoinIsEngough(price.itemNum, pay)
                              : price.itemId == ItemIds::kGems ? player.MoneyIsEngough(price.itemNum) : CanPay(price))
        pay();
    else if (price.itemId == ItemIds::kEnergy)
        UITipsManager::ShowUiTips(Texts::Of(kNotEnough), Tone::No);
    else if (auto coins = PartOf<BaseDialog>(price.itemId == ItemIds::kCoins ? Scene::Find("GoldBuyDlg") : nullptr))
        coins->LastsWhile([asks = Ref<const Component>(asks)] { return StillAsks(asks); });
}
