/*
 * Keeps a register of the live parts of the cloud document. A member enters it on construction,
 * after its order and names are checked against those already there, and leaves it on destruction.
 * All hands out the register sorted by order.
 */
#include "game/core/DocumentMember.h"

#include <algorithm>

#include "engine/core/Registry.h"

static std::vector<DocumentMember*>& Members() {
    // Created at first use, so members that are global objects can register whatever order their
    // files are initialised in.
    static std::vector<DocumentMember*> members;
    return members;
}

static bool SharesName(const DocumentMember::Place& one, const DocumentMember::Place& other) {
    auto has = [&](const std::string& name) { return name == other.member || name == other.valuesMember; };
    // An empty valuesMember is left out, or any two members without a second list would seem to
    // share a name.
    return has(one.member) || (!one.valuesMember.empty() && has(one.valuesMember));
}

static void RefuseClash(const DocumentMember::Place& one, const DocumentMember::Place& other) {
    auto tell = [](const DocumentMember::Place& place) { return std::to_string(place.order) + " " + place.member; };
    if (one.order == other.order || SharesName(one, other))
        Clash("a place in the cloud document", tell(one), tell(other));
}

DocumentMember::DocumentMember(Place place) : m_place(std::move(place)) {
    // Order 0 is never registered, so several members may have it without a clash.
    if (m_place.order == 0)
        return;
    for (const DocumentMember* other : Members())
        RefuseClash(other->m_place, m_place);
    Members().push_back(this);
}

DocumentMember::~DocumentMember() { std::erase(Members(), this); }

std::vector<DocumentMember*> DocumentMember::All() {
    // Sorts a copy: the register keeps its order, and a caller's list doesn't change when members
    // come or go.
    std::vector<DocumentMember*> members = Members();
    std::stable_sort(members.begin(), members.end(),
                     [](auto* a, auto* b) { return a->m_place.order < b->m_place.order; });
    return members;
}
