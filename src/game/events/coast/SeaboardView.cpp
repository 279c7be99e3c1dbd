#include "game/events/coast/SeaboardView.h"

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"

COMPONENT(SeaboardView, Component);

void SeaboardView::Show(int built, bool building) {
    m_built = built;
    for (int part = 1; Object* shown = Owner().Find(ToText(part)); ++part) {
        shown->Find("done")->SetActive(part <= built);
        shown->Find("work")->SetActive(building && part == built + 1);
        shown->Find("ruin")->SetActive(building && part > built + 1);
        Owner().Find("deck" + ToText(part))->SetActive(part <= built);
    }
}

Object* SeaboardView::LowerLast() {
    constexpr float kSky = 260, kSinks = 1;
    Object* part = Owner().Find(ToText(m_built));
    Object* done = part ? part->Find("done") : nullptr;
    if (!done)
        return nullptr;
    done->SetLocalPosition({0, kSky});
    Sequence::On(done).Append(MoveLocalY(done, 0, kSinks).SetEase(Ease::OutBounce)).Append(PunchScale(done, 0.12f, 0.5f));
    return part;
}
