/*
 * Asks the answers that match an item in turn until one takes the tap or offers a nonzero hint.
 */
#include "game/board/ItemTaps.h"

#include "game/board/BaseItem.h"

bool ItemTaps::Tap(BaseItem& item) const {
    Rec<ItemInfo> info = item.Info();
    return Ask(*info, [&](const ItemTap& known) { return known.answer(item); });
}

int ItemTaps::HintOf(const ItemInfo& info) const {
    int hint = 0;
    Ask(info, [&](const ItemTap& known) { return (hint = known.hint) != 0; });
    return hint;
}
