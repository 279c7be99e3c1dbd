/*
 * Shuffles a list in place by swapping, or hands out a random part of a copy. Swap checks both
 * indices through at(), so a wrong one throws.
 */
#pragma once

#include <algorithm>
#include <vector>

#include "engine/core/Random.h"

// Shuffling in which every entry leaves its place.
class ListExtend {
public:
    template <class T>
    static std::vector<T>& SortRandom(std::vector<T>& list) {
        for (int i = int(list.size()) - 1; i > 0; --i)
            Swap(list, i, Random::Range(0, i));
        return list;
    }
    template <class T>
    static void Swap(std::vector<T>& list, int index1, int index2) {
        std::swap(list.at(size_t(index1)), list.at(size_t(index2)));
    }
    template <class T>
    static std::vector<T> GetRandomChilds(std::vector<T> list, int count) {
        // A count of 8 from 5 entries gives all 5, and a negative one gives none.
        SortRandom(list).resize(std::min(list.size(), size_t(std::max(0, count))));
        return list;
    }
};
