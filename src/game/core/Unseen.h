#pragma once

#include <algorithm>
#include <iterator>
#include <string>
#include <vector>

#include "game/core/Saved.h"

// What this version doesn't know of the progress: a newer game has saved it, or an update has taken its rows away. It is taken
// out of its record as soon as that has been read, and lies beside it in the store, and so in the cloud's document, until a
// version knows it. Nobody sees it meanwhile.
//     houses.onRead.Add([this] { Unseen(houses).Sort(houses->built, [](int house) { return bool(RowOf(house)); }); });
class Unseen {
public:
    // Fields that a record doesn't have stay with it, and are written again. Whoever looks for what a version has lost reads without.
    static inline bool keepsFields = true;

    // What belongs to a record, or to one of its parts
    explicit Unseen(SaveSlot& record, const std::string& part = "") : m_record(record), m_key("unseen_" + record.Key() + part) {}

    // First of all checks: what is known again by now has to pass the others, too.
    template <class T, class Test>
    void Sort(std::vector<T>& list, Test isKnown) const {
        std::vector<T> before = Kept<T>(), after;
        std::ranges::copy(before, std::back_inserter(list));
        const auto unknown = std::ranges::stable_partition(list, isKnown);
        after.assign(unknown.begin(), unknown.end());
        list.erase(unknown.begin(), unknown.end());
        if (before.empty() && after.empty())
            return;
        Keep(std::move(after));
        m_record.Save();
    }
    // A level beyond the last one that there is
    void Level(int& level, int last) const;
    // What the player has chosen; the usual is seen in its place.
    void Choice(int& chosen, int usual, bool (*isKnown)(int)) const;

    template <class T>
    std::vector<T> Kept() const {
        std::vector<T> kept;
        Read(KindOf<std::vector<T>>(), &kept);
        return kept;
    }
    template <class T>
    void Keep(std::vector<T> list) const {
        constexpr size_t kMost = 500;  // a damaged save may hold any number
        list.resize(std::min(list.size(), kMost));
        Write(KindOf<std::vector<T>>(), &list, list.empty());
    }

private:
    void Read(const Kind& kind, void* list) const;
    void Write(const Kind& kind, const void* list, bool isEmpty) const;

    SaveSlot& m_record;
    std::string m_key;
};
