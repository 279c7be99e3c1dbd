// While the stoves burn, magic is sold that orders would bring.

#include <algorithm>
#include <climits>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/land/LandPrice.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/Trial.h"
#include "game/ui/OrderText.h"

// Offers one of four packs during a calendar event, chosen by the player's level. Size picks the
// pack, and Open stores that choice, so that the button's picture, the dialog and the purchase
// agree on it from then on. The purchase handler marks the offer as bought, which makes End return
// 0. A listener has the offers looked at again when one of two game events changes what End
// depends on.
constexpr const char *kGoods = "orderSpeedPack", *kSize = "orderSpeedState", *kBought = "isBuyOrderSpeed";

namespace {
struct Magic {
    int untilLevel;  // of the player, to whom the pack is offered
    const char* price;
    std::vector<ItemReawrdInfo> goods;
    int praise;
    const char* picture;
};
}
// Sorted by rising untilLevel, on which the count in Size relies. INT_MAX in the last row leaves a
// pack for players of level 20 and above.
static const Magic kPacks[] = {{11, "4.99", {{ItemIds::kEnergy, 350}, {ItemIds::kCoins, 1000}}, 603, "energy/1"},
                              {15, "9.99", {{ItemIds::kEnergy, 650}, {ItemIds::kGems, 500}}, 603, "energy/2"},
                              {20, "19.99", {{ItemIds::kEnergy, 1350}, {ItemIds::kStamina, 550}}, 602, "energy/3"},
                              {INT_MAX, "49.99", {{ItemIds::kEnergy, LandPrice::kPlenty}, {2081, 1}}, 602, "offers/energy2"}};

// The offer goes half an hour before the day is over.
static int64_t End() {
    constexpr int kEarlier = 1800;
    // With 7200 seconds left in the event the offer ends in 5400. Without the event, after a
    // purchase, or when energy is of no use, there is no offer.
    const TimedEvent* event = TimedEvent::Of(42);
    return event && !Store::Int(kBought) && LandPrice::IsEnergyOfUse() ? Clock::Now() + event->LeftTime() - kEarlier : 0;
}

// A player who grows meanwhile still finds the pack that was offered.
static int Size() {
    int level = GameData::Instance().playInfo->playerLevel;
    // Counts the limits that the level has reached. Level 12 has passed 11 but not 15, so it gets
    // 1 + 1 = 2, the second pack; level 20 has passed three and gets the fourth.
    int fitting = 1 + int(std::ranges::count_if(kPacks, [=](const Magic& pack) { return level >= pack.untilLevel; }));
    int offered = Store::Int(kSize);
    // The clamp keeps a stored size that lies outside the table from choosing a row that isn't
    // there.
    return std::clamp(offered ? offered : fitting, 1, int(std::size(kPacks)));
}

// Sizes count from 1, because 0 in the store means that nothing was offered yet; hence the - 1.
static const Magic& PackOf(int size) { return kPacks[std::clamp(size, 1, int(std::size(kPacks))) - 1]; }
static std::string Picture() { return PackOf(Size()).picture; }

static const bool s_goods = Purchases::AddOffer(kGoods, [](const std::string& size) {
    const Magic& pack = PackOf(OrderText(size).Number(0, 1, int(std::size(kPacks))));
    // Must come before the update, since End reads this mark to take the offer away.
    Store::SetInt(kBought, 1);
    Sold::Give(pack.goods);
    TimedOffer::Update();
});

static Object* Open() {
    constexpr int kTitle = 4086;
    int size = Size();
    // From here on the size is fixed, even if the player rises a level before paying.
    Store::SetInt(kSize, size);
    const Magic& pack = PackOf(size);
    return PackDlg::Open({.name = "OrderSpeedPay", .title = kTitle, .picture = Picture(), .praise = pack.praise, .goods = pack.goods,
                          .price = pack.price, .offer = kGoods, .data = ToText(size), .until = End(), .scene = "scene/night"});
}

static const bool s_offer =
    TimedOffer::Add({.button = "orderSpeedPayBtn", .place = -42, .until = End, .open = Open, .picture = Picture, .rows = {"btns"}});

// It goes when the last land is open, and comes back when magic is spent.
static const bool s_follows = [] {
    // Static, because the event manager is handed its address and calls it long after this
    // function has returned.
    static struct Listener : Living {
        void OnChange(const EventData&) { TimedOffer::Update(); }
    } listener;
    for (EventType type : {EventType::UPDATENENGLIANG, EventType::OPENYUNEVENT})
        EventManager::addEventListener(type, {&listener, &Listener::OnChange});
    return true;
}();

static const bool s_trial = Trial::Add({.id = 91, .key = "orderspeediostest", .title = 4086, .picture = "energy/1", .cards = [] {
    std::vector<Trial::Card> cards;
    for (const Magic& pack : kPacks)
        cards.push_back({pack.goods, pack.price});
    return cards;
}, .isOfUse = LandPrice::IsEnergyOfUse});
