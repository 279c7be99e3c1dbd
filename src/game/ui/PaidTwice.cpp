/*
 * Turns a price into gems at the rate of a gem pack and gives them through Rewards, as the handler
 * that Purchases::comesInGems holds.
 */
#include "game/ui/PaidTwice.h"

#include <cmath>

#include "engine/core/Strings.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ProductInfo.h"
#include "game/core/rows/ShopInfo.h"
#include "game/core/rows/ShopRows.h"
#include "game/net/Purchases.h"
#include "game/ui/Rewards.h"

// The dearest pack that the money would buy sets the rate.
static int GemsFor(double dollars) {
    double rate = 0;
    // The last row that fits wins, so the order of the list matters. The first gem pack counts
    // even when it is too dear, so that a small sum has a rate, too: 100 gems for 5 dollars make
    // 40 for 2.
    for (const auto& row : ShopRows::shopInfoList())
        if (row->type == ShopInfo::Gems && (rate == 0 || row->dollar <= dollars + 0.001))
            rate = ToInt(row->forSell.at(1)) / double(row->dollar);
    return int(std::lround(rate * dollars));
}

void GiveGemsFor(const std::string& priceKey) {
    Rec<ProductInfo> product = ShopRows::GetProduct("android", priceKey);
    std::vector<ItemReawrdInfo> gems{{ItemIds::kGems, GemsFor(ToDouble(product ? product->money : priceKey))}};
    Rewards::Give(gems);
}

static const bool s_comes = Purchases::comesInGems.Add(GiveGemsFor);
