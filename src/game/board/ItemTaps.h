#pragma once

#include <functional>

#include "game/board/ByItem.h"

class BaseItem;

// An answer to a tap. One that says true has taken it; otherwise the next has its turn too. The hint is a language text that
// tells the player what a tap does.
struct ItemTap {
    static constexpr bool isOnlyOne = false;
    std::function<bool(BaseItem& item)> answer;
    int hint = 0;
};

// What a tap does to the ordinary items of a board. Each board has its own `taps`; whoever brings a kind of item there adds
// its answer, and the most particular one is asked first:
//     static const bool s_tap = ItemCreateManager::taps.OfFamily("202", [](BaseItem& item) { return OpenForge(item); });
class ItemTaps : public ByItem<ItemTap> {
public:
    // Whether somebody has taken it.
    bool Tap(BaseItem& item) const;
    int HintOf(const ItemInfo& info) const;
};
