/*
 * Keeps which groups of items go to which island, as JSON in the store, and tells item creation
 * where an item should land. That question runs from the item to its groups and from a group to
 * its island. Load puts the lists in order, which At relies on for its index.
 */
#include "game/land/HelpDropSaveInfo.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/data/Store.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/core/rows/LandRows.h"
#include "game/land/ItemCreateManager.h"

constexpr const char* kKey = "HelpDropSaveInfo";

static Table<HelpDropInfo> s_groups("helpDropInfoList", "acitivtyExcel");

// The value itself is not used; its initialiser is there to set the two hooks.
static const bool s_helps = [] {
    PlayerView::Now().inEventArea = [](int island, const std::string& cell) {
        return bool(LandRows::GetMapTileInfoByTypePos(island, cell));
    };
    ItemCreateManager::preferredArea.Add([](const std::string& itemId) {
        // Loaded anew at each question, so the latest saved choice counts. Without one the answer
        // is 0, no preference.
        return Store::Has(kKey) ? HelpDropSaveInfo::Load().ItemInMapType(itemId) : 0;
    });
    return true;
}();

const std::vector<Rec<HelpDropInfo>>& HelpDropSaveInfo::Groups() { return s_groups.Rows(); }

static bool IsKnown(int id) {
    return std::ranges::any_of(HelpDropSaveInfo::Groups(), [=](const auto& group) { return group->id == id; });
}

// Whatever was saved, every island has its places, and nothing stands there that doesn't exist.
HelpDropSaveInfo HelpDropSaveInfo::Load() {
    Rec<HelpDropSaveInfo> saved = FromJson<HelpDropSaveInfo>(Store::Text(kKey));
    HelpDropSaveInfo info = saved ? *saved : HelpDropSaveInfo();
    for (auto* list : {&info.typeList1, &info.typeList2, &info.typeList3}) {
        // Short lists are filled up with 0 and long ones cut: {4} becomes {4, 0, 0}.
        list->resize(kPlaces);
        std::ranges::replace_if(*list, [](int id) { return !IsKnown(id); }, 0);
    }
    return info;
}

void HelpDropSaveInfo::Save() const { Store::SetText(kKey, ToJson(*this)); }

int& HelpDropSaveInfo::At(int place) {
    // Takes 0 to 8. Place 7 is beyond 2 * 3, so it lies in typeList3, at index 7 % 3 = 1.
    auto& list = place < kPlaces ? typeList1 : place < 2 * kPlaces ? typeList2 : typeList3;
    return list[size_t(place % kPlaces)];
}

int HelpDropSaveInfo::IslandOf(int id) const {
    int island = kFirstIsland;
    for (const auto* list : {&typeList1, &typeList2, &typeList3}) {
        if (Holds(*list, id))
            return island;
        ++island;
    }
    return 0;
}

bool HelpDropSaveInfo::isSelectIn(int id) const { return IslandOf(id) != 0; }

int HelpDropSaveInfo::ItemInMapType(const std::string& itemId) const {
    for (const auto& group : Groups())
        if (Holds(group->items, itemId))
            if (int island = IslandOf(group->id))
                return island;
    return 0;
}
