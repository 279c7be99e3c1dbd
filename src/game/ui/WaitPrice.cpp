/*
 * Turns the seconds left of a wait into a price, and shows, checks or takes it. Amount and
 * currency are worked out anew at each call, so the tag and the payment follow one rule. Wallet
 * does the taking.
 */
#include "game/ui/WaitPrice.h"

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Wallet.h"

constexpr int kCoinsForGem = 5;

bool WaitPrice::InCoins() { return GameData::Instance().isOpenGoldAct == 1; }

// What costs 3 gems costs 15 coins.
int WaitPrice::Of(int seconds) { return CommonUtils::GetCostByTime(seconds) * (InCoins() ? kCoinsForGem : 1); }

static ItemReawrdInfo PriceOf(int seconds) {
    return {WaitPrice::InCoins() ? ItemIds::kCoins : ItemIds::kGems, WaitPrice::Of(seconds)};
}

bool WaitPrice::CanPay(int seconds) { return Wallet::CanPay(PriceOf(seconds)); }

void WaitPrice::Show(Object& tag, int seconds) {
    const int price = Of(seconds);
    tag.SetActive(price > 0);
    tag.At<Image>("price/icon").SetPicture(Icon());
    tag.At<Label>("price/num").SetText(ToText(price));
}

void WaitPrice::Pay(BaseDialog& asks, int seconds, std::function<void()> paid) {
    // The sound belongs to a price that has been taken, so it waits in the callback.
    Wallet::Pay(PriceOf(seconds), &asks, [paid = std::move(paid)] {
        Sounds::Play("time_boost");
        paid();
    });
}
