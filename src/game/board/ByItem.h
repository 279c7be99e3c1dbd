#pragma once

#include <cstdio>
#include <cstdlib>
#include <initializer_list>
#include <map>
#include <string>
#include <utility>

#include "engine/core/Strings.h"
#include "game/core/rows/ItemInfo.h"

// What those who know some items have told about them: by their ids, their family or their kind. Each tells it in its own
// source file, when the program starts.
template <class T>
class ByItem {
public:
    template <class... A>
    bool OfIds(std::initializer_list<const char*> itemIds, const A&... told) {
        for (const char* id : itemIds)
            Add(IdKey(id), T{told...});
        return true;
    }
    template <class... A>
    bool OfFamily(const std::string& itemType, const A&... told) {
        return Add(FamilyKey(itemType), T{told...});
    }
    template <class... A>
    bool OfKind(int kindType, const A&... told) {
        return Add(KindKey(kindType), T{told...});
    }

    // Hands out what is known of an item, the most particular first, until it is answered with yes.
    template <class Asked>
    bool Ask(const ItemInfo& info, Asked asked) const {
        for (const std::string& key : {IdKey(info.itemId), FamilyKey(info.itemType), KindKey(info.kindType)})
            for (auto [at, end] = m_told.equal_range(key); at != end; ++at)
                if (asked(at->second))
                    return true;
        return false;
    }

private:
    // Of some things there can be but one, and silence would leave it to chance which.
    bool Add(const std::string& key, T told) {
        if (T::isOnlyOne && m_told.contains(key)) {
            std::fprintf(stderr, "items of %s have two classes\n", key.c_str());
            std::abort();
        }
        m_told.emplace(key, std::move(told));
        return true;
    }

    static std::string IdKey(const std::string& itemId) { return "id " + itemId; }
    static std::string FamilyKey(const std::string& itemType) { return "family " + itemType; }
    static std::string KindKey(int kindType) { return "kind " + ToText(kindType); }

    std::multimap<std::string, T> m_told;
};
