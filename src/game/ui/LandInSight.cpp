/*
 * Sets aside the siblings that come before its owner and remembers them, so that hiding it brings
 * back just those still alive.
 */
#include "game/ui/LandInSight.h"

#include <utility>

#include "game/ui/SetAside.h"

COMPONENT(LandInSight, Component);

void LandInSight::OnShow() {
    for (Object* part : Owner().Parent()->Children()) {
        if (part == &Owner())
            return;
        SetAside::Begin(*part);
        m_aside.emplace_back(part);
    }
}

void LandInSight::OnHide() {
    for (const Ref<Object>& part : std::exchange(m_aside, {}))
        if (part && !part->Dying())
            SetAside::End(*part);
}
