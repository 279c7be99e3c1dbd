/*
 * Finds out what a tap on an item does by looking through answers that other source files have
 * registered. They lie in one multimap under text keys made from an item's id, family or kind. Tap
 * and HintOf share the same walk over these keys and differ in what makes them stop.
 */
#include "game/land/ItemTaps.h"

#include <map>

#include "engine/core/Strings.h"
#include "game/land/ItemPrefaScript.h"

namespace {
struct Known {
    ItemTaps::Answer answer;
    int hint;
};
}

// Built at the first call, because registrations run while statics are initialised and the order
// between source files isn't fixed.
static std::multimap<std::string, Known>& Answers() {
    static std::multimap<std::string, Known> answers;
    return answers;
}

// The prefixes keep id 202, family 202 and kind 202 apart in the one map.
static std::string IdKey(const std::string& itemId) { return "id " + itemId; }
static std::string FamilyKey(const std::string& itemType) { return "family " + itemType; }
static std::string KindKey(int kindType) { return "kind " + ToText(kindType); }

bool ItemTaps::OfIds(std::initializer_list<const char*> itemIds, const Answer& answer, int hint) {
    for (const char* id : itemIds)
        Answers().emplace(IdKey(id), Known{answer, hint});
    return true;
}

bool ItemTaps::OfFamily(const std::string& itemType, const Answer& answer, int hint) {
    Answers().emplace(FamilyKey(itemType), Known{answer, hint});
    return true;
}

bool ItemTaps::OfKind(int kindType, const Answer& answer, int hint) {
    Answers().emplace(KindKey(kindType), Known{answer, hint});
    return true;
}

// Asks those who know the item until one says yes.
template <class Asked>
static bool Ask(const ItemInfo& info, Asked asked) {
    for (const std::string& key : {IdKey(info.itemId), FamilyKey(info.itemType), KindKey(info.kindType)})
        for (auto [at, end] = Answers().equal_range(key); at != end; ++at)
            if (asked(at->second))
                return true;
    return false;
}

bool ItemTaps::Tap(ItemPrefaScript& item) {
    Rec<ItemInfo> info = item.Info();
    return Ask(*info, [&](const Known& known) { return known.answer(item); });
}

int ItemTaps::HintOf(const ItemInfo& info) {
    int hint = 0;
    // A hint of 0 counts as none, so the walk goes on to the next entry and 0 remains if nobody
    // has one.
    Ask(info, [&](const Known& known) { return (hint = known.hint) != 0; });
    return hint;
}
