#pragma once

#include <functional>
#include <initializer_list>
#include <string>

class ItemPrefaScript;

// What a tap does to an ordinary item of the main map. Whoever brings a kind of item there adds its answer in its own
// source file, by the items' ids, by their family or by their kind:
//     static const bool s_tap = ItemTaps::OfFamily("202", [](ItemPrefaScript& item) { return OpenForge(item); });
// The most particular one is asked first. One that answers true has taken the tap; otherwise the next has its turn too.
class ItemTaps {
public:
    using Answer = std::function<bool(ItemPrefaScript& item)>;

    static bool OfIds(std::initializer_list<const char*> itemIds, const Answer& answer);
    static bool OfFamily(const std::string& itemType, const Answer& answer);
    static bool OfKind(int kindType, const Answer& answer);

    // Whether somebody has taken it.
    static bool Tap(ItemPrefaScript& item);
};
