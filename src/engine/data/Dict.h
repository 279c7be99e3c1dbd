#pragma once

#include <unordered_map>
#include <utility>
#include <vector>

// A map that keeps the order in which its keys came: saved texts, lookups and draws rely on it.
template <class K, class V>
class Dict {
public:
    using Entry = std::pair<K, V>;

    V* Find(const K& key) {
        auto at = m_index.find(key);
        return at == m_index.end() ? nullptr : &m_entries[at->second].second;
    }
    const V* Find(const K& key) const { return const_cast<Dict*>(this)->Find(key); }
    bool Has(const K& key) const { return m_index.contains(key); }
    V& operator[](const K& key) {
        auto [at, added] = m_index.emplace(key, m_entries.size());
        if (added)
            m_entries.emplace_back(key, V());
        return m_entries[at->second].second;
    }
    // The value, or an empty one.
    V Get(const K& key) const {
        const V* found = Find(key);
        return found ? *found : V();
    }
    bool Remove(const K& key) {
        auto at = m_index.find(key);
        if (at == m_index.end())
            return false;
        size_t gone = at->second;
        m_index.erase(at);
        m_entries.erase(m_entries.begin() + std::ptrdiff_t(gone));
        for (auto& [other, place] : m_index)
            if (place > gone)
                --place;
        return true;
    }
    void Clear() {
        m_entries.clear();
        m_index.clear();
    }
    size_t Count() const { return m_entries.size(); }
    bool Empty() const { return m_entries.empty(); }
    // Entries in their order; change values, not keys.
    auto begin() { return m_entries.begin(); }
    auto end() { return m_entries.end(); }
    auto begin() const { return m_entries.begin(); }
    auto end() const { return m_entries.end(); }

private:
    std::vector<Entry> m_entries;
    std::unordered_map<K, size_t> m_index;
};
