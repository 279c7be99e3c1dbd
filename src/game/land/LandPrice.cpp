#include "game/land/LandPrice.h"

#include <algorithm>
#include <map>

#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Tables.h"
#include "game/core/rows/LandRows.h"
#include "game/land/GridManager.h"

namespace {
// What areas cost before they became dearer
struct FirstPrice {
    int mapType = 0;
    int needMagic = -1;
    RECORD(FirstPrice, mapType, needMagic);
};
}
static KeyedTable s_firstPrices("landFirstPrices", &FirstPrice::mapType);

// The first prices that were looked at last, and those of the areas for which the player had enough energy then. A new progress has
// none at its start.
constexpr const char *kSeen = "landPricesSeen", *kPromised = "landPricesPromised";
// Earlier games noted the last of these areas. It stays for a device that still has one.
constexpr const char* kPromisedUpTo = "landAtFirstPrice";

static std::map<int, int> Promised() {
    std::map<int, int> prices;
    for (const std::string& area : Split(Store::Text(kPromised), ';'))
        if (auto parts = Split(area, ','); parts.size() == 2)
            prices[ToInt(parts[0])] = ToInt(parts[1]);
    return prices;
}

// A price that can't be read is below 0.
static int Lower(const std::map<int, int>& prices, int mapType, int price) {
    auto known = prices.find(mapType);
    if (known == prices.end())
        return price;
    return price < 0 ? known->second : std::min(known->second, price);
}

static std::string Written(const std::map<int, int>& prices) {
    std::string text;
    for (auto [mapType, price] : prices)
        text += ToText(mapType) + "," + ToText(price) + ";";
    return text;
}

static void NoteFirstPrices() {
    std::map<int, int> first, promised = Promised();
    for (const auto& area : s_firstPrices.Rows())
        if (area->needMagic >= 0)
            first[area->mapType] = area->needMagic;
    const std::string seen = Written(first);
    if (Store::Has(kSeen) && Store::Text(kSeen) == seen)
        return;
    int energy = GameData::Instance().playInfo->nengLiang;
    const int last = Store::Int(kPromisedUpTo);
    for (const auto& area : LandRows::mainUnLockList()) {
        if (area->needRole < 0 || GridManager::IsOpen(area->mapType))
            continue;
        const int price = Lower(promised, area->mapType, Lower(first, area->mapType, area->needMagic));
        if (price < 0)
            continue;
        energy -= price;
        if (energy < 0 && area->mapType > last)
            break;
        promised[area->mapType] = price;
    }
    Store::SetText(kPromised, Written(promised));
    Store::SetText(kSeen, seen);
}
static const bool s_notes = Hooks::gameReady.Add(NoteFirstPrices);

bool LandPrice::IsEnergyOfUse() { return GameData::Instance().playInfo->nengLiang < kPlenty || !LandRows::AllMapIsOpen(); }

int LandPrice::Of(const MapUnLockInfo& area) { return Lower(Promised(), area.mapType, area.needMagic); }
