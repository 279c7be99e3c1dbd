/*
 * Draws the mystery shop's goods from a table, prices them and keeps them in saved data until
 * their time is up. IsOpen is the way in: it checks that the shop is unlocked, has FreshShopData
 * draw anew when needed, and then lets SellOut mark what the player can no longer use. Callers
 * should go through it before they read the goods.
 */
#include "game/shop/goods/MySteryShop.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/core/Demand.h"
#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/core/Weighted.h"
#include "game/core/rows/ItemRows.h"

static const bool s_model = Models::Add<MySteryShop>();
static KeyedTable s_goods("mySteryShopInfos", &MySteryShopInfo::productid, "mysteryshopdata");

MySteryShop& MySteryShop::Instance() {
    static MySteryShop shop;
    return shop;
}

bool MySteryShopInfo::FitsPlayer() const {
    const PlayInfo& player = *GameData::Instance().playInfo;
    if (Demand::isMet(*ItemRows::GetItemInfoById(ToText(itemid))))
        return false;
    // The second case wants an exact match, so at roleLevel 3 only a row with 4 fits. The third is
    // open downwards: at statue level 4, rows up to 5 fit.
    switch (conditiontype) {
        case 1: return player.playerLevel >= conditioncanshu;
        case 2: return player.roleLevel + 1 == conditioncanshu;
        case 3: return PlayerView::Now().statueActiveLevel() + 1 >= conditioncanshu;
        default: return true;
    }
}

// The two lists belong together by position: when the second weight is picked from "20,30,50", the
// discount is 30.
int MySteryShopInfo::CountDiscount() const {
    std::vector<int> weights;
    for (const std::string& weight : Split(discountweight, ','))
        weights.push_back(ToInt(weight));
    return ToInt(EntryAt(Split(discounts, ','), Weighted::PickPlace(weights)));
}

static Rec<MySteryShopItemInfo> MakeGood(const MySteryShopInfo& row) {
    int off = row.CountDiscount();
    // Rounded up, so 30 percent off 25 costs 18, and a price of 0 stays 0.
    auto price = [&](int full) { return int(std::ceil(float(100 - off) * float(full) / 100)); };
    MySteryShopItemInfo good{.productid = row.productid, .buydiamond = price(row.needdiamond), .itemId = row.itemid,
                             .itemnum = row.itemnum, .buycoin = price(row.needcoin), .discount = off, .istips = row.istips,
                             .desctyp = row.desctype, .desccontent = row.descid, .positionindex = row.positionindex};
    // A good keeps one currency; the dialog takes any buycoin above 0 to mean coins.
    if (good.buydiamond > 0 && good.buycoin > 0)
        (Random::Range(0, 2) ? good.buydiamond : good.buycoin) = 0;
    return std::make_shared<MySteryShopItemInfo>(good);
}

void MySteryShop::FreshShopData() {
    constexpr size_t kPlaces = 10;
    auto rows = s_goods.All([](const MySteryShopInfo& row) { return row.randomweight > 0 && row.FitsPlayer(); });
    auto& goods = data->mySteryShopItemInfos;
    goods.clear();
    // Each drawn row leaves the list, so nothing comes twice, and the weights are gathered again
    // to match. Too few fitting rows give a shorter list.
    while (goods.size() < kPlaces && !rows.empty()) {
        std::vector<int> weights;
        for (const auto& row : rows)
            weights.push_back(row->randomweight);
        auto drawn = rows.begin() + Weighted::PickPlace(weights);
        goods.push_back(MakeGood(**drawn));
        rows.erase(drawn);
    }
    std::ranges::stable_sort(goods, {}, [](const auto& good) { return good->positionindex; });
    data->freshTime = Clock::Now();
    data->firstopen = true;
    data.Save();
}

int64_t MySteryShop::FreshAt() const { return Clock::End(data->freshTime, kStay); }

bool MySteryShop::IsOpen() {
    constexpr int kFunction = 16;
    if (!data->isOpen && !GameData::Instance().playInfo->FunIsOpen(kFunction))
        return false;
    // The first opening draws whatever the time is, and from then on isOpen spares the unlock
    // check.
    if (!std::exchange(data->isOpen, true) || Clock::Since(data->freshTime) >= kStay)
        FreshShopData();
    SellOut();
    return true;
}

// A friend who has come meanwhile needs nothing more.
void MySteryShop::SellOut() {
    for (const auto& good : data->mySteryShopItemInfos)
        if (const auto row = s_goods.Find(good->productid); !good->isbuy && row && !row->FitsPlayer()) {
            good->isbuy = true;
            data.Save();
        }
}

bool MySteryShop::HaseReadPoint() const {
    return data->firstopen && std::ranges::any_of(data->mySteryShopItemInfos, [](const auto& good) { return good->istips == 1; });
}
