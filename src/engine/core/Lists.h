#pragma once

#include <algorithm>
#include <iterator>
#include <type_traits>
#include <vector>

template <class List, class What>
bool Holds(const List& list, const What& what) {
    return std::find(std::begin(list), std::end(list), what) != std::end(list);
}

// False when it stands there already.
template <class T>
bool AddOnce(std::vector<T>& list, const std::type_identity_t<T>& what) {
    if (Holds(list, what))
        return false;
    list.push_back(what);
    return true;
}

// The first entry that fits, or an empty one.
template <class List, class Fits>
typename List::value_type First(const List& list, Fits fits) {
    auto at = std::find_if(list.begin(), list.end(), fits);
    return at == list.end() ? typename List::value_type() : *at;
}
