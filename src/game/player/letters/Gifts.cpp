#include "game/player/letters/Gifts.h"

#include "engine/core/Strings.h"

std::vector<ItemReawrdInfo> Gifts::Money(std::vector<ItemReawrdInfo> money) {
    std::erase_if(money, [](const ItemReawrdInfo& one) { return one.itemNum <= 0; });
    return money;
}

std::vector<ItemReawrdInfo> Gifts::Items(const std::vector<std::string>& props) {
    std::vector<ItemReawrdInfo> items;
    for (const std::string& prop : props) {
        std::vector<std::string> parts = Split(prop, '|');
        int count = parts.size() > 1 ? ToInt(parts[1]) : 1;
        if (ToInt(parts[0]) > 0 && count > 0)
            items.push_back({ToInt(parts[0]), count});
    }
    return items;
}
