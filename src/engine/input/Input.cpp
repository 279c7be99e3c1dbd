#include "engine/input/Input.h"

#include <algorithm>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Collider.h"
#include "engine/input/Fingers.h"
#include "engine/input/Rest.h"
#include "engine/input/SecondTap.h"
#include "engine/input/Touch.h"

COMPONENT(Intangible, Component);

namespace {
// One press: what it hit, and how far it has come.
struct Grip {
    Ref<Object> hit;      // what must still be under the finger for a click
    Ref<Object> pressed;  // it, or the nearest above it that can be touched
    Ref<Touchable> dragged;
    bool dragging = false;
};

struct Finger {
    Touch touch;
    Grip grip;
    bool fresh = true;    // began since the last step
    bool ending = false;
    bool cancelled = false;
    Vec2 screen;          // where it has got to, the touch being behind by a frame at most
};

struct InputState {
    std::vector<Finger> fingers;
    std::vector<Touch> touches;  // as everybody sees them during this frame
    double touched = 0;          // when there was the last of them, or a key
    float wheel = 0, wheelNow = 0;
    Vec2 pointer;
    std::vector<std::function<void()>> typed;
    Input::Typist typist;
    std::function<void()> back;
};
}

static InputState s_input;

static Finger* Find(int id) {
    for (Finger& finger : s_input.fingers)
        if (finger.touch.id == id && !finger.ending)
            return &finger;
    return nullptr;
}

void Input::Press(int id, Vec2 screen) {
    Cancel(id);
    Finger finger;
    finger.touch.id = id;
    finger.screen = finger.touch.start = finger.touch.screen = screen;
    s_input.pointer = screen;
    s_input.fingers.push_back(finger);
}

void Input::Move(int id, Vec2 screen) {
    if (id == 0)
        s_input.pointer = screen;
    if (Finger* finger = Find(id))
        finger->screen = screen;
}

void Input::Release(int id) {
    if (Finger* finger = Find(id)) {
        finger->screen = finger->screen + Vec2(slips * Window::Scale(), 0);
        finger->ending = true;
    }
}

void Input::Cancel(int id) {
    if (Finger* finger = Find(id))
        finger->ending = finger->cancelled = true;
}

void Input::CancelAll() {
    for (Finger& finger : s_input.fingers)
        finger.ending = finger.cancelled = true;
}

void Input::Wheel(float steps) { s_input.wheel += steps; }

void Input::Type(const std::string& text) {
    s_input.typed.push_back([text] {
        Typist typist = s_input.typist;  // who may let go while it is told
        if (typist.owner && typist.text)
            typist.text(text);
    });
}

void Input::Strike(Key key) {
    s_input.typed.push_back([key] {
        Typist typist = s_input.typist;
        if (typist.owner && typist.key)
            typist.key(key);
        else if (key == Key::Back && s_input.back)
            s_input.back();
    });
}

static Rect PlaceOf(const Object& widget) {
    Vec3 corners[4];
    widget.Corners(corners);
    const Vec2 low = View::ToScreen(corners[0]), size = View::ToScreen(corners[2]) - low;
    return {low.x, low.y, size.x, size.y};
}

void Input::Focus(Typist typist) {
    Typist before = std::exchange(s_input.typist, std::move(typist));
    const Component* writer = s_input.typist.owner;
    Window::TakeText(writer ? std::optional(PlaceOf(writer->Owner())) : std::nullopt);
    if (before.owner && before.lost)
        Guard("typing", before.lost);
}

void Input::Unfocus(const Component& owner) {
    if (Focused(owner))
        Focus({});
}

bool Input::Focused(const Component& owner) { return s_input.typist.owner == &owner; }
void Input::OnBack(std::function<void()> callback) { s_input.back = std::move(callback); }

void Input::Reset() {
    s_input = {};
    Fingers::Forget();
    SecondTap::Forget();
}

static bool IsOnScreen(const Object& widget) {
    const Object* at = &widget;
    while (at && !(at->Get<Canvas>() && at->Get<Canvas>()->onScreen))
        at = at->Parent();
    return at;
}

// The topmost widget at a point. Each touchable on it may let the point through to what lies below.
static Object* WidgetAt(Vec3 world) {
    const bool isMeant = Collider::MeantAt(world);
    Visual* visual = DrawOrder::Topmost(world.XY(), [&](Visual& candidate) {
        if (!candidate.Owner().GetUp<Canvas>() || candidate.Owner().GetUp<Intangible>())
            return false;
        if (isMeant && !IsOnScreen(candidate.Owner()))
            return false;
        for (const auto& component : candidate.Owner().Components())
            if (auto* touchable = dynamic_cast<Touchable*>(component.get()))
                if (!touchable->TakesPoint(world))
                    return false;
        return true;
    });
    return visual ? &visual->Owner() : nullptr;
}

// Those that are switched on, as they are now: each may end the others.
static std::vector<Ref<Touchable>> TouchablesOf(const Object& object) {
    std::vector<Ref<Touchable>> touchables;
    for (const auto& component : object.Components())
        if (auto* touchable = dynamic_cast<Touchable*>(component.get()); touchable && component->Enabled())
            touchables.emplace_back(touchable);
    return touchables;
}

static Object* PressTaker(Object* at) {
    while (at && TouchablesOf(*at).empty())
        at = at->Parent();
    return at;
}

static Touchable* DragTaker(Object* from) {
    for (Object* at = from; at; at = at->Parent())
        for (Touchable* touchable : TouchablesOf(*at))
            if (touchable->TakesDrags())
                return touchable;
    return nullptr;
}

using Step = void (Touchable::*)(const Touch&);

static void Tell(const Ref<Touchable>& touchable, Step step, const Touch& touch) {
    if (Touchable* receiver = touchable)
        Guard("touch", [&] { (receiver->*step)(touch); });
}

static void Tell(const Ref<Object>& object, Step step, const Touch& touch) {
    if (object)
        for (const auto& touchable : TouchablesOf(*object))
            Tell(touchable, step, touch);
}

static Touch Cancelled(Touch touch) {
    touch.phase = Phase::Cancelled;
    return touch;
}

// Another finger is on the same.
static bool IsHeld(const Finger& finger) {
    return std::ranges::any_of(s_input.fingers, [&](const Finger& other) {
        return &other != &finger && other.grip.pressed.Get() == finger.grip.pressed.Get() && !other.touch.tooMany;
    });
}

static bool RushesBy(const Object* at) {
    for (; at; at = at->Parent())
        if (std::ranges::any_of(TouchablesOf(*at), [](Touchable* touchable) { return touchable->Rushes(); }))
            return true;
    return false;
}

// A palm that has slid as it landed puts down what has come along by that.
static void LetGoOfSlid(Grip& grip, const Touch& touch) {
    if (!grip.dragged || !Fingers::Rests(touch) || Pulls(touch))
        return;
    Tell(std::exchange(grip.dragged, nullptr), &Touchable::OnDragEnd, Cancelled(touch));
    grip.dragging = false;
}

// What has been hidden under the finger is let go.
static void LetGoOfHidden(Grip& grip, const Touch& touch) {
    if (grip.pressed && !grip.pressed->Shown())
        Tell(std::exchange(grip.pressed, nullptr), &Touchable::OnRelease, Cancelled(touch));
    if (Touchable* dragged = grip.dragged; dragged && !dynamic_cast<Component&>(*dragged).Owner().Shown())
        Tell(std::exchange(grip.dragged, nullptr), &Touchable::OnDragEnd, Cancelled(touch));
}

static void BeginDrag(Grip& grip, Touchable& taker, const Touch& touch) {
    auto& part = dynamic_cast<Component&>(taker);
    grip.dragged = &taker;
    // A list that starts to scroll takes the press away from its row.
    if (&part.Owner() != grip.pressed.Get())
        Tell(std::exchange(grip.pressed, nullptr), &Touchable::OnRelease, Cancelled(touch));
    Tell(grip.dragged, &Touchable::OnDragBegin, touch);
}

static void Hold(Grip& grip, const Touch& touch) {
    Tell(grip.pressed, &Touchable::OnHold, touch);
    if (!grip.dragging && touch.strayed && grip.hit && !Fingers::Rests(touch)) {
        grip.dragging = true;
        if (Touchable* taker = DragTaker(grip.hit))
            BeginDrag(grip, *taker, touch);
    }
    if (grip.dragging && touch.moved != Vec2())
        Tell(grip.dragged, &Touchable::OnDrag, touch);
}

// What has just been ended is there until the frame's end, but no second finger can use it.
static bool Leaves(const Object* object) {
    while (object && !object->Dying())
        object = object->Parent();
    return object;
}

static bool IsCovered(const Object& hit, const Object* under) {
    const Visual *look = hit.GetDown<Visual>().Get(), *other = under ? under->GetDown<Visual>().Get() : nullptr;
    return hit.GetUp<Intangible>() || (other && (!look || DrawOrder::Above(*other, *look)));
}

// What sinks or shrinks below a finger that keeps still is what this one means, unless something has come before it.
static bool IsMeantBy(const Touch& touch, const Grip& grip, Object* under) {
    if (!grip.hit)
        return false;
    if (under && (grip.hit.Get() == under || PressTaker(under) == grip.pressed.Get()))
        return true;
    return !touch.strayed && !IsCovered(*grip.hit, touch.over ? touch.over : under);
}

static void End(Grip& grip, Object* under, const Touch& touch) {
    const bool same = IsMeantBy(touch, grip, under);
    const bool onMap = !touch.fromWidget;  // figures there lie on a canvas of their own
    // Things on a map do much as soon as they are let go.
    Tell(grip.pressed, &Touchable::OnRelease, onMap && touch.tooMany && !touch.strayed ? Cancelled(touch) : touch);
    const bool clicks = onMap ? IsTap(touch) : touch.phase == Phase::Ended && !touch.tooMany;
    if (clicks && same && grip.pressed && !Leaves(grip.pressed))
        Tell(grip.pressed, &Touchable::OnClick, touch);
    Tell(grip.dragged, &Touchable::OnDragEnd, touch);
}

// A widget, or a thing on the map: where a press begins and ends; between, nobody asks. What lies under a widget can't be touched.
static Object* Under(const Touch& touch) {
    if (touch.fromWidget)
        return touch.over;
    bool asked = touch.phase == Phase::Began || touch.phase == Phase::Ended;
    Collider* collider = asked && !touch.over ? Collider::Topmost(touch.world) : nullptr;
    return collider ? &collider->Owner() : nullptr;
}

// What it has hit, and whether that hears it, is decided when the finger comes down.
static void Grasp(Finger& finger) {
    Touch& touch = finger.touch;
    Grip& grip = finger.grip;
    grip.hit = Under(touch);
    grip.pressed = PressTaker(grip.hit);
    touch.tooMany = RushesBy(grip.pressed) || SecondTap::Is(grip.pressed, touch, IsHeld(finger));
}

// A press that ended within the same frame is seen to begin where it did, and ends in the next.
static void Update(Finger& finger) {
    Touch& touch = finger.touch;
    Vec2 screen = finger.fresh ? touch.start : finger.screen;
    touch.moved = screen - touch.screen;
    touch.screen = screen;
    touch.phase = finger.fresh       ? Phase::Began
                : finger.cancelled ? Phase::Cancelled
                : finger.ending    ? Phase::Ended
                : touch.moved != Vec2() ? Phase::Moved
                                        : Phase::Still;
    touch.strayed |= Fingers::Strays(touch);
    touch.world = View::ToWorld(touch.phase == Phase::Ended && !touch.strayed ? touch.start : screen);
    touch.over = WidgetAt(touch.world);
    if (finger.fresh) {
        touch.since = Clock::Time();
        touch.fromWidget = touch.over;
    }
}

// Who writes stops when the player touches something else. Beside all buttons, that is all that the touch does.
static void EndTyping(const Touch& touch) {
    Component* writer = s_input.typist.owner;
    if (!writer || touch.over == &writer->Owner() || (touch.over && touch.over->IsUnder(writer->Owner())))
        return;
    SecondTap::HasClosed(touch);
    Input::Unfocus(*writer);
}

// Before what it has hit does anything
static void RememberTap(const Finger& finger) {
    const Touch& touch = finger.touch;
    if (touch.phase == Phase::Ended && !(touch.fromWidget ? finger.grip.dragging && finger.grip.dragged : touch.strayed))
        SecondTap::Remember(finger.grip.pressed, touch);
}

static void HandOn(Grip& grip, Object* under, const Touch& touch) {
    if (touch.phase == Phase::Began)
        return Tell(grip.pressed, &Touchable::OnPress, touch);
    LetGoOfHidden(grip, touch);
    LetGoOfSlid(grip, touch);
    if (Fingers::HasLetGo(touch))
        Tell(std::exchange(grip.pressed, nullptr), &Touchable::OnRelease, Cancelled(touch));
    if (touch.phase == Phase::Cancelled)
        return End(grip, under, touch);
    // The last stretch before the finger was lifted counts too.
    if (touch.phase != Phase::Ended || touch.moved != Vec2())
        Hold(grip, touch);
    if (touch.phase == Phase::Ended)
        End(grip, under, touch);
}

static void TurnWheel(float steps) {
    Touch touch;
    touch.screen = s_input.pointer;
    touch.world = View::ToWorld(touch.screen);
    touch.over = WidgetAt(touch.world);
    if (!touch.over)
        return;
    s_input.wheelNow = 0;
    if (Touchable* taker = DragTaker(touch.over))
        Guard("wheel", [&] { taker->OnWheel(touch, steps); });
}

void Input::Step() {
    if (!s_input.typed.empty())
        s_input.touched = Clock::Time();
    for (const auto& typed : std::exchange(s_input.typed, {}))
        Guard("typing", typed);

    s_input.wheelNow = std::exchange(s_input.wheel, 0.f);
    s_input.touches.clear();
    // A lifted one could be asked about (HitBy) until its frame ended.
    std::erase_if(s_input.fingers, [](const Finger& finger) {
        return finger.touch.phase == Phase::Ended || finger.touch.phase == Phase::Cancelled;
    });
    std::vector<Touch> all;
    for (Finger& finger : s_input.fingers) {
        Update(finger);
        all.push_back(finger.touch);
    }
    Fingers::Compare(all);
    for (Finger& finger : s_input.fingers) {
        if (finger.fresh)
            Grasp(finger);
        finger.touch.tooMany |= Fingers::HasLetGo(finger.touch);
        if (Fingers::Rests(finger.touch))
            continue;
        s_input.touches.push_back(finger.touch);
        s_input.touched = Clock::Time();
    }
    // What is called may press, release or reset.
    for (size_t i = 0, count = s_input.fingers.size(); i < std::min(count, s_input.fingers.size()); ++i) {
        Finger finger = s_input.fingers[i];
        Touch touch = finger.touch;
        if (i > 0 && touch.phase == Phase::Ended)
            touch.over = WidgetAt(touch.world);  // another finger may just have covered it
        if (touch.phase == Phase::Began)
            EndTyping(touch);
        RememberTap(finger);
        HandOn(finger.grip, Under(touch), touch);
        if (i < s_input.fingers.size()) {
            Finger& kept = s_input.fingers[i];
            kept.grip = finger.grip;
            kept.fresh = false;
        }
    }
    if (s_input.wheelNow != 0)
        TurnWheel(s_input.wheelNow);
}

double FingersRestFor() { return Clock::Time() - s_input.touched; }

int Touches::Count() { return int(s_input.touches.size()); }
const Touch& Touches::At(int index) { return s_input.touches.at(size_t(index)); }
bool Touches::OverWidget(const Touch& touch) { return touch.over; }
float Touches::Wheel() { return s_input.wheelNow; }

const Touch* NewestTouch() { return s_input.touches.empty() ? nullptr : &s_input.touches.back(); }
Object* HitBy(const Touch& touch) {
    auto finger = std::ranges::find_if(s_input.fingers, [&](const Finger& one) { return one.touch.id == touch.id && one.touch.since == touch.since; });
    return finger == s_input.fingers.end() ? nullptr : finger->grip.hit.Get();
}
