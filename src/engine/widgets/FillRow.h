#pragma once

#include <iterator>
#include <type_traits>

#include "engine/core/Object.h"

// A row of equal cells, one for each entry: copies of its first child, each filled by fill(cell, entry) or
// fill(cell, entry, index). Asked again, it fills the cells that are there; those that are left over are hidden.
//     FillRow(At<Object>("view/goods"), goods, [](Object& cell, const Good& good) { … });
template <class Entries, class Fill>
void FillRow(Object& row, const Entries& entries, Fill fill) {
    const int count = int(std::ranges::distance(entries));
    while (row.ChildCount() < count)
        row.ChildAt(0)->Copy(&row);
    int index = 0;
    for (const auto& entry : entries) {
        Object& cell = *row.ChildAt(index);
        cell.SetActive(true);
        if constexpr (std::is_invocable_v<Fill&, Object&, decltype(entry), int>)
            fill(cell, entry, index);
        else
            fill(cell, entry);
        ++index;
    }
    for (; index < row.ChildCount(); ++index)
        row.ChildAt(index)->SetActive(false);
}
