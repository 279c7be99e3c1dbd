#pragma once

#include "engine/core/Component.h"
#include "engine/input/Touch.h"
#include "game/core/Hook.h"

// A part of a sign over the map that players tap: "Free", a price, what a bubble asks for, an arrow. A press there belongs to the
// thing that stands below it, which can be dragged from under the sign; a finger that keeps still has tapped the sign.
class SignTap : public Component {
public:
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;

    // Whether the finger that has just been lifted from a thing has tapped a sign over it. Then that one has answered.
    static bool Take(const Touch& touch, const Object& thing);
    // Whether a tap at this point is its own, though it hits such a thing, too.
    bool Takes(Vec3 world, const Object& thing) const;

    static inline Hook<void(const Object& sign)> taken;

    void Tap();
    // Its thing answers.
    void Answer();

    std::string click = "ClickPrefaItem";  // what that calls, where it is no button with an operation of its own
    bool sparesSmall = false;              // things of one cell whose middle it would cover
};
