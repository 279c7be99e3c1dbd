/*
 * Fills the pages of the zoo's shop, counts what is bought and takes the zoo's own currencies.
 * RowsOf() joins fixed table rows with the goods drawn for a page and turns them into wares
 * through WareOf(). CountOf() finds the counter that belongs to a ware. Goods, counters and
 * currencies all live in RoleData and outlast the panel, so the panel only has to refresh its
 * badge and amounts with ShowState() after a change.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/input/Fingers.h"
#include "engine/input/Touch.h"
#include "engine/widgets/ScrollView.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/MyEnum.h"
#include "game/core/Texts.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooLessons.h"
#include "game/maps/zoo/ZooMessages.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"
#include "game/shop/goods/GoodsShop.h"

static RoleData& Zoo() { return RoleData::Instance(); }

namespace {
// Chests and young animals, decorations, and what else is of use in the zoo. Its goods are drawn every six hours; what is
// bought comes by airship.
class ZooShopPanel : public GoodsShop {
public:
    // A page's number less one is its group in the shop's table, so Animals reads group 1. Group 0
    // has no page here; RowsOf() takes a single ware from it.
    enum Page { Animals = 2, Decorations, Specials };

    void AwakeUI() override;
    void OnUpdate() override;
    void OnDestroy() override;
    ShopModel::Rows RowsOf(int page) const override;
    int Bought(const ShopInfo& ware) const override { return CountOf(ware); }
    void AddBought(const ShopInfo& ware) override;
    bool CountsForTasks() const override { return false; }
    std::string Remark(const ShopInfo& ware) const override;
    void Pay(const ItemReawrdInfo& price, const Component* ware, std::function<void()> give) override;

protected:
    int AsksToRefresh() const override { return kOtherGoods; }
    void NewGoods() override;
    int64_t PeriodEnds() const override { return Zoo().GoodsEnd(); }
    void PeriodIsOver() override;
    void PageShown(int wares) override;

private:
    static int& CountOf(const ShopInfo& ware);
    void ShowState();

    // Shared by all visits, so the next one can begin where the last one ended.
    static inline int s_lastPage = Animals;
};
}
COMPONENT(ZooShopPanel, GoodsShop);

static const bool s_opener = DialogManager::Add("ZooShopPanel", {
    .layout = "ZooShopPanel", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& page) {
        if (!page.Empty())
            dialog.Get<ZooShopPanel>()->currentPage = page.To<int>();
    }});

// What was drawn for a page. There may be no animals, but always the others.
static Dict<int, int>* Drawn(int page) {
    auto& sections = Zoo()._shopGoods;
    // Counted from the end, because the animals' section is the one that may be missing. With
    // three sections Animals gives 3 and so index 0, Specials gives 1 and index 2. With two
    // sections Animals still gives 3, which is too many, and the result is null, while Decorations
    // gets index 0.
    size_t fromEnd = size_t(ZooShopPanel::Specials - page) + 1;
    return fromEnd > sections.size() ? nullptr : &sections[sections.size() - fromEnd];
}

static Rec<ShopInfo> WareOf(const ZooShopInfo& row, int page) {
    constexpr int kText = 2, kRedAnimal = 5;
    const std::string& itemId = row.forSell.front();
    auto ware = std::make_shared<ShopInfo>(ShopInfo{.type = page, .forSell = row.forSell, .limitNum = row.limitNum, .costList = row.cost,
                                                    .isfree = row.isFree});
    // For these the limit comes from the player's own data and replaces the one in the row.
    if (row.gridType == kRedAnimal)
        ware->limitNum = Zoo().GetLimit(ToInt(itemId));
    auto item = GameModelManager::Instance().GetItemInfoById(itemId);
    // Chests among the decorations keep the usual look. An item that isn't found counts as no
    // chest and gets the text.
    if (page == ZooShopPanel::Decorations && !(item && item->kindType == ItemInfo::Chest)) {
        ware->showType = kText;
        ware->desc = ToText(row.language);
    }
    return ware;
}

ShopModel::Rows ZooShopPanel::RowsOf(int page) const {
    constexpr size_t kChests = 3;
    const auto& groups = GameModelManager::Instance().ZooShopInfo();
    const auto& rows = groups[size_t(page) - 1];
    ShopModel::Rows wares;
    // The first three animal rows are offered without being drawn, as far as the level allows. The
    // group must have at least that many rows.
    for (size_t i = 0; page == Animals && i < kChests; ++i)
        if (rows[i]->level <= Zoo().ShownLevel())
            wares.push_back(WareOf(*rows[i], page));
    // Drawn goods are stored by item id only, so each is matched with the row that sells it first
    // in its list. One without such a row is left out.
    if (const auto* drawn = Drawn(page))
        for (const auto& [itemId, bought] : *drawn)
            if (auto row = First(rows, [id = ToText(itemId)](const auto& row) { return row->forSell.front() == id; }))
                wares.push_back(WareOf(*row, page));
    if (page == Animals && Zoo().ShownLevel() >= MyEnum::LUCKSHOPFREELEVEL)
        wares.push_back(WareOf(*groups.front().front(), page));
    return wares;
}

// Gives a reference into RoleData, so that AddBought() can count up in place. All free wares share
// one counter; a drawn ware has its count in its section, and anything else is counted by item id
// in _numBuyBox.
int& ZooShopPanel::CountOf(const ShopInfo& ware) {
    int itemId = ToInt(ware.forSell.front());
    if (ware.isfree)
        return Zoo()._freeRewardReceive;
    auto* drawn = Drawn(ware.type);
    return drawn && drawn->Has(itemId) ? (*drawn)[itemId] : Zoo()._numBuyBox[itemId];
}

void ZooShopPanel::AddBought(const ShopInfo& ware) {
    ++CountOf(ware);
    // Saved after the count has gone up. The badge is refreshed last, as a free chest may just
    // have been used up.
    RoleData::SaveRoleData();
    EventManager::dispatchEvent(EventType::ZOOTEXTCHANGE);
    ShowState();
}

// How many of a decoration the player has, wherever they are
std::string ZooShopPanel::Remark(const ShopInfo& ware) const {
    constexpr int kYouHave = 150700;
    if (ware.type != Decorations)
        return "";
    int itemId = ToInt(ware.forSell.front());
    return Replace(Texts::Of(kYouHave), "|param1|",
                   ToText(Zoo()._decorateList.Get(itemId) + ZoomItemCreateCtl::InUse(itemId)));
}

// Leaves, blueberries and sunflowers

static int* GoldOf(int itemId) {
    switch (itemId) {
        case 3001: return &Zoo()._greenGold;
        case 3002: return &Zoo()._blueGold;
        case 3003: return &Zoo()._yellowGold;
        default: return nullptr;
    }
}

void ZooShopPanel::Pay(const ItemReawrdInfo& price, const Component* ware, std::function<void()> give) {
    // Null means a currency that isn't the zoo's own, and the base class handles that payment.
    const int* owned = GoldOf(price.itemId);
    if (!owned)
        return GoodsShop::Pay(price, ware, std::move(give));
    if (Closing())
        return;
    // The exact price is enough: 10 owned for a price of 10 leaves 0. With 9 the other panel
    // opens, and give() isn't called.
    if (*owned < price.itemNum)
        return ZooLackGoodPanel::Open(price.itemId, *owned, price.itemNum);
    Zoo().AddGold(ToText(price.itemId), -price.itemNum);
    give();
}

// A visit

void ZooShopPanel::AwakeUI() {
    // Comes first, so that page and badge are chosen from current goods. An unfinished lesson goes
    // before a free chest, and that before the page of the last visit.
    Zoo().FreshGoods();
    currentPage = ZooLessons::ShopIsNew() ? int(Decorations) : Zoo().HasFreeChest() ? int(Animals) : s_lastPage;
    ShowState();
}

// Its director looks at what is touched.
void ZooShopPanel::OnUpdate() {
    constexpr Vec2 kEyes{70, 190};
    constexpr float kPart = 0.3f, kMost = 8, kTurns = 0.18f, kLooks = 1.3f;
    const Touch* touch = NewestTouch();
    if (!touch || touch->phase != Phase::Began)
        return;
    auto keeper = Owner().Find("view/keeper");
    // The way from the eyes to the finger, in the space of the keeper's parent. Touches to the
    // left of the eyes are ignored, which keeps the angle between -90 and 90 degrees.
    const Vec2 way = keeper->Parent()->ToLocal(touch->world) - keeper->LocalPosition().XY() - kEyes;
    if (way.x <= 0)
        return;
    // The head follows only a part of the angle. A touch 100 to the right and 20 up lies at about
    // 11.3 degrees and turns it by 3.4; one at 45 degrees would give 13.5 and is held at 8.
    const float angle = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
    // Ends a turn still under way, so that two sequences don't pull at the same rotation.
    Tweens::Kill(keeper);
    Sequence::On(keeper)
        .Append(RotateTo(keeper, std::clamp(kPart * angle, -kMost, kMost), kTurns))
        .Wait(kLooks)
        .Append(RotateTo(keeper, 0, 2 * kTurns));
}

void ZooShopPanel::OnDestroy() {
    s_lastPage = currentPage;
    GoodsShop::OnDestroy();
    ZooLessons::ShopIsLeft();
}

void ZooShopPanel::PageShown(int /*wares*/) {
    constexpr int kWords[] = {95539, 95540};
    // What the first leaves are for
    if (currentPage == Decorations && ZooLessons::ShopIsNew()) {
        // Needs a list that is already filled, since it marks the first ware in it.
        Object* first = At<ScrollView>("view/list").Content()->ChildAt(0);
        first->Find("jiantou")->SetActive(true);
        first->Find("left")->SetActive(false);
    }
    At<Label>("view/said/text").SetText(Texts::Of(kWords[Random::Range(0, int(std::size(kWords)))]));
}

void ZooShopPanel::NewGoods() {
    GoodsShop::NewGoods();
    ShowState();
}

void ZooShopPanel::PeriodIsOver() {
    Zoo().FreshGoods();
    ShowState();
}

void ZooShopPanel::ShowState() {
    Owner().Find(TabOf(Animals) + "/free")->SetActive(Zoo().HasFreeChest());
    // GoldOf() can be used without a null check here, because it knows all three of these ids.
    for (int kind : {3001, 3002, 3003})
        At<Label>("view/gold/" + ToText(kind) + "/text").SetText(ToText(*GoldOf(kind)));
}
