#include "game/core/HiddenPlane.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/rows/ItemRows.h"

static bool IsKnown(const std::string& itemId) { return bool(ItemRows::GetItemInfoById(itemId)); }

bool HiddenPlane::IsIt(const FeiJiInfo& plane) { return !plane.itemList.empty() && std::ranges::none_of(plane.itemList, IsKnown); }

// A damaged save may name anything, and any number of it.
void HiddenPlane::Load(const std::string& itemId) {
    constexpr size_t kMost = 500;
    if (!IsInt(itemId) || ToInt(itemId) < 1)
        return;
    auto& planes = Deliveries::Main().List();
    auto hidden = First(planes, [](const auto& plane) { return IsIt(*plane); });
    if (!hidden)
        hidden = planes.emplace_back(std::make_shared<FeiJiInfo>());
    if (hidden->itemList.size() < kMost)
        hidden->itemList.push_back(itemId);
    Deliveries::Main().Save();
}

void HiddenPlane::Sort(Deliveries& planes) {
    std::vector<std::string> unknown;
    for (const auto& plane : planes.List()) {
        const auto rest = std::ranges::stable_partition(plane->itemList, IsKnown);
        unknown.insert(unknown.end(), rest.begin(), rest.end());
        plane->itemList.erase(rest.begin(), rest.end());
    }
    if (unknown.empty())
        return;
    std::erase_if(planes.List(), [](const auto& plane) { return plane->itemList.empty(); });
    std::ranges::for_each(unknown, Load);
    planes.Save();
}
