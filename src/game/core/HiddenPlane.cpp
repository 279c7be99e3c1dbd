/*
 * Collects items in one plane of the main deliveries that is recognised by its cargo alone: it has
 * some, and the item table knows none of it. As soon as the table knows a single one, the plane
 * stops being hidden, and Load starts another.
 */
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
    // A full plane takes no more: the item is dropped.
    if (hidden->itemList.size() < kMost)
        hidden->itemList.push_back(itemId);
    Deliveries::Main().Save();
}

std::vector<std::pair<std::string, int>> HiddenPlane::SeenIn(const FeiJiInfo& plane) {
    auto kinds = plane.Kinds();
    std::erase_if(kinds, [](const auto& kind) { return !IsKnown(kind.first); });
    return kinds;
}
