#include "engine/input/SecondTap.h"

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/Window.h"
#include "engine/input/Touch.h"

namespace {
struct Tap {
    Ref<Object> tapped;
    Vec2 screen;
    double time = -1e9;
    double ignored = -1e9;  // when one too many came after it
};
}
static Tap s_last;

// Asked before the first frame.
static std::function<bool(const Object&)>& Costs() {
    static std::function<bool(const Object&)> costs = [](const Object&) { return false; };
    return costs;
}

void SecondTap::Spare(std::function<bool(const Object&)> costs) { Costs() = std::move(costs); }

bool SecondTap::Is(const Object& pressed, const Touch& touch, bool isHeld) {
    constexpr double kSoon = 1, kStillTapping = 0.5;
    constexpr float kNear = 60;  // canvas units
    const bool soon = touch.since - s_last.time < kSoon || touch.since - s_last.ignored < kStillTapping;
    const bool near = ((touch.start - s_last.screen) / Window::Scale()).Length() < kNear;
    const bool isAfterOther = soon && near && s_last.tapped.Get() != &pressed;
    if (!(isHeld || isAfterOther) || !Costs()(pressed))
        return false;
    s_last.ignored = touch.since;
    return true;
}

void SecondTap::Remember(Object& tapped, const Touch& touch) { s_last = {&tapped, touch.start, Clock::Time()}; }
void SecondTap::Forget() { s_last = {}; }
