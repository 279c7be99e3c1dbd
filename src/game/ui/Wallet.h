#pragma once

#include <functional>

#include "engine/core/Component.h"
#include "game/core/ItemReawrdInfo.h"

// Takes prices in gems, coins and energy. A price is taken when the player says yes, and what it pays for is given in the
// same step: nothing can come between the two, and the disk has both or neither.
//     Wallet::Pay({ItemIds::kGems, 99}, this, [this] { NewGoods(); });
class Wallet {
public:
    // Who is short of it is led to the shop, over whatever asks, and finds that again afterwards. Missing coins can be bought
    // there in one go, for as long as what asks for them is there: then the purchase goes on by itself.
    static void Pay(const ItemReawrdInfo& price, const Component* asks, std::function<void()> give);
    static bool CanPay(const ItemReawrdInfo& price);
    // Whoever asks for a price is still there, and so is what it belongs to (BaseDialog::LastsWhile).
    static bool StillAsks(const Component* asks);
};
