#include "game/land/LandPrice.h"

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
    int needMagic = 0;
    RECORD(FirstPrice, mapType, needMagic);
};
}
static KeyedTable s_firstPrices("landFirstPrices", &FirstPrice::mapType);

// The last area for which a player's energy was enough then. It is noted once for each progress: for a new one at its start, with
// no energy yet.
constexpr const char* kPaidFor = "landAtFirstPrice";

static int FirstPriceOf(const MapUnLockInfo& area) {
    Rec<FirstPrice> first = s_firstPrices.Find(area.mapType);
    return first ? first->needMagic : area.needMagic;
}

static void NoteFirstPrices() {
    if (Store::Has(kPaidFor))
        return;
    int last = 0, energy = GameData::Instance().playInfo->nengLiang;
    for (const auto& area : LandRows::mainUnLockList()) {
        if (area->needRole < 0 || GridManager::IsOpen(area->mapType))
            continue;
        energy -= FirstPriceOf(*area);
        if (energy < 0)
            break;
        last = area->mapType;
    }
    Store::SetInt(kPaidFor, last);
}
static const bool s_notes = Hooks::gameReady.Add(NoteFirstPrices);

int LandPrice::Of(const MapUnLockInfo& area) { return area.mapType <= Store::Int(kPaidFor) ? FirstPriceOf(area) : area.needMagic; }
