/*
 * Sells a basket of ingredients in one of two sizes and hands it out when it is paid for. Offer
 * decides by level and a stored time whether the window opens. InitUI chooses the size by level,
 * shows that basket and passes the size as text to both pay buttons. The handler registered under
 * kGoods reads a size from its text and fills the bag from the same Basket, with or without the
 * window.
 */
#include "game/life/people/OrderIngredientPay.h"

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/TaskRows.h"
#include "game/net/Purchases.h"
#include "game/ui/ButtonFlights.h"
#include "game/ui/DescDialog.h"
#include "game/ui/OrderText.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"

COMPONENT(OrderIngredientPay, BaseDialog, ClickRed, ClickClose);

static const bool s_opener = DialogManager::Add("OpenOrderIngredientPay", {
    .layout = "OrderIngredientPay", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

constexpr const char* kGoods = "ingredients";
constexpr const char* kNextOffer = "orderIngredientTime";

// The larger basket is for who has met all that grows and clucks.
static std::vector<ItemReawrdInfo> Basket(int size) {
    if (size == 2)
        return {{1000, 20}, {860, 20}, {930, 20}, {1060, 20}, {1160, 20}};
    return {{1000, 25}, {860, 25}, {930, 25}, {ItemIds::kCoins, 300}};
}

// Of one that no order asks for yet. Their list begins with the lowest levels.
static std::string WhatIsForLater(const std::vector<ItemReawrdInfo>& basket) {
    constexpr int kAsksFrom = 98203;
    for (const ItemReawrdInfo& reward : basket) {
        const std::string id = ToText(reward.itemId);
        // As the list begins with the lowest levels, the first order with this ingredient tells
        // the level from which it is needed. If that is 10 and the player is at 9, the text names
        // the ingredient and 10. Only the first such ingredient is named, and one in no order is
        // passed over.
        const Rec<OrderInfo> first = First(TaskRows::listOrder(), [&](const auto& order) { return Holds(order->materialList, id); });
        if (first && first->level > GameData::Instance().playInfo->playerLevel)
            return Replace(Replace(Texts::Of(kAsksFrom), "|param1|", Texts::Sprite(id)), "|level|", ToText(first->level));
    }
    return "";
}

static int SizeForPlayer() { return GameData::Instance().playInfo->playerLevel >= 9 ? 2 : 1; }

// Ingredients go into the bag and not to the map.
static const bool s_goods = Purchases::AddGoods(kGoods, [](const std::string& size) {
    constexpr float kOneByOne = 0.1f;
    constexpr int kBaskets = 2;
    auto dialog = Scene::Find("OrderIngredientPay");
    // With the window gone, the goods fly from the middle of the view instead.
    const Vec3 from = dialog ? dialog->Find("view/goods")->Position() : View::ShownNow().Centre();
    float wait = 0;
    for (const ItemReawrdInfo& reward : Basket(OrderText(size).Number(0, 1, kBaskets))) {
        if (Rewards::IsCounted(reward.itemId)) {
            Rewards::Give({reward}, from);
            continue;
        }
        // The bag gets them at once, so the goods don't depend on the flight. Flights start at 0,
        // 0.1, 0.2 seconds and so on.
        GameData::Instance().AddToBagDic(ToText(reward.itemId), reward.itemNum);
        ButtonFlights::FlyItemToBag(ToText(reward.itemId), from, wait, wait == 0);
        wait += kOneByOne;
    }
});

void OrderIngredientPay::Offer() {
    constexpr int kFromLevel = 6, kNotAt = 8, kHour = 3600, kLeast = 24 * kHour, kMost = 36 * kHour;
    int level = GameData::Instance().playInfo->playerLevel;
    int64_t pause = Store::Int64(kNextOffer) - Clock::Now();
    // The line below never stores a time more than 36 hours ahead. A longer pause, as after the
    // clock was set back, is ignored: 30 hours left hold the offer back, 40 don't.
    if (level < kFromLevel || level == kNotAt || (pause > 0 && pause <= kMost))
        return;
    // Stored before the window opens, so the pause runs whether or not anything is bought.
    Store::SetInt(kNextOffer, Clock::Now() + Random::Range(kLeast / kHour, kMost / kHour) * kHour);
    DialogManager::Call("OpenOrderIngredientPay");
}

void OrderIngredientPay::InitUI() {
    int size = SizeForPlayer();
    At<Image>("view/red").SetPicture(size == 2 ? "orders/hamper" : "orders/hamper_small");
    Rewards::Show(Owner().Find("view/goods"), Basket(size), 0.35f);
    if (const std::string later = WhatIsForLater(Basket(size)); !later.empty())
        At<Label>("view/words").SetText(later);
    // Both buttons sell the same basket. Its size is fixed here, so reaching level 9 while the
    // window is open doesn't change what is sold.
    for (const char* button : {"view/buyBtn", "view/sure/buyBtn"})
        At<PayButton>(button).Sell("quick_production_package2_1.99", kGoods, [this] {
            Sounds::Play("gift_open");
            CloseAction();
        }, ToText(size));
}

void OrderIngredientPay::ClickRed() {
    DialogManager::Open<DescDialog>("DialogDec")->UpdateDesc("2320", false, Texts::about);
}
