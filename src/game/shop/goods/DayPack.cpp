/*
 * Chooses one gem pack a day and hands out what is bought. The stored number carries the state: 0
 * asks for a choice, kBought says that today's is gone, any other value is the id of today's pack.
 * Pick runs on a new day and, while the number is 0, each second.
 */
#include "game/shop/goods/DayPack.h"

#include <algorithm>

#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/Sold.h"
#include "game/ui/Rewards.h"

constexpr const char* kKey = "BuyDiamonSaveId";
// Must not be 0, or the check of each second would put up another pack right after the purchase.
constexpr int kBought = -1;

static KeyedTable s_packs("buyDiamondAcivities", &BuyDiamondAcivityInfo::id, "acitivtyExcel");

std::vector<Rec<BuyDiamondAcivityInfo>>& DayPack::Rows() { return s_packs.Rows(); }
Rec<BuyDiamondAcivityInfo> DayPack::Find(int id) { return s_packs.Find(id); }
Rec<BuyDiamondAcivityInfo> DayPack::OfToday() { return Find(Store::Int(kKey)); }

std::vector<ItemReawrdInfo> BuyDiamondAcivityInfo::Goods() const {
    std::string all = rewards;
    if (!seasonrewards.empty())
        all += ";" + EntryAt(Split(seasonrewards, ';'), std::max(0, PlayerView::Now().seasonStage() - 1));
    return Rewards::Read(all);
}

static bool Fits(const BuyDiamondAcivityInfo& pack) {
    std::vector<std::string> levels = Split(pack.levels, ',');
    int level = GameData::Instance().playInfo->playerLevel;
    // Both ends belong to the range: "5,14" fits levels 5 and 14. A text that isn't two numbers
    // long fits nobody.
    return pack.id != DayPack::kStarter && levels.size() == 2 && ToInt(levels[0]) <= level && level <= ToInt(levels[1]);
}

// Never yesterday's, where there is another one.
void DayPack::Pick() {
    auto packs = s_packs.All(Fits);
    if (packs.size() > 1)
        std::erase_if(packs, [](const auto& pack) { return pack->id == Store::Int(kKey); });
    // If no pack fits the level, the stored number stays as it was.
    if (!packs.empty())
        Store::SetInt(kKey, packs[size_t(Random::Range(0, int(packs.size())))]->id);
}

static const bool s_goods = Purchases::AddOffer(DayPack::goods, [](const std::string& id) {
    Sold::Give(DayPack::Find(ToInt(id))->Goods());
    // A purchase may arrive when another pack is already the day's; the goods are given, but
    // today's pack stays on offer.
    if (Store::Int(kKey) == ToInt(id))
        Store::SetInt(kKey, kBought);
});

static const bool s_days = [] {
    Hooks::newDay.Add(DayPack::Pick);
    Hooks::eachSecond.Add([] {
        if (Store::Int(kKey) == 0)
            DayPack::Pick();
    });
    return true;
}();
