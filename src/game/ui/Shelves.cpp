/*
 * Scales a stall by one factor, Higher(), the owner's height over kDrawn: 2 at a height of 1254.
 * OnResize can run again and again, but Fit multiplies what it finds, so a place goes through it
 * once, as drawn.
 */
#include "game/ui/Shelves.h"

#include <algorithm>

COMPONENT(Shelves, Component);

void Shelves::OnResize() {
    for (Object* boards : Owner().Children())
        boards->SetLocalScale({1, Higher(), 1});
    if (auto wall = Owner().Parent()->Find("wall"))
        for (Object* part : wall->Children()) {
            const Vec3 at = part->LocalPosition();
            // The former factor is divided out, so resizes don't pile up: from 1 to 2 y doubles,
            // and back at 1 it halves.
            part->SetLocalPosition({at.x, at.y * Higher() / m_higher, at.z});
            part->SetLocalScale(Higher());
        }
    m_higher = Higher();
}

void Shelves::Carry(Object& list, float high, float below) const {
    const Vec3 at = list.LocalPosition();
    list.SetLocalPosition({at.x, Owner().LocalPosition().y - below * Higher(), at.z});
    list.SetSize({list.Size().x, high * Higher()});
}

void Shelves::Fit(Object& place) const {
    constexpr float kWidest = 0.84f;  // of its place
    place.SetSize({place.Size().x, place.Size().y * Higher()});
    for (Object* part : place.Children())
        part->SetLocalPosition({part->LocalPosition().x, part->LocalPosition().y * Higher(), part->LocalPosition().z});
    for (const char* name : {"icon", "thing", "shade", "about"})
        if (auto part = place.Find(name)) {
            // Growth stops at 84% of the place's width: a part of 60 in a place of 100 grows at
            // most 1.4 times. A part already wider keeps its size.
            const float room = std::max(1.f, kWidest * place.Size().x / (part->Size().x * place.LocalScale().x));
            part->SetSize(part->Size() * std::min(std::max(1.f, Higher()), room));
        }
}
