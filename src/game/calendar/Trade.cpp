/*
 * Counts, lists and destroys the things on the board that a trade asks for, all by way of one
 * lookup that is empty without a board.
 */
#include "game/calendar/Trade.h"

#include <algorithm>
#include <iterator>

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "game/land/ItemCreateManager.h"

static ItemCreateFactory::Items Things(int itemId) {
    auto* board = ItemCreateManager::Instance();
    return board ? board->GetItemsToGive(ToText(itemId)) : ItemCreateFactory::Items();
}

int Trade::Held(int itemId) { return int(Things(itemId).size()); }

bool Trade::CanGive(const std::vector<ItemReawrdInfo>& needs) {
    return std::ranges::all_of(needs, [](const auto& need) { return Held(need.itemId) >= need.itemNum; });
}

std::vector<Object*> Trade::Given(const std::vector<ItemReawrdInfo>& needs) {
    std::vector<Object*> given;
    // copy_n checks no bounds, so CanGive must have held: asking for 3 where 2 lie would read past
    // the end.
    for (const auto& [id, count] : needs)
        std::ranges::copy_n(Things(id).begin(), count, std::back_inserter(given));
    return given;
}

void Trade::Take(const std::vector<ItemReawrdInfo>& needs) {
    // The whole list is gathered before the first thing is destroyed.
    for (Object* thing : Given(needs))
        thing->Send("DestroyItem");
}
