/*
 * Shows a coast from children numbered from 1, and finds or lowers one of its parts. Show comes
 * first, since LowerLast relies on the number it keeps.
 */
#include "game/events/coast/SeaboardView.h"

#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"

COMPONENT(SeaboardView, Component);

void SeaboardView::Show(int built, bool building) {
    m_built = built;
    // The first missing number ends the loop, so there must be no gaps. With 2 built, part 3 shows
    // work and part 4 a ruin, but only while building.
    for (int part = 1; auto shown = Owner().Find(ToText(part)); ++part) {
        shown->Find("done")->SetActive(part <= built);
        shown->Find("work")->SetActive(building && part == built + 1);
        shown->Find("ruin")->SetActive(building && part > built + 1);
        for (const char* around : {"deck", "folk"})
            if (auto there = Owner().Find(around + ToText(part)))
                there->SetActive(part <= built);
    }
}

int SeaboardView::PartAt(Vec3 world) const {
    const float x = Owner().ToLocal(world).x;
    int nearest = 1;
    auto away = [&](const Object& part) { return std::abs(part.LocalPosition().x - x); };
    // Height doesn't count. At equal distance the lower number stays.
    for (int part = 2; auto next = Owner().Find(ToText(part)); ++part)
        if (away(*next) < away(*Owner().Find(ToText(nearest))))
            nearest = part;
    return nearest;
}

Sought<Object> SeaboardView::LowerLast() {
    constexpr float kSky = 260, kSinks = 1;
    auto part = Owner().Find(ToText(m_built));
    auto done = part ? part->Find("done") : nullptr;
    // Nothing built yet, or no such child: there is nothing to lower.
    if (!done)
        return nullptr;
    done->SetLocalPosition({0, kSky});
    Sequence::On(done).Append(MoveLocalY(done, 0, kSinks).SetEase(Ease::OutBounce)).Append(PunchScale(done, 0.12f, 0.5f));
    return part;
}
