#include "game/ui/LandInSight.h"

#include "engine/anim/Tween.h"

COMPONENT(LandInSight, Component);

static void Fade(Object* part, float alpha) { FadeTo(part, alpha, 0.25f).SetId("aside", part); }

// What is still on its way back from the last time is back now.
void LandInSight::OnShow() {
    for (Object* part : Owner().Parent()->Children()) {
        if (part == &Owner())
            return;
        Tweens::KillId("aside", part, true);
        m_aside.emplace_back(part, part->Alpha());
        Fade(part, 0);
    }
}

void LandInSight::OnHide() {
    for (const auto& [part, alpha] : std::exchange(m_aside, {}))
        if (part && !part->Dying()) {
            Tweens::KillId("aside", part);
            Fade(part, alpha);
        }
}
