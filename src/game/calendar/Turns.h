#pragma once

#include <vector>

#include "engine/core/Lists.h"
#include "engine/data/Record.h"

// Variants of an event take turns: the next is the one that had the fewest, and of equal ones the first in their list. Those
// that are done come no more. Counts its turn and gives its entry; none when all are done. An entry of the saved history has
// the variant's number and how often it came:
//     auto next = NextTurn(history, {1101, 1102}, &OpenTimesInfo::id, &OpenTimesInfo::opentimes, IsComplete);
template <class Entry, class IsDone>
Rec<Entry> NextTurn(std::vector<Rec<Entry>>& history, const std::vector<int>& variants, int Entry::*id, int Entry::*times, IsDone isDone) {
    Rec<Entry> next;
    for (int variant : variants) {
        Rec<Entry> entry = First(history, [=](const Rec<Entry>& known) { return (*known).*id == variant; });
        if (!entry) {
            history.push_back(entry = std::make_shared<Entry>());
            (*entry).*id = variant;
        }
        if (!isDone(*entry) && (!next || (*entry).*times < (*next).*times))
            next = entry;
    }
    if (next)
        ++((*next).*times);
    return next;
}
