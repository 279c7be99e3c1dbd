/*
 * Pays rewards first and shows them afterwards. Grant adds each count to the profile, to a
 * registered currency or to a delivery, and Fly later sends only the pictures. Between the two,
 * the map behind Granted() holds by item id what is paid but has not flown yet: Grant raises it,
 * Fly and Earn lower it, so both halves need the same list. Show is apart from this and merely
 * fills a dialog's row with cells.
 */
#include "game/ui/Rewards.h"

#include "engine/anim/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Registry.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "game/core/Coins.h"
#include "game/core/Currency.h"
#include "game/core/Deliveries.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/ui/ButtonFlights.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Granted.h"
#include "game/ui/RewardCell.h"

std::vector<ItemReawrdInfo> Rewards::Of(const std::vector<std::string>& ids, const std::vector<std::string>& counts) {
    std::vector<ItemReawrdInfo> rewards;
    // The shorter list decides: three ids with two counts give two rewards.
    for (size_t i = 0; i < std::min(ids.size(), counts.size()); ++i)
        rewards.push_back({ToInt(ids[i]), ToInt(counts[i])});
    return rewards;
}

std::vector<ItemReawrdInfo> Rewards::Read(const std::string& pairs) {
    std::vector<ItemReawrdInfo> rewards;
    // A piece that has not exactly two parts is skipped, so "2075,150;1720" gives one reward.
    for (const std::string& pair : Split(pairs, ';'))
        if (auto parts = Split(pair, ','); parts.size() == 2)
            rewards.push_back({ToInt(parts[0]), ToInt(parts[1])});
    return rewards;
}

// Being local to the function, the registry exists from its first use, so static initialisers
// elsewhere can add to it in any order.
static Registry<int, std::function<void(int)>>& Currencies() {
    static Registry<int, std::function<void(int)>> currencies("the currency");
    return currencies;
}

bool Rewards::AddCurrency(int itemId, std::function<void(int)> pay, CodePlace code) {
    return Currencies().Add(itemId, std::move(pay), code);
}

std::map<int, int64_t>& Granted() {
    static std::map<int, int64_t> counts;
    return counts;
}

bool Rewards::IsCounted(int itemId) { return Currency::Of(itemId) || Currencies().Find(itemId); }

Rec<FeiJiInfo> Rewards::Grant(const std::vector<ItemReawrdInfo>& rewards, Rec<FeiJiInfo> delivery) {
    GameData& game = GameData::Instance();
    if (!delivery)
        delivery = std::make_shared<FeiJiInfo>();
    // The first case that matches pays, and an id that none of them knows is taken for a thing and
    // loaded into the delivery.
    for (const auto& [id, count] : rewards) {
        Granted()[id] += count;
        if (id == ItemIds::kGems)
            game.playInfoCtl.AddPlayInfoDiamond(count);
        else if (id == ItemIds::kCoins)
            Coins::Earn(count);
        else if (const Currency* currency = Currency::Of(id))
            (*game.playInfo).*currency->amount += count;
        else if (const auto pay = Currencies().Find(id))
            Guard("payment", [pay, count = count] { (*pay)(count); });
        else
            delivery->Load(ToText(id), count);
    }
    game.playInfo.Save();
    // The test is on the whole delivery: one passed in with items is added and returned even when
    // this call brought only currencies.
    if (!delivery->itemList.empty())
        Deliveries::Here().Add(delivery);
    return delivery->itemList.empty() ? nullptr : delivery;
}

void Rewards::Fly(const std::vector<ItemReawrdInfo>& rewards, Vec3 from) {
    for (const auto& [id, count] : rewards) {
        // The count is settled here also for a thing that lands on this map and gets no flight of
        // its own in this loop.
        Granted()[id] -= count;
        if (IsCounted(id))
            FlyingReward::FlyGoldItem(ToText(id), from, count);
        else if (!Deliveries::LandsHere(ToText(id)))
            ButtonFlights::FlyAway(ToText(id), from);
    }
    Hooks::planesCome(from);
}

void Rewards::Earn(int itemId, int count, Vec3 from) {
    if (count < 1)
        return;
    Grant({{itemId, count}});
    // Earn settles the count itself because it doesn't go through Fly: a count of 3 adds 3 in
    // Grant and takes 3 away here.
    Granted()[itemId] -= count;
    Hooks::rewardFlies(ToText(itemId), from, count);
}

void Rewards::Give(const std::vector<ItemReawrdInfo>& rewards, Vec3 from) {
    Grant(rewards);
    Fly(rewards, from);
}

void Rewards::Give(const std::vector<ItemReawrdInfo>& rewards) { Give(rewards, View::ShownNow().Centre()); }

// A long list gets its cells over a few frames: the last ones pop up much later.
static void AddCells(Object* row, Object* model, const std::vector<ItemReawrdInfo>& rewards, size_t shown, float delay) {
    constexpr size_t kInAFrame = 15;
    size_t end = std::min(rewards.size(), shown + kInAFrame);
    for (; shown < end; ++shown) {
        Object* cell = model->Copy(row);
        cell->Get<RewardCell>()->Show(rewards[shown]);
        cell->SetLocalScale(0);
        ScaleTo(cell, 1, 0.3f).SetEase(Ease::OutBack).SetDelay(delay);
        // Long lists pop up faster: 10 rewards follow each other by 0.12 seconds, 50 by 0.03, so
        // the whole row takes about 1.5 seconds at most.
        delay += std::min(0.12f, 1.5f / float(rewards.size()));
    }
    // Show has destroyed the model by then, so the next batch copies the row's last cell. The
    // lambda holds its own copy of the rewards, since the caller's list may be gone.
    if (shown < rewards.size())
        After(row, 0.01f, [=] { AddCells(row, row->ChildAt(row->ChildCount() - 1), rewards, shown, delay); });
}

void Rewards::Show(Object* row, const std::vector<ItemReawrdInfo>& rewards, float delay) {
    Object* model = row->ChildAt(0);
    AddCells(row, model, rewards, 0, delay);
    // Only now, as the first batch is copied from it; without rewards the row just loses this
    // cell.
    model->Destroy();
}
