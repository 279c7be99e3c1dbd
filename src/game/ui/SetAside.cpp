/*
 * Counts Begin against End on a part, so that fades start only at the first and the last of them.
 */
#include "game/ui/SetAside.h"

#include "engine/core/Object.h"

COMPONENT(SetAside, Component);

void SetAside::Begin(Object& part) {
    auto known = part.Get<SetAside>();
    SetAside& aside = known ? *known : part.Add<SetAside>();
    if (aside.m_count++ > 0)
        return;
    // While the fade back still runs, Alpha() is somewhere in between, so the value remembered
    // earlier is kept.
    if (!aside.m_fade.Running())
        aside.m_alpha = part.Alpha();
    aside.Fade(0);
}

void SetAside::End(Object& part) {
    if (auto aside = part.Get<SetAside>(); aside && --aside->m_count == 0)
        aside->Fade(aside->m_alpha);
}

void SetAside::Fade(float alpha) {
    m_fade.Kill();
    m_fade = FadeTo(&Owner(), alpha, 0.25f);
}
