// A big pack for Saturday and Sunday.

#include "engine/core/Clock.h"
#include "engine/data/Store.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/LocalTime.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"

constexpr int kPopup = 18, kShown = -1;
constexpr const char *kOffer = "weekendFun", *kKey = "weekendFunTime", *kPrice = "9.99";

static std::vector<ItemReawrdInfo> Goods() { return Sold::Useful({{ItemIds::kGems, 550}, {ItemIds::kCoins, 1250}, {3190, 2}}); }

// When the player's Sunday ends; 0 on other days, and when it is bought.
static int64_t EndOfOffer() {
    constexpr int kFirstLevel = 9, kSaturday = 6, kSunday = 0;
    std::tm today = CommonUtils::ConvertLongToDateTime(Clock::Now());
    int daysLeft = today.tm_wday == kSaturday ? 2 : today.tm_wday == kSunday ? 1 : 0;
    bool hadOne = Store::Int64(kKey) > 0 && Store::Since(kKey) <= 2 * Clock::kDay;
    if (GameData::Instance().playInfo->playerLevel < kFirstLevel || !daysLeft || hadOne)
        return 0;
    return LocalTime::AtHour(24 * daysLeft);
}

// From now on, until something is bought, weekends only bring the button.
static Object* Open() {
    Store::SetInt(kKey, kShown);
    constexpr int kTitle = 4069, kPraise = 607, kAboutChest = 98600, kChest = 3190;
    auto goods = Goods();
    return PackDlg::Open({"weekendFunPay", kTitle, "offers/weekend", kPraise, goods.back().itemId == kChest ? kAboutChest : 0, goods,
                          kPrice, kOffer, "", EndOfOffer(), "scene/fair"});
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string&) {
    Store::SetInt(kKey, Clock::Now());
    Sold::Give(Goods());
    AdManager::GameBuryingPoint("20018");
    TimedOffer::Update();
});

static const bool s_offer = TimedOffer::Add({.button = "weekendFun", .place = 32, .popup = kPopup, .until = EndOfOffer, .open = Open});

// It shows itself once.
static const bool s_weekend = [] {
    Hooks::newDay.Add(TimedOffer::Update);
    Hooks::eachSecond.Add(Heard::Late, [] {  // after the growth fund, and so before it on the screen
        if (Store::Int(kKey) != kShown && EndOfOffer())
            TimedOffer::Show(kPopup);
    });
    return true;
}();
