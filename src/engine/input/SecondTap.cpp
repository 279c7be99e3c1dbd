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
    double tooMany = -1e9;  // when the last one too many came after it, or this one after such
};
}
static Tap s_last;

// Asked before the first frame.
static std::function<bool(const Object&)>& Costs() {
    static std::function<bool(const Object&)> costs = [](const Object&) { return false; };
    return costs;
}

void SecondTap::Spare(std::function<bool(const Object&)> costs) { Costs() = std::move(costs); }

constexpr double kSoon = 1, kSoonForNervous = 1.5, kStillTapping = 0.5;

static bool IsSoon(const Object& pressed, const Touch& touch) {
    if (s_last.tapped.Get() == &pressed)
        return touch.since - s_last.tooMany < kStillTapping;
    return touch.since - s_last.time < (s_last.tooMany < 0 ? kSoon : kSoonForNervous);
}

bool SecondTap::Is(const Object& pressed, const Touch& touch, bool isHeld) {
    constexpr float kNear = 60;  // canvas units
    const bool near = ((touch.start - s_last.screen) / Window::Scale()).Length() < kNear;
    const bool comesAfter = near && IsSoon(pressed, touch);
    if (!(isHeld || comesAfter) || !Costs()(pressed))
        return false;
    if (comesAfter)
        s_last.tooMany = touch.since;
    return true;
}

void SecondTap::Remember(Object& tapped, const Touch& touch) {
    const bool goesOn = touch.since - s_last.tooMany < kStillTapping;
    s_last = {&tapped, touch.start, Clock::Time(), goesOn ? Clock::Time() : -1e9};
}

void SecondTap::Forget() { s_last = {}; }
