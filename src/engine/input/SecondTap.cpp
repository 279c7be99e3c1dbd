#include "engine/input/SecondTap.h"

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Touch.h"

namespace {
struct Tap {
    Ref<Object> tapped;
    Vec2 screen;
    double time = -1e9;
    double tooMany = -1e9;  // when the last one too many came after it, or this one after such
};

// Where a panel was
struct Gap {
    Rect screen;
    std::pair<Layer, int> order;
    double time = -1e9;
};
}
static Tap s_last;
static Gap s_gap;
static double s_closed = -1;  // when the finger came that has closed something last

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

void SecondTap::Left(const Canvas& panel, Rect place) {
    const Vec2 low = View::ToScreen({place.x, place.y}), high = View::ToScreen({place.x + place.w, place.y + place.h});
    s_gap = {{low.x, low.y, high.x - low.x, high.y - low.y}, {panel.GetLayer(), panel.Order()}, Clock::Time()};
}

bool SecondTap::MeantWhatWasThere(const Touch& touch) {
    constexpr double kMoment = 0.3;
    return touch.since > s_gap.time && touch.since - s_gap.time < kMoment && s_gap.screen.Holds(touch.start);
}

static bool LayBehind(const Object& pressed) {
    auto canvas = pressed.GetUp<Canvas>();
    return !canvas || std::pair(canvas->GetLayer(), canvas->Order()) < s_gap.order;
}

void SecondTap::HasClosed(const Touch& touch) { s_closed = touch.since; }
bool SecondTap::OnlyCloses(const Touch& touch) { return touch.since == s_closed; }

bool SecondTap::Is(const Object& pressed, const Touch& touch, bool isHeld) {
    if (MeantWhatWasThere(touch) && LayBehind(pressed))
        return true;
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

void SecondTap::Forget() {
    s_last = {};
    s_gap = {};
    s_closed = -1;
}
