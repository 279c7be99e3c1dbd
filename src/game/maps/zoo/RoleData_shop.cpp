// What the zoo's shop sells until its time is up. A section holds each article with how many of it were bought.

#include <algorithm>
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/core/GameModelManager.h"
#include "game/core/MyEnum.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/maps/zoo/RoleData.h"
#include "game/shop/goods/ShopModel.h"

using Rows = std::vector<Rec<ZooShopInfo>>;

template <class Fits>
static Rows RowsOf(size_t type, Fits fits) {
    const auto& groups = GameModelManager::Instance().ZooShopInfo();
    Rows rows;
    if (type <= groups.size())
        std::ranges::copy_if(groups[type - 1], std::back_inserter(rows), [&](const auto& row) { return !row->forSell.empty() && fits(*row); });
    return rows;
}

// One by chance. It leaves the list.
static void Draw(Rows& rows, Dict<int, int>& section) {
    if (rows.empty())
        return;
    auto drawn = rows.begin() + Random::Range(0, int(rows.size()));
    section[ToInt((*drawn)->forSell.front())] = 0;
    rows.erase(drawn);
}

// Young animals of kinds that the zoo has reached
static Dict<int, int> Animals(int level) {
    std::set<int> types;
    const auto& levels = GameModelManager::Instance().ZooLevelInfo();
    for (int i = 0; i <= level && i < int(levels.size()); ++i)
        types.insert(levels[size_t(i)]->unlock);
    Dict<int, int> section;
    for (int gridType : {4, 5}) {
        Rows rows = RowsOf(2, [&](const ZooShopInfo& row) {
            auto animal = GameModelManager::Instance().ZooZooInfo().Get(ToInt(row.forSell.front()));
            return row.gridType == gridType && animal && types.contains(animal->type);
        });
        Draw(rows, section);
    }
    return section;
}

// With the first house comes what the lesson about decorations needs.
static Dict<int, int> Decorations(int shownLevel, bool isFirstHouse) {
    constexpr int kLessons = 5290;
    Dict<int, int> section;
    Rows always = RowsOf(3, [](const ZooShopInfo& row) { return row.goods == 1; });
    Rows others = RowsOf(3, [=](const ZooShopInfo& row) { return row.goods == 2 && row.level <= shownLevel; });
    Draw(always, section);
    int count = others.empty() ? 0 : std::min(int(others.size()), Random::Range(2, 4));
    if (isFirstHouse && count > 0) {
        section[kLessons] = 0;
        --count;
        std::erase_if(others, [](const auto& row) { return ToInt(row->forSell.front()) == kLessons; });
    }
    while (count-- > 0)
        Draw(others, section);
    return section;
}

static Dict<int, int> Specials() {
    Dict<int, int> section;
    for (int goods : {3, 4}) {
        Rows rows = RowsOf(4, [=](const ZooShopInfo& row) { return row.goods == goods; });
        Draw(rows, section);
    }
    return section;
}

static const bool s_joined = ShopModel::newGoods.Add([] { RoleData::Instance().DrawGoods(); });

int64_t RoleData::GoodsEnd() { return Clock::End(_shopLastRefreshTime, ShopStateInfo::kPeriod); }

void RoleData::FreshGoods() {
    ShopModel::Instance().FreshTime();
    if (_shopGoods.empty() || GoodsEnd() <= Clock::Now())
        DrawGoods();
}

void RoleData::DrawGoods() {
    constexpr int kShopOpens = 3;
    if (_level < kShopOpens)
        return;
    // Not ahead of a clock that was put back, or each look would bring new goods.
    _shopLastRefreshTime = std::min(ShopModel::Instance().shopStateInfo->curTime, Clock::Now());
    _shopGoods.clear();
    for (auto& section : {Animals(_level), Decorations(ShownLevel(), HasFirstPresent()), Specials()})
        if (!section.Empty())
            _shopGoods.push_back(section);
    _freeRewardReceive = 0;
    _numBuyBox.Clear();
    _limit.Clear();
    SaveRoleData();
}

// One comes with all new goods, also before the player has seen them.
bool RoleData::HasFreeChest() {
    bool isTaken = _freeRewardReceive && Clock::Since(_shopLastRefreshTime) < ShopStateInfo::kPeriod;
    return ShownLevel() >= MyEnum::LUCKSHOPFREELEVEL && !isTaken;
}

int RoleData::GetLimit(int type) {
    if (!_limit.Has(type)) {
        _limit[type] = Random::Range(1, 3);
        SaveRoleData();
    }
    return _limit[type];
}
