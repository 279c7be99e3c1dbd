#include "game/board/ItemTaps.h"

#include <algorithm>
#include <map>

#include "engine/core/Strings.h"
#include "game/board/ItemPrefaScript.h"

static std::multimap<std::string, ItemTaps::Answer>& Answers() {
    static std::multimap<std::string, ItemTaps::Answer> answers;
    return answers;
}

static std::string IdKey(const std::string& itemId) { return "id " + itemId; }
static std::string FamilyKey(const std::string& itemType) { return "family " + itemType; }
static std::string KindKey(int kindType) { return "kind " + ToText(kindType); }

bool ItemTaps::OfIds(std::initializer_list<const char*> itemIds, const Answer& answer) {
    for (const char* id : itemIds)
        Answers().emplace(IdKey(id), answer);
    return true;
}

bool ItemTaps::OfFamily(const std::string& itemType, const Answer& answer) {
    Answers().emplace(FamilyKey(itemType), answer);
    return true;
}

bool ItemTaps::OfKind(int kindType, const Answer& answer) {
    Answers().emplace(KindKey(kindType), answer);
    return true;
}

bool ItemTaps::Tap(ItemPrefaScript& item) {
    const ItemInfo& info = *item.Info();
    for (const std::string& key : {IdKey(info.itemId), FamilyKey(info.itemType), KindKey(info.kindType)}) {
        auto [first, last] = Answers().equal_range(key);
        if (std::any_of(first, last, [&](const auto& entry) { return entry.second(item); }))
            return true;
    }
    return false;
}
