#pragma once

#include <concepts>
#include <initializer_list>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Registry.h"
#include "engine/core/Strings.h"
#include "game/core/rows/ItemInfo.h"

// Some items, and the place in the code where somebody tells about them: a function's first argument notes its call.
template <class Items>
struct ToldOf {
    template <class Given>
    ToldOf(const Given& given, CodePlace code = CodePlace::Here()) : items(given), code(code) {}
    ToldOf(std::initializer_list<const char*> ids, CodePlace code = CodePlace::Here())
        requires std::same_as<Items, std::vector<std::string>>
        : items(ids.begin(), ids.end()), code(code) {}

    Items items;
    CodePlace code;
};

// What those who know some items have told about them: by their ids, their family or their kind. Each tells it in its own
// source file, when the program starts.
template <class T>
class ByItem {
public:
    template <class... A>
    bool OfIds(ToldOf<std::vector<std::string>> ids, const A&... told) {
        for (const std::string& id : ids.items)
            Add(IdKey(id), T{told...}, ids.code);
        return true;
    }
    template <class... A>
    bool OfFamily(ToldOf<std::string> itemType, const A&... told) {
        return Add(FamilyKey(itemType.items), T{told...}, itemType.code);
    }
    template <class... A>
    bool OfKind(ToldOf<int> kindType, const A&... told) {
        return Add(KindKey(kindType.items), T{told...}, kindType.code);
    }

    // Hands out what is known of an item, the most particular first, until it is answered with yes.
    template <class Asked>
    bool Ask(const ItemInfo& info, Asked asked) const {
        for (const std::string& key : {IdKey(info.itemId), FamilyKey(info.itemType), KindKey(info.kindType)})
            for (auto [at, end] = m_told.equal_range(key); at != end; ++at)
                if (asked(at->second.told))
                    return true;
        return false;
    }

private:
    struct Entry {
        T told;
        CodePlace code;
    };

    // Of some things there can be but one, and silence would leave it to chance which.
    bool Add(const std::string& key, T told, CodePlace code) {
        auto other = m_told.find(key);
        if (T::isOnlyOne && other != m_told.end())
            Clash("the class of items of " + key, PlaceOf(other->second.code), PlaceOf(code));
        m_told.emplace(key, Entry{std::move(told), code});
        return true;
    }

    static std::string IdKey(const std::string& itemId) { return "id " + itemId; }
    static std::string FamilyKey(const std::string& itemType) { return "family " + itemType; }
    static std::string KindKey(int kindType) { return "kind " + ToText(kindType); }

    std::multimap<std::string, Entry> m_told;
};
