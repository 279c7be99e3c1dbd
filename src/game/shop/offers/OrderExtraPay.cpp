// Who has come far in the event of the orders is offered a large basket of food, for an hour.

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/core/GameData.h"
#include "game/events/stars/StarEvent.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/Trial.h"
#include "game/ui/OrderText.h"

// Sells one of two baskets of food, bound to one run of the order event. Offer hears the event's
// changes and, when its conditions hold, writes the start time and the basket's size into the run;
// EndOfOffer and Open work from those two fields. The start time also names the offer: Open puts
// it into the purchase data, and the purchase handler compares it with the run before marking it
// as bought.
constexpr int kPopup = 39, kHour = 3600;
constexpr const char* kOffer = "orderExtra";

namespace {
struct Basket {
    const char *price, *point;
    std::vector<ItemReawrdInfo> goods;
};
}
static const Basket kBaskets[] = {{"event_surprise_pack_5.99", "", {{2151, 2}, {2152, 2}, {2153, 2}, {2154, 2}}},
                                  {"order_deluxe_pack_2_14.99", "20012", {{2153, 2}, {2154, 2}, {2155, 2}, {2156, 2}}}};

static StarEvent& Orders() { return StarEvent::Of(StarEvent::Order); }
static const Basket& BasketOf(int size) { return kBaskets[size == 2 ? 1 : 0]; }

static int64_t EndOfOffer() {
    // 0 stands for both "not begun" and "already bought", so a set orderExtraTime alone doesn't
    // mean that the offer is on.
    const auto& run = Orders().run;
    return run->orderExtraTime && !run->isbuyOrderExtra ? Clock::End(run->orderExtraTime, kHour) : 0;
}

static void Offer() {
    constexpr int kFromLevel = 8, kGrown = 16;
    StarEvent& event = Orders();
    auto& run = event.run;
    // A start time that is already set blocks a second offer in the same run, bought or not. More
    // than an hour must be left, so that the offer's hour fits into the event.
    if (run->actState != BuildActStateInfo::Running || run->nowLevel < kFromLevel || run->orderExtraTime || event.LeftTime() <= kHour)
        return;
    // Both fields must be set before Show, because EndOfOffer is 0 without the time. Level 15 gets
    // size 1, the first basket; level 16 gets size 2.
    run->orderExtraTime = Clock::Now();
    run->orderExtraState = GameData::Instance().playInfo->playerLevel < kGrown ? 1 : 2;
    run.Save();
    TimedOffer::Show(kPopup);
}

static const bool s_start = StarEvent::changed.Add(Offer);

static Object* Open() {
    constexpr int kTitle = 4090, kSweet = 603, kWhatFor = 4091;
    const auto& run = Orders().run;
    const Basket& basket = BasketOf(run->orderExtraState);
    return PackDlg::Open({"OrderExtraPay", kTitle, "offers/food", kSweet, kWhatFor, basket.goods, basket.price, kOffer,
                          ToText(run->orderExtraTime) + "," + ToText(run->orderExtraState), EndOfOffer(), "scene/bakery"});
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    const OrderText sold(data);
    // The size comes from the purchase, so the buyer gets the basket that was on sale when they
    // paid, whatever the run holds now.
    const Basket& basket = BasketOf(sold.Number(1, 1, int(std::size(kBaskets))));
    if (*basket.point)
        AdManager::GameBuryingPoint(basket.point);
    // A payment for an earlier run still brings its goods below, but leaves the present run's
    // offer open.
    if (auto& run = Orders().run; run->orderExtraTime == ToInt64(sold.Piece(0))) {
        run->isbuyOrderExtra = 1;
        run.Save();
    }
    Sold::Give(basket.goods);
    TimedOffer::Update();
});

static const bool s_offer = TimedOffer::Add({.button = "orderExtraBtn", .place = 24, .popup = kPopup, .until = EndOfOffer, .open = Open});

static const bool s_trial = Trial::Add({.id = 87, .key = "orderextraiostest", .title = 4090, .picture = "offers/food", .cards = [] {
    std::vector<Trial::Card> cards;
    for (const Basket& basket : kBaskets)
        cards.push_back({basket.goods, basket.price});
    return cards;
}});
