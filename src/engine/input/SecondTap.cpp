#include "engine/input/SecondTap.h"

#include <algorithm>
#include <cctype>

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
// The last tap that something has answered
struct Heard {
    Ref<const Object> button;  // none on the map
    std::string says;
    Vec2 screen;
    double time = kLongAgo;
};

struct Panel {
    Ref<const Object> object;
    double since = kLongAgo;
};

// Where a panel was
struct Gap {
    Rect screen;
    std::pair<Layer, int> order;
    Ref<const Object> display;
    double time = kLongAgo, moment = 0;
};
}
static Heard s_heard;
static double s_lastTap = kLongAgo;  // heard or not
static Panel s_newest;
static Gap s_gap;
static double s_closed = -1;  // when the finger came that has closed something last

// Asked before the first frame.
static std::function<Stakes(const Object&)>& Weighs() {
    static std::function<Stakes(const Object&)> stakes = [](const Object&) { return Stakes::None; };
    return stakes;
}

void SecondTap::Weigh(std::function<Stakes(const Object&)> stakes) { Weighs() = std::move(stakes); }
Stakes SecondTap::Of(const Object& pressed) { return Weighs()(pressed); }

void SecondTap::Came(const Object& panel) { s_newest = {&panel, Clock::Time()}; }

void SecondTap::Left(const Canvas& panel, Rect place) {
    constexpr double kMoment = 0.3;
    const Vec2 low = View::ToScreen({place.x, place.y}), high = View::ToScreen({place.x + place.w, place.y + place.h});
    s_gap = {{low.x, low.y, high.x - low.x, high.y - low.y}, {panel.GetLayer(), panel.Order()}, {}, Clock::Time(), kMoment};
}

void SecondTap::Left(const Object& tapped, const Object* display) {
    constexpr float kSize = 120;
    constexpr double kDialogsMoment = 0.5;
    const Touch* touch = NewestTouch();
    if (!touch)
        return;
    const Vec2 size = tapped.WorldScale() * kSize;
    Left(*tapped.GetUp<Canvas>(), {touch->world.x - size.x / 2, touch->world.y - size.y / 2, size.x, size.y});
    if (!display)
        return;
    s_gap.display = display;
    s_gap.moment = kDialogsMoment;
}

bool SecondTap::MeantWhatWasThere(const Touch& touch) {
    return touch.since > s_gap.time && touch.since - s_gap.time < s_gap.moment && s_gap.screen.Holds(touch.start);
}

static bool LayBehind(const Object& pressed) {
    auto canvas = pressed.GetUp<Canvas>();
    return !canvas || std::pair(canvas->GetLayer(), canvas->Order()) < s_gap.order || (s_gap.display && pressed.IsUnder(*s_gap.display));
}

void SecondTap::HasClosed(const Touch& touch) { s_closed = touch.since; }
bool SecondTap::OnlyCloses(const Touch& touch) { return touch.since == s_closed; }

// A number is no other word, unless it is a price.
static std::string SaysNow(const Object& button) {
    std::string says;
    for (const Label* label : button.AllDown<Label>())
        says += label->GetText() + "\n";
    if (SecondTap::Of(button) < Stakes::Costs)
        std::erase_if(says, [](unsigned char letter) { return std::isdigit(letter); });
    return says;
}

void SecondTap::Remember(const Object* tapped, const Touch& touch, bool isHeard) {
    s_lastTap = Clock::Time();
    const Object* button = touch.fromWidget ? tapped : nullptr;
    if (isHeard && (!touch.fromWidget || (button && Of(*button) > Stakes::None)))
        s_heard = {button, button ? SaysNow(*button) : "", touch.start, Clock::Time()};
}

static bool IsNear(const Touch& touch) {
    constexpr float kNear = 60;  // canvas units
    return (touch.start - s_heard.screen).Length() / Window::Scale() < kNear;
}

static bool IsSame(const Object& pressed) { return s_heard.button.Get() == &pressed; }
static bool SaysElse(const Object& pressed) { return IsSame(pressed) && s_heard.says != SaysNow(pressed); }

// Something else lies there now than what was tapped.
static bool HasChanged(const SecondTap::Finder& at) { return s_heard.button.Ended() || at(s_heard.screen) != s_heard.button.Get(); }

// The last tap that was heard has put away the dialog over it. Some tap three times.
static bool HasReappeared(const Object& pressed) {
    return s_gap.display && s_gap.time >= s_heard.time && pressed.IsUnder(*s_gap.display);
}

// Since the last tap that was heard, which was close by. Its panel may have come together with it.
static bool IsNew(const Object& pressed, Stakes stakes, bool hasCome, const SecondTap::Finder& at) {
    if (IsSame(pressed))  // a story goes on with each tap
        return stakes == Stakes::Dear || (stakes > Stakes::Leads && SaysElse(pressed));
    if (stakes >= Stakes::Costs && hasCome)
        return true;
    return (stakes >= Stakes::Acts || hasCome) && HasChanged(at);
}

bool SecondTap::Is(const Object& pressed, const Touch& touch, bool isHeld, const Finder& at) {
    constexpr double kPause = 0.3, kMost = 0.8, kLongPause = 0.6, kMostOfAll = 1.6;
    if (MeantWhatWasThere(touch) && LayBehind(pressed))
        return true;
    const Stakes stakes = Of(pressed);
    const double came = s_newest.object && pressed.IsUnder(*s_newest.object) ? s_newest.since : kLongAgo;
    if (stakes >= Stakes::Costs && (isHeld || touch.since - came < kPause))
        return true;
    if (stakes == Stakes::None || !IsNear(touch) || !IsNew(pressed, stakes, came >= s_heard.time, at))
        return false;
    const bool takesLong = stakes == Stakes::Dear || stakes == Stakes::Leads || SaysElse(pressed) || HasReappeared(pressed);
    const double since = std::max(s_heard.time, came);
    return touch.since - since < (takesLong ? kMostOfAll : kMost) &&
           touch.since - std::max(s_lastTap, since) < (takesLong ? kLongPause : kPause);
}

void SecondTap::Forget() {
    s_heard = {};
    s_lastTap = kLongAgo;
    s_newest = {};
    s_gap = {};
    s_closed = -1;
}
