#pragma once

#include <functional>
#include <initializer_list>
#include <string>

class ItemPrefaScript;
struct ItemInfo;

// What a tap does to an ordinary item of the main map. Whoever brings a kind of item there adds its answer in its own
// source file, by the items' ids, by their family or by their kind:
//     static const bool s_tap = ItemTaps::OfFamily("202", [](ItemPrefaScript& item) { return OpenForge(item); });
// The most particular one is asked first. One that answers true has taken the tap; otherwise the next has its turn too.
// The hint is a language text that tells the player what a tap does.
class ItemTaps {
public:
    using Answer = std::function<bool(ItemPrefaScript& item)>;

    static bool OfIds(std::initializer_list<const char*> itemIds, const Answer& answer, int hint = 0);
    static bool OfFamily(const std::string& itemType, const Answer& answer, int hint = 0);
    static bool OfKind(int kindType, const Answer& answer, int hint = 0);

    // Whether somebody has taken it.
    static bool Tap(ItemPrefaScript& item);
    static int HintOf(const ItemInfo& info);
};
