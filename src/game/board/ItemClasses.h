#pragma once

#include "engine/core/Object.h"
#include "game/board/ByItem.h"

// Adds the component that is an item's behaviour.
struct ItemClass {
    static constexpr bool isOnlyOne = true;
    void (*addTo)(Object& item);
};
template <class C>
constexpr ItemClass Use{[](Object& item) { item.Add<C>(); }};

// Which class the items of a board have. Each board has its own `items`; later parts of the game add their classes there:
//     static const bool s_class = ItemCreateManager::items.OfKind(ItemInfo::Statue, Use<DiaoXiangItem>);
// Those of which nobody has told anything are the board's ordinary ones. A tap is a message: only a COMPONENT hears it.
using ItemClasses = ByItem<ItemClass>;
