// Energy for those who can't wait to see what lies under the clouds: six areas sell a pack, with something on top.

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/MapUnLockInfo.h"
#include "game/land/MapLockItem.h"
#include "game/land/Pickups.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"

namespace {
// The pack of one area. LandRows needs a row for its mapType, since the opener reads needMagic
// from there without a check.
struct EnergyPack {
    int mapType;
    const char *picture, *price;
    std::vector<ItemReawrdInfo> goods;  // the energy first
    int praise = 614;
};
}
// PackOf takes the first row that fits, so an area may appear once; a second row for it would
// never be found.
static const EnergyPack kPacks[] = {
    {8, "offers/energy1", "essence_gift_pack1_4.99", {{ItemIds::kEnergy, 105}, {ItemIds::kStamina, 350}}},
    {10, "offers/energy1", "essence_gift_pack2_9.99", {{ItemIds::kEnergy, 325}, {ItemIds::kStamina, 325}, {ItemIds::kGems, 250}}},
    {12, "offers/energy2", "19.99", {{ItemIds::kEnergy, 1180}, {ItemIds::kCoins, 1180}}},
    {15, "offers/energy2", "essence_gift_pack4_49.99", {{ItemIds::kEnergy, 1760}, {ItemIds::kStamina, 550}, {2148, 2}}},
    {17, "offers/energy2", "essence_gift_pack4_49.99", {{ItemIds::kEnergy, 2580}, {ItemIds::kStamina, 600}, {ItemIds::kGems, 600}}},
    {31, "offers/energy2", "essence_gift_pack4_49.99", {{ItemIds::kEnergy, 3260}, {ItemIds::kCoins, 3000}}, 604},
};
constexpr const char* kOffer = "lockYunPay";

static const EnergyPack* PackOf(int mapType) {
    auto pack = std::ranges::find(kPacks, mapType, &EnergyPack::mapType);
    return pack == std::end(kPacks) ? nullptr : pack;
}

static const bool s_sold = MapLockItem::energySold.Add([](int mapType) {
    const EnergyPack* pack = PackOf(mapType);
    // goods[0] is read as the energy, which is why a pack has to start with it: area 12 answers
    // 1180, an area without a pack 0.
    return pack ? pack->goods[0].itemNum : 0;
});

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& mapType) {
    constexpr const char* kSold = "lockyunpay";
    const EnergyPack* pack = PackOf(ToInt(mapType));
    // The check comes before the purchase is noted or goods are given, so an unknown area changes
    // nothing here.
    if (!pack)
        throw std::out_of_range("no energy is sold for land " + mapType);
    std::string before = Store::Text(kSold);
    // The areas bought are kept as one text with commas: after "8" a purchase for 12 makes "8,12".
    // A repeated purchase is added again.
    Store::SetText(kSold, (before.empty() ? "" : before + ",") + mapType);
    Sold::Give(pack->goods);
});

static const bool s_opener = DialogManager::Add("LockYunPay", {
    .layout = "PackDlg", .name = "LockYunPay", .again = DialogManager::Again::Nothing, .sound = "popup_open",
    .choose = [](const Value& mapType) { return PackOf(mapType.To<int>()) ? "PackDlg" : ""; },
    .pass = [](Object& dialog, const Value& mapType) {
        constexpr int kTitle = 4086, kLiftsClouds = 619;
        // The pointer is followed unchecked because choose has already answered with an empty
        // layout name for areas without a pack.
        const EnergyPack& pack = *PackOf(mapType.To<int>());
        const int cost = LandRows::GetMainUnLock(pack.mapType)->needMagic;
        // The area travels as the order's data and comes back to the purchase handler as mapType.
        // The hint is given what is still missing: with a cost of 500 and 120 in hand, 380.
        dialog.Get<PackDlg>()->pack = {.title = kTitle, .picture = pack.picture, .praise = pack.praise, .words = kLiftsClouds,
                                       .goods = pack.goods, .price = pack.price, .offer = kOffer, .data = ToText(pack.mapType),
                                       .scene = "scene/night", .param1 = ToText(cost),
                                       .hint = TellWhatLies(ItemIds::energy, cost - GameData::Instance().playInfo->nengLiang)};
    }});
