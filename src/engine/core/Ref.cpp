#include "engine/core/Ref.h"

#include <algorithm>

// A handle is good while its mark equals its slot's. Ended slots are used again with the next mark.
std::vector<Living::Slot>& Living::Slots() {
    static std::vector<Slot> slots;
    return slots;
}

static std::vector<uint32_t>& FreeSlots() {
    static std::vector<uint32_t> free;
    return free;
}

Living::Living() {
    auto& free = FreeSlots();
    if (free.empty()) {
        m_slot = uint32_t(Slots().size());
        Slots().emplace_back();
    } else {
        m_slot = free.back();
        free.pop_back();
    }
    Slots()[m_slot].living = this;
    m_mark = Slots()[m_slot].mark;
}

Living::~Living() {
    ++Slots()[m_slot].mark;
    Slots()[m_slot].living = nullptr;
    FreeSlots().push_back(m_slot);
}

CopyingTree::CopyingTree() : m_outer(s_current) { s_current = this; }

void CopyingTree::Note(const void** target, uint32_t* slot, uint32_t* mark) {
    s_current->m_handles.push_back({target, slot, mark});
}

CopyingTree::~CopyingTree() {
    s_current = m_outer;
    if (std::uncaught_exceptions() > m_thrown)
        return;  // the copy has failed, and its handles are gone
    std::sort(m_pairs.begin(), m_pairs.end());
    const auto& slots = Living::Slots();
    for (const Handle& handle : m_handles) {
        auto pair = std::lower_bound(m_pairs.begin(), m_pairs.end(), std::pair(*handle.slot, 0u));
        if (!*handle.target || pair == m_pairs.end() || pair->first != *handle.slot)
            continue;
        if (slots[pair->first].mark != *handle.mark)
            continue;
        // Both are of one class, so the pointed-at part lies at the same distance from the start.
        auto part = static_cast<const char*>(*handle.target) - reinterpret_cast<const char*>(slots[pair->first].living);
        *handle.target = reinterpret_cast<const char*>(slots[pair->second].living) + part;
        *handle.slot = pair->second;
        *handle.mark = slots[pair->second].mark;
    }
}
