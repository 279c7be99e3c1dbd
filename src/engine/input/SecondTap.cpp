#include "engine/input/SecondTap.h"

#include <algorithm>
#include <cctype>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Taps.h"
#include "engine/input/Touch.h"

using Stakes = SecondTap::Stakes;

constexpr double kLongAgo = -1e9;

namespace {
struct Tap {
    Ref<const Object> tapped;
    Vec2 screen;
    double time = kLongAgo;
    bool isHeard = false;
    bool tapsOn = false;  // from what was there before, without a pause
};

// A button that lies where the finger tapped last, or close by
struct Lying {
    Ref<const Object> button;
    std::string says;
    double since = kLongAgo;
    bool saysElse = false;  // since it was tapped
};

// Where a panel was
struct Gap {
    Rect screen;
    std::pair<Layer, int> order;
    double time = kLongAgo;
};
}
static std::vector<Tap> s_taps;  // those that still count, the last one at the end
static std::vector<Lying> s_lying;
static Gap s_gap;
static double s_closed = -1;  // when the finger came that has closed something last

// Asked before the first frame.
static std::function<Stakes(const Object&)>& Weighs() {
    static std::function<Stakes(const Object&)> stakes = [](const Object&) { return Stakes::None; };
    return stakes;
}

void SecondTap::Weigh(std::function<Stakes(const Object&)> stakes) { Weighs() = std::move(stakes); }
Stakes SecondTap::Of(const Object& pressed) { return Weighs()(pressed); }

void SecondTap::Left(const Canvas& panel, Rect place) {
    const Vec2 low = View::ToScreen({place.x, place.y}), high = View::ToScreen({place.x + place.w, place.y + place.h});
    s_gap = {{low.x, low.y, high.x - low.x, high.y - low.y}, {panel.GetLayer(), panel.Order()}, Clock::Time()};
}

void SecondTap::Left(const Object& tapped) {
    constexpr float kSize = 120;
    const Touch* touch = NewestTouch();
    if (!touch)
        return;
    const Vec2 size = tapped.WorldScale() * kSize;
    Left(*tapped.GetUp<Canvas>(), {touch->world.x - size.x / 2, touch->world.y - size.y / 2, size.x, size.y});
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

// A number is no other word, unless it is a price.
static std::string SaysNow(const Object& button, Stakes stakes) {
    std::string says;
    for (const Label* label : button.AllDown<Label>())
        says += label->GetText() + "\n";
    if (stakes == Stakes::Acts)
        std::erase_if(says, [](unsigned char letter) { return std::isdigit(letter); });
    return says;
}

static bool WasTapped(const Object& button) {
    return std::ranges::any_of(s_taps, [&](const Tap& tap) { return tap.isHeard && tap.tapped.Get() == &button; });
}

// Those under the tip of a finger that doesn't hit the same point twice
static std::vector<Lying> LyingAt(Vec2 screen, const SecondTap::Finder& at, double since) {
    constexpr float kTip = 24;  // canvas units
    std::vector<Lying> lying;
    for (const Vec2 way : {Vec2(0, 0), {kTip, 0}, {-kTip, 0}, {0, kTip}, {0, -kTip}}) {
        const Object* button = at(screen + way * Window::Scale());
        const Stakes stakes = button ? SecondTap::Of(*button) : Stakes::None;
        if (stakes == Stakes::None || std::ranges::any_of(lying, [&](const Lying& other) { return other.button.Get() == button; }))
            continue;
        Lying now{button, SaysNow(*button, stakes), since};
        for (const Lying& before : s_lying)
            if (before.button.Get() == button && before.says == now.says)
                now = before;
            else if (before.button.Get() == button)
                now.saysElse = WasTapped(*button);
        lying.push_back(std::move(now));
    }
    return lying;
}

constexpr double kWatched = 2;  // seconds after a tap

void SecondTap::Watch(const Finder& at) {
    if (!s_taps.empty() && Clock::Time() - s_taps.back().time < kWatched)
        s_lying = LyingAt(s_taps.back().screen, at, Clock::Time());
}

static bool IsNear(const Tap& tap, const Touch& touch) {
    constexpr float kNear = 60;  // canvas units
    return (touch.start - tap.screen).Length() / Window::Scale() < kNear;
}

constexpr double kPause = 0.5;  // as long as it takes to look up

void SecondTap::Remember(const Object* tapped, const Touch& touch, bool isHeard, const Finder& at) {
    std::erase_if(s_taps, [](const Tap& tap) { return Clock::Time() - tap.time >= kWatched; });
    const bool tapsOn = std::ranges::any_of(s_taps, [&](const Tap& tap) {
        return IsNear(tap, touch) && touch.since - tap.time < kPause && (tap.tapsOn || tap.tapped.Get() != tapped);
    });
    s_taps.push_back({tapped, touch.start, Clock::Time(), isHeard, tapsOn});
    s_lying = LyingAt(touch.start, at, kLongAgo);
}

// Whoever taps away hasn't looked up yet: while taps go unheard, each soon after the last, what has come meanwhile isn't meant if it
// costs something, or says something else since it was tapped.
static bool WasSeen(const Object& pressed, Stakes stakes, const Touch& touch) {
    constexpr double kNew = 0.3, kSaysElse = 0.45, kCostsElse = 1;
    const bool tapsAway = !s_taps.back().isHeard && touch.since - s_taps.back().time < kNew;
    return std::ranges::none_of(s_lying, [&](const Lying& lying) {
        const double wanted = !lying.saysElse ? kNew : stakes == Stakes::Acts ? kSaysElse : kCostsElse;
        const bool hasChanged = lying.saysElse || (stakes >= Stakes::Costs && lying.since > kLongAgo);
        return lying.button.Get() == &pressed && (touch.since - lying.since < wanted || (tapsAway && hasChanged));
    });
}

// A tap that it didn't answer doesn't begin the wait anew, unless the finger still taps on from what was there before.
static bool FollowsTap(const Object& pressed, Stakes stakes, const Touch& touch) {
    constexpr double kAfterAnother = 1, kAfterPurchase = 0.6;
    return std::ranges::any_of(s_taps, [&](const Tap& tap) {
        const bool isSame = tap.tapped.Get() == &pressed;
        const double wait = !isSame ? kAfterAnother : stakes < Stakes::Dear ? 0 : tap.isHeard ? kAfterPurchase : tap.tapsOn ? kPause : 0;
        return IsNear(tap, touch) && touch.since - tap.time < wait;
    });
}

bool SecondTap::Is(const Object& pressed, const Touch& touch, bool isHeld) {
    if (MeantWhatWasThere(touch) && LayBehind(pressed))
        return true;
    const Stakes stakes = Of(pressed);
    const bool costs = stakes >= Stakes::Costs;
    if (stakes == Stakes::None || s_taps.empty() || !IsNear(s_taps.back(), touch))
        return costs && isHeld;
    return !WasSeen(pressed, stakes, touch) || (costs && (isHeld || FollowsTap(pressed, stakes, touch)));
}

void SecondTap::Forget() {
    s_taps.clear();
    s_lying.clear();
    s_gap = {};
    s_closed = -1;
}
