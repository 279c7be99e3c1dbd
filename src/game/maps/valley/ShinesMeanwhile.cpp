/*
 * Lays a light tint over the Visual of the parent, if it has one, until the owner is destroyed.
 */
#include "game/maps/valley/ShinesMeanwhile.h"

COMPONENT(ShinesMeanwhile, Component);

void ShinesMeanwhile::OnCreate() {
    constexpr float kShine = 0.28f;
    m_thing = Owner().Parent()->Get<Visual>();
    if (m_thing)
        m_thing->SetFlat(Color::Hex("#FFF3B0"), kShine);
}

void ShinesMeanwhile::OnDestroy() {
    if (m_thing)
        m_thing->SetFlat({}, 0);
}
