/*
 * Keeps a round hole over two objects and gives the veil new holes only when one of them has moved
 * or changed size.
 */
#include "game/games/differences/TwoHoles.h"

#include <algorithm>

COMPONENT(TwoHoles, Veil);

void TwoHoles::Show(Object* one, Object* other) {
    m_one = one;
    m_other = other;
    Owner().SetActive(true);
    OnUpdate();
}

Veil::Hole TwoHoles::Around(const Object& place) const {
    // The longer side rules: a place of 80 by 40 gets a circle 100 wide.
    constexpr float kRoom = 1.25f;
    Vec3 corners[4];
    place.Corners(corners);
    Vec2 low = Owner().ToLocal(corners[0]), high = Owner().ToLocal(corners[2]), size = high - low;
    float wide = std::max(size.x, size.y) * kRoom;
    return {Shape::Circle, (low + high) * 0.5f, {wide, wide}};
}

void TwoHoles::OnUpdate() {
    // Once either object is gone, the veil goes too.
    if (!m_one || !m_other)
        return Owner().SetActive(false);
    Hole one = Around(*m_one), other = Around(*m_other);
    Vec2 now[] = {one.centre, one.size, other.centre, other.size};
    if (std::equal(now, now + 4, m_shown))
        return;
    std::copy(now, now + 4, m_shown);
    SetHole(one, other);
}
