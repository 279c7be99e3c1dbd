#include "game/core/DocumentMember.h"

#include <algorithm>

static std::vector<DocumentMember*>& Members() {
    static std::vector<DocumentMember*> members;
    return members;
}

DocumentMember::DocumentMember(Place place) : m_place(std::move(place)) {
    if (m_place.order)
        Members().push_back(this);
}

DocumentMember::~DocumentMember() { std::erase(Members(), this); }

std::vector<DocumentMember*> DocumentMember::All() {
    std::vector<DocumentMember*> members = Members();
    std::stable_sort(members.begin(), members.end(),
                     [](auto* a, auto* b) { return a->m_place.order < b->m_place.order; });
    return members;
}
