// Who has made it rain again and again is offered a pack for the next cloud, once in a run, for half a day.

#include "engine/core/Clock.h"
#include "engine/data/Store.h"
#include "game/core/ItemIds.h"
#include "game/events/buffdrop/BuffDropEvent.h"
#include "game/events/stars/StarEvent.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"

constexpr int kPopup = 43, kHalfADay = 43200;
constexpr const char *kOffer = "buffDropPack", *kSince = "buffdroptime";
static const std::vector<ItemReawrdInfo> kGoods{{ItemIds::kCoins, 700}, {ItemIds::kGems, 150}, {ItemIds::kStamina, 500}};

static int64_t EndOfOffer() {
    return Store::Int64(kSince) ? Clock::Now() + kHalfADay - Store::Since(kSince) : 0;
}

static Object* Open() {
    constexpr int kTitle = 4070, kPraise = 601;
    return PackDlg::Open({"BuffDropPay", kTitle, "buffdrop/rain", kPraise, 0, kGoods, "collection_booster_pack", kOffer, "", EndOfOffer(), "scene/clouds"});
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string&) {
    Sold::Give(kGoods);
    AdManager::GameBuryingPoint("20028");
    auto& stars = StarEvent::Of(StarEvent::Stamina).run;  // who has this much needs no other pack for it
    stars->isOpenBuyPage = 1;
    stars.Save();
    Store::SetInt(kSince, Clock::Now() - kHalfADay);
    TimedOffer::Update();
});

static const bool s_offer = TimedOffer::Add({.button = "buffDropBuy", .place = 28, .popup = kPopup, .until = EndOfOffer, .open = Open});

static const bool s_seen = BuffDropEvent::seen.Add([] {
    constexpr size_t kLevels = 3;
    if (Store::Int64(kSince) || BuffDropEvent::Instance().run->getLevelList.size() <= kLevels)
        return;
    Store::SetInt(kSince, Clock::Now());
    TimedOffer::Show(kPopup);
});
