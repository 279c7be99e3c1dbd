#include "engine/input/SecondTap.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Touch.h"

using Stakes = SecondTap::Stakes;

constexpr double kLongAgo = -1e9;

// The last tap that something has heard, when the row began to which it belongs, and when its last tap was
static struct {
    Ref<const Object> hit;
    bool isMap = false, isGround = false;
    bool isDialog = false;
    Vec2 screen;
    double heard = kLongAgo, last = kLongAgo;
    Ref<const Object> panel;  // in which it lay
    bool hasPrice = false;
} s_row;
static std::vector<Ref<const Object>> s_covers;
static double s_closed = -1;  // when the finger came that has closed something last

// Asked before the first frame.
static std::function<Stakes(const Object&)>& Weighs() {
    static std::function<Stakes(const Object&)> stakes = [](const Object&) { return Stakes::None; };
    return stakes;
}

void SecondTap::Weigh(std::function<Stakes(const Object&)> stakes) { Weighs() = std::move(stakes); }
Stakes SecondTap::Of(const Object& pressed) { return Weighs()(pressed); }

void SecondTap::HasClosed(const Touch& touch) { s_closed = touch.since; }
bool SecondTap::OnlyCloses(const Touch& touch) { return touch.since == s_closed; }

// A dialog, the display, or what hangs over a thing of the map
static const Object& PanelOf(const Object& widget) {
    const Object* at = &widget;
    while (at->Parent() && !at->Parent()->Get<Canvas>())
        at = at->Parent();
    return *at;
}

// The display lies behind all dialogs, and the map behind that.
static bool IsInDialog(const Object* pressed) {
    auto canvas = pressed ? pressed->GetUp<Canvas>() : nullptr;
    return canvas && canvas->onScreen && PanelOf(*pressed).SiblingIndex() > 0;
}

void SecondTap::Cover(const Object& place) {
    std::erase_if(s_covers, [](const auto& place) { return !place; });
    s_covers.emplace_back(&place);
}

static bool IsCovered(Vec3 world) {
    return std::ranges::any_of(s_covers, [=](const auto& place) { return place && place->Box().Holds(place->ToLocal(world)); });
}

constexpr double kPause = 0.3, kLongPause = 0.6;

// In canvas units
static float WayFromFirst(const Touch& touch) { return (touch.start - s_row.screen).Length() / Window::Scale(); }

static bool IsNear(const Touch& touch) {
    constexpr float kNear = 60;
    return WayFromFirst(touch) < kNear;
}

static bool IsInRow(const Touch& touch, double pause) {
    constexpr double kPatience = 3;
    return IsNear(touch) && touch.since - s_row.last < pause && touch.since - s_row.heard < kPatience * pause;
}

// Things on the map lie close to each other, and all hear quick fingers; but not what only comes to light where the first one lay,
// or where the map has brought something else meanwhile.
static bool IsMeantOnMap(const Object* pressed, const Touch& touch) {
    constexpr float kSamePlace = 30 * View::unit;
    const float away = (touch.world - View::ToWorld(s_row.screen)).Length();
    return away > kSamePlace || s_row.isGround || (s_row.hit && s_row.hit.Get() == pressed);
}

static bool IsStillThere() { return s_row.isMap || (s_row.hit && s_row.hit->Shown() && !s_row.hit->GetUp<Intangible>()); }

// One block of ice breaks, and its neighbour is meant next; but not what the first one has hidden, nor by a double tap on its edge.
static bool IsMeantBeside(const Object& pressed, const Touch& touch) {
    constexpr float kTrembles = 12;
    return WayFromFirst(touch) > kTrembles && s_row.panel && s_row.panel.Get() == &PanelOf(pressed) &&
           !pressed.Box().Holds(pressed.ToLocal(View::ToWorld(s_row.screen)));
}

// Whether it hears what comes after the first tap of the row, too
static bool GoesOn(const Object* pressed, const Touch& touch) {
    if (!touch.fromWidget && s_row.isMap)
        return IsMeantOnMap(pressed, touch);
    if (touch.fromWidget && s_row.hit.Get() == pressed)
        return true;
    if (!pressed)
        return IsStillThere();
    return (IsStillThere() || IsMeantBeside(*pressed, touch)) && pressed->ShownSince() < s_row.heard;
}

// Who sees nothing happen taps once more, and takes their time. A price that has come there meanwhile isn't meant; the one that was paid
// is, also where the shop has shown it anew.
static bool IsNewPrice(const Object& pressed, const Touch& touch) {
    constexpr double kSlow = 1.5;
    constexpr float kStrays = 40;  // whoever means the price moves further
    const bool wasThere = s_row.hit.Get() == &pressed ? s_row.hasPrice : pressed.ShownSince() < s_row.heard;
    return !wasThere && WayFromFirst(touch) < kStrays && touch.since - s_row.heard < kSlow;
}

// The map comes with its camera.
static double SeenSince(const Object* pressed, const Touch& touch) {
    const View* eye = View::Main();
    return touch.fromWidget ? PanelOf(*pressed).ShownSince() : eye ? eye->Owner().ShownSince() : kLongAgo;
}

bool SecondTap::Is(const Object* pressed, const Touch& touch, bool isHeld) {
    if (!IsInDialog(pressed) && IsCovered(touch.world))
        return true;
    const Stakes stakes = touch.fromWidget && pressed ? Of(*pressed) : Stakes::None;
    if (touch.fromWidget && stakes == Stakes::None)
        return false;
    if (touch.since - SeenSince(pressed, touch) < kPause)
        return true;
    const bool once = stakes >= Stakes::Once, hasLeft = s_row.isDialog && !IsStillThere() && !IsInDialog(pressed);
    if ((once && isHeld) || (stakes >= Stakes::Costs && IsNewPrice(*pressed, touch)))
        return true;
    const bool isLong = hasLeft || (stakes >= Stakes::Leads && stakes != Stakes::Costs);
    const double pause = isLong ? kLongPause : kPause;
    return IsInRow(touch, pause) && (once || !GoesOn(pressed, touch));
}

void SecondTap::Remember(const Object* tapped, const Touch& touch) {
    const double now = Clock::Time(), began = IsInRow(touch, kPause) ? s_row.heard : now;
    if (!touch.tooMany && (!touch.fromWidget || (tapped && Of(*tapped) > Stakes::None)))
        s_row = {tapped, !touch.fromWidget, !tapped, touch.fromWidget && IsInDialog(tapped), touch.start, began, now,
                 tapped && touch.fromWidget ? &PanelOf(*tapped) : nullptr, tapped && Of(*tapped) >= Stakes::Costs};
    else if (IsNear(touch))
        s_row.last = now;
}

void SecondTap::Forget() {
    s_row = {};
    s_covers.clear();
    s_closed = -1;
}
