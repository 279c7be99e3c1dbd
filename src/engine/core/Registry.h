#pragma once

#include <map>
#include <string>
#include <type_traits>
#include <utility>

#include "engine/core/CodePlace.h"

// Ends the program: two parts of it ask for what only one can have, and one of them would be switched off in silence.
[[noreturn]] void Clash(const std::string& what, const std::string& one, const std::string& other);
std::string PlaceOf(CodePlace code);

// What parts of the game register under a name or a number of their own, mostly before the program begins. The same line
// of code may do it again.
template <class Key, class Value>
class Registry {
public:
    explicit Registry(const char* what) : m_what(what) {}

    bool Add(const Key& key, Value value, CodePlace code) {
        Entry& entry = m_entries[key];
        std::string place = PlaceOf(code);
        if (!entry.place.empty() && entry.place != place)
            Clash(std::string(m_what) + " " + Name(key), entry.place, place);
        entry = {std::move(value), std::move(place)};
        return true;
    }
    const Value* Find(const Key& key) const {
        auto at = m_entries.find(key);
        return at == m_entries.end() ? nullptr : &at->second.value;
    }
    // In the order of their names or numbers.
    template <class Call>
    void Each(Call call) const {
        for (const auto& [key, entry] : m_entries)
            call(key, entry.value);
    }

private:
    struct Entry {
        Value value;
        std::string place;
    };
    static std::string Name(const Key& key) {
        if constexpr (std::is_arithmetic_v<Key>)
            return std::to_string(key);
        else
            return '"' + std::string(key) + '"';
    }

    const char* m_what;
    std::map<Key, Entry> m_entries;
};
