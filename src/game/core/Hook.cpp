/*
 * Adds a call to a hook's list, sorted by order, and works on a copy while a run still holds the
 * list.
 */
#include "game/core/Hook.h"

#include <algorithm>
#include <deque>

bool HookCalls::Insert(Entry entry) {
    // Never freed, and a deque that grows at its end doesn't move its elements, so m_calls stays
    // valid.
    static auto& all = *new std::deque<List>;
    if (!m_calls)
        m_calls = &all.emplace_back(std::make_shared<std::vector<Entry>>());
    // Each was made to be changed. While it runs, whoever runs holds it, too.
    auto calls = m_calls->use_count() == 1 ? std::const_pointer_cast<std::vector<Entry>>(*m_calls)
                                           : std::make_shared<std::vector<Entry>>(**m_calls);
    std::erase_if(*calls, [](const Entry& other) { return !other.Lives(); });
    auto at = std::upper_bound(calls->begin(), calls->end(), entry.order,
                               [](int order, const Entry& other) { return order < other.order; });
    calls->insert(at, std::move(entry));
    *m_calls = std::move(calls);
    return true;
}
