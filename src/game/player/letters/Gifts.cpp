/*
 * Turns the server's amounts and item texts into rewards, and tells which of them this game knows
 * or can use yet. Items swaps the explorers' stamina for the ordinary kind while no expedition
 * runs. Letterbox asks AreKnown and IsForLater before it shows a mail.
 */
#include "game/player/letters/Gifts.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/Rewards.h"

constexpr const char* kExplorersStamina = "2101";

std::vector<ItemReawrdInfo> Gifts::Money(std::vector<ItemReawrdInfo> money) {
    std::erase_if(money, [](const ItemReawrdInfo& one) { return one.itemNum <= 0; });
    return money;
}

std::vector<ItemReawrdInfo> Gifts::Items(const std::vector<std::string>& props) {
    std::vector<ItemReawrdInfo> items;
    for (const std::string& prop : props) {
        std::vector<std::string> parts = Split(prop, '|');
        int count = parts.size() > 1 ? ToInt(parts[1]) : 1;
        if (parts[0] == kExplorersStamina && !expeditionRuns())
            parts[0] = ItemIds::stamina;
        // Drops empty or unreadable ids and counts of 0 or less, so "2100|0" gives nothing.
        if (ToInt(parts[0]) > 0 && count > 0)
            items.push_back({ToInt(parts[0]), count});
    }
    return items;
}

bool Gifts::AreKnown(const std::vector<std::string>& props) {
    constexpr const char* kOfPets = "97";  // nothing for the map
    return std::ranges::all_of(props, [](const std::string& prop) {
        const std::string id = prop.substr(0, prop.find('|'));
        const Rec<ItemInfo> item = ItemRows::GetItemInfoById(id);
        // An empty text is an unused slot and holds nothing up. Counted things need no row of
        // their own; others need one, and it mustn't be of the pets' type.
        return id.empty() || Rewards::IsCounted(ToInt(id)) || (item && item->itemType != kOfPets);
    });
}

bool Gifts::IsForLater(const std::string& itemId) { return itemId == kExplorersStamina && expeditionComes(); }
