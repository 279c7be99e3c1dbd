/*
 * Keeps a list of stamina shops, one for each map that adds itself, and finds the one whose map is
 * shown. A shop is a set of functions that reach its map's cells, saving and giving, so the shared
 * rules here work on any of them. The main map's shop is added below on top of ShopModel's record.
 * Once a second the period is checked and the shown shop's cells are brought up to date.
 */
#include "game/shop/goods/TiLiShop.h"

#include <algorithm>
#include <deque>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/net/Platfrom.h"
#include "game/shop/goods/ShopModel.h"
#include "game/ui/Rewards.h"

static std::deque<TiLiShop>& Shops() {
    // Created at the first call, so static initialisers in other files may add shops in any order.
    // A deque keeps its elements in place when it grows at the end, so pointers from Here stay
    // valid.
    static std::deque<TiLiShop> shops;
    return shops;
}

bool TiLiShop::Add(TiLiShop shop) {
    Shops().push_back(std::move(shop));
    return true;
}

const TiLiShop* TiLiShop::Here() {
    auto shop = std::ranges::find_if(Shops(), [](const TiLiShop& one) { return one.isHere(); });
    return shop == Shops().end() ? nullptr : &*shop;
}

Rec<BuyTiLiInfo> TiLiShop::Cell(int type) const {
    return First(cells(), [=](const auto& cell) { return cell->type == type; });
}

// Needs a cell of type Pack in the list, as the result isn't checked.
int TiLiShop::PackPrice() const { return Cell(BuyTiLiInfo::Pack)->GetCostBuyTime(); }

int TiLiShop::LeftCoinsGive() const {
    constexpr int kCoinsEach = 10, kMost = 70;
    int coins = GameData::Instance().playInfo->gold;
    // With a pack at 100 coins, 57 coins give 5 points and the rest doesn't count. At a price of
    // 2500, 2000 coins would give 200 but are capped at 70. Whoever can pay for a pack gets 0.
    return coins < PackPrice() ? std::min(coins / kCoinsEach, kMost) : 0;
}

static void UpdatePack(BuyTiLiInfo& pack, int secondsBefore) {
    if (pack.freshTime > 0)
        return;
    // True only on the update in which the wait has just run out, so the event is sent once and
    // not each second.
    if (secondsBefore > 0 && pack.buyTime != 1)
        EventManager::dispatchEvent(EventType::SHOWTILITIPS);
    if (pack.freshState)
        pack.buyTime = 1;
}

void TiLiShop::UpdateBuyTiLiList() const {
    bool changed = false;
    for (const auto& cell : cells()) {
        // Taken before UpdateLeftTime changes it; UpdatePack compares the two to notice the end of
        // a wait.
        int secondsBefore = cell->freshTime;
        cell->UpdateLeftTime();
        // Cards and videos report whether something changed that must be saved. The cell for left
        // coins is worked out afresh each time and needs more than 10 coins, so exactly 10 leave
        // it closed.
        if (cell->type == BuyTiLiInfo::ScratchCard)
            changed |= cell->FreshGuaguaCaiTime();
        else if (cell->type == BuyTiLiInfo::Pack)
            UpdatePack(*cell, secondsBefore);
        else if (cell->type == BuyTiLiInfo::LeftCoins)
            cell->isOpen = LeftCoinsGive() > 0 && GameData::Instance().playInfo->gold > 10;
        else if (cell->type == BuyTiLiInfo::Video)
            changed |= cell->FreshVideoTime(Platfrom::Instance().VideoTiLiFresh());
        cell->curTime = Clock::Now();
    }
    // Running times alone don't cause a save, which would otherwise happen every second.
    if (changed)
        save();
}

void TiLiShop::BeginDay(const std::vector<Rec<BuyTiLiInfo>>& cells) {
    // Changes the shared cells but doesn't save; that is left to the caller.
    for (const auto& cell : cells)
        if (cell->type == BuyTiLiInfo::Video)
            cell->buyTime = 0;
}

// The main map's

static ShopStateInfo& State() { return *ShopModel::Instance().shopStateInfo; }

static const bool s_main = TiLiShop::Add({
    .isHere = [] { return Scene::Name() == "MainScene"; },
    .cells = []() -> std::vector<Rec<BuyTiLiInfo>>& { return State().tiliList; },
    .save = [] { ShopModel::Instance().shopStateInfo.Save(); },
    .give = [](int stamina, Vec3 from) {
        std::vector<ItemReawrdInfo> reward{{ItemIds::kStamina, stamina}};
        Rewards::Give(reward, from);
    },
    .countsTasks = true});

// Packs come first; who has had one finds cards and videos from the next time on.
void TiLiShop::AddOpenTimes() {
    constexpr int kMany = 1000;  // a damaged save may have any number
    // Clamped before adding, so the result lies between 1 and 1001: -5 becomes 1, and 5000 becomes
    // 1001.
    int times = State().noTiLiTime = std::clamp(State().noTiLiTime, 0, kMany) + 1;
    bool hasBought = ShopModel::Instance().GetTiliInfoByType(BuyTiLiInfo::Pack)->buyTime > 0;
    for (const auto& cell : State().tiliList) {
        bool free = cell->type == BuyTiLiInfo::ScratchCard || cell->type == BuyTiLiInfo::Video;
        if (cell->type == BuyTiLiInfo::Pack) {
            cell->isOpen = true;
        } else if (free && !cell->isOpen && hasBought && times > 1) {
            // Reached at the second opening at the earliest, and only by a cell that is still
            // closed, so the state of one already open isn't set back to Ready.
            cell->isOpen = cell->isfreeTime = true;
            cell->getState = BuyTiLiInfo::Ready;
        }
    }
    ShopModel::Instance().shopStateInfo.Save();
}

static const bool s_time = [] {
    Hooks::eachSecond.Add([] {
        // The main map's period goes on whichever map is shown; the cells below are updated only
        // for the shop that is here.
        ShopModel::Instance().FreshTime();
        if (const TiLiShop* shop = TiLiShop::Here())
            shop->UpdateBuyTiLiList();
    });
    Hooks::newDay.Add([] {
        State().guaguacaiList.assign(12, 0);
        TiLiShop::BeginDay(State().tiliList);
        ShopModel::Instance().shopStateInfo.Save();
    });
    return true;
}();
