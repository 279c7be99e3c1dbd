// A pack for those who run out of stamina: every few days one of three, never the same twice in a row, for a day.

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/land/Pickups.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/OrderText.h"

namespace {
// One of the packs: text numbers, picture, price key, the point reported when it is sold, and its
// contents.
struct Bag {
    int title, praise;
    const char *picture, *price, *point;
    std::vector<ItemReawrdInfo> goods;
};
}
// The order is part of the saved data: tiliBagType and the orders hold the position counted from
// 1, so rows can't be swapped without changing what they mean.
static const Bag kBags[] = {
    {4072, 603, "shop/bag1", "stamina_supplement_pack_1", "20025", {{ItemIds::kStamina, 100}, {ItemIds::kCoins, 150}}},
    {4073, 602, "shop/bag2", "stamina_pack_2", "20026", {{ItemIds::kStamina, 280}, {ItemIds::kRedWorker, 1}}},
    {4073, 601, "shop/bag3", "event_surprise_pack_5.99", "20027", {{ItemIds::kStamina, 500}, {ItemIds::kGems, 180}}},
};
constexpr int kPopup = 114;
constexpr const char* kOffer = "tiliBag";

static Saved<Rec<PlayInfo>>& Player() { return GameData::Instance().playInfo; }
// Type 2 gives kBags[1]. Values outside are clamped: 0, as before the first offer, gives the first
// bag, and 7 the third.
static const Bag& BagOf(int type) { return kBags[std::clamp(type, 1, 3) - 1]; }

// Gives 0 when no bag was offered yet or this one is bought. The offer button and the dialog both
// take their end from here.
static int64_t EndOfOffer() {
    PlayInfo& player = *Player();
    return player.tiliBagOpenTime && !player.isBuyTiliBag ? Clock::End(player.tiliBagOpenTime, Clock::kDay) : 0;
}

// Picks evenly between the two other types. With no valid last type, luck below 33 gives 1, 33 to
// 65 gives 2, and anything above gives 3.
static int NextType(int last) {
    int luck = Random::Range(0, 100);
    switch (last) {
        case 1: return luck < 50 ? 2 : 3;
        case 2: return luck < 50 ? 1 : 3;
        case 3: return luck < 50 ? 1 : 2;
        default: return luck < 33 ? 1 : luck > 65 ? 3 : 2;
    }
}

static void Offer() {
    constexpr int kHour = 3600, kFirstLevel = 9;
    PlayInfo& player = *Player();
    // The interval is in hours and counts from the opening of the last bag, not from its end. With
    // 72 hours drawn, the next can come three days after that opening.
    if (player.playerLevel < kFirstLevel || TimedOffer::IsOn("freeTiliBag")
        || Clock::Since(player.tiliBagOpenTime) < int64_t(player.tiliBagIntervalTime) * kHour)
        return;
    player.tiliBagOpenTime = Clock::Now();
    // The old type is read before it is overwritten, which is what keeps the same bag from coming
    // twice in a row.
    player.tiliBagType = NextType(player.tiliBagType);
    player.tiliBagIntervalTime = Random::Range(72, 96);
    // Must be cleared for the new bag, or EndOfOffer would still return 0 after an earlier
    // purchase.
    player.isBuyTiliBag = 0;
    Player().Save();
    TimedOffer::Show(kPopup);
}

static Object* Open() {
    constexpr int kKeepsYouGoing = 4074;
    const PlayInfo& player = *Player();
    const Bag& bag = BagOf(player.tiliBagType);
    // The order data is the opening time and the type, such as "1000,2"; the handler below reads
    // them as pieces 0 and 1, so both places must keep this order.
    return PackDlg::Open({"TiliBag", bag.title, bag.picture, bag.praise, kKeepsYouGoing, bag.goods, bag.price, kOffer,
                          ToText(player.tiliBagOpenTime) + "," + ToText(player.tiliBagType), EndOfOffer(), "scene/clouds", 0, "", "",
                          TellWhatLies(ItemIds::stamina, 1)});
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    const OrderText sold(data);
    // The bag comes from the order and not from the player's present type, so a purchase that
    // completes after a new offer has begun still brings what was paid for.
    const Bag& bag = BagOf(sold.Number(1, 1, int(std::size(kBags))));
    Sold::Give(bag.goods);
    AdManager::GameBuryingPoint(bag.point);
    // Marks the present offer as bought only if the order belongs to it; a late order for an older
    // bag leaves the new one on sale.
    if (ToInt64(sold.Piece(0)) == Player()->tiliBagOpenTime)
        Player()->isBuyTiliBag = 1;
    Player().Save();
    TimedOffer::Update();
});

// Picture and title are functions because the type changes with each offer; they look up the bag
// when asked.
static const bool s_offer = TimedOffer::Add({.button = "tiliBag", .place = 30, .popup = kPopup, .until = EndOfOffer, .open = Open,
                                             .picture = [] { return std::string(BagOf(Player()->tiliBagType).picture); },
                                             .called = [] { return BagOf(Player()->tiliBagType).title; },
                                             .forTheTired = true});

static const bool s_low = Hooks::offerTiLiBag.Add(Offer);
