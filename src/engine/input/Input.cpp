#include "engine/input/Input.h"

#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Collider.h"
#include "engine/input/Touch.h"

constexpr float kDragStart = 10;  // canvas units that a finger may tremble

// One press: what it hit, and how far it has come. A widget and a map object below it each get their own.
struct Grip {
    Ref<Touchable> pressed;
    Ref<Object> hit;     // what must still be under the finger for a click
    Ref<Touchable> dragged;
    bool dragging = false;
};

struct Finger {
    Touch touch;
    Grip widget, map;
    bool fresh = true;    // began since the last step
    bool ending = false;
    bool cancelled = false;
    Vec2 screen;          // where it has got to
};

struct InputState {
    std::vector<Finger> fingers;
    std::vector<Touch> touches;  // as everybody sees them during this frame
    float wheel = 0, wheelNow = 0;
    Vec2 pointer;
    std::vector<std::function<void()>> typed;
    Input::Typist typist;
    std::function<void()> back;
};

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
    if (Finger* finger = Find(id))
        finger->ending = true;
}

void Input::Cancel(int id) {
    if (Finger* finger = Find(id))
        finger->ending = finger->cancelled = true;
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

void Input::Focus(Typist typist) { s_input.typist = std::move(typist); }
void Input::Unfocus(const Component& owner) {
    if (Focused(owner))
        s_input.typist = {};
}
bool Input::Focused(const Component& owner) { return s_input.typist.owner == &owner; }
void Input::OnBack(std::function<void()> callback) { s_input.back = std::move(callback); }

void Input::Reset() { s_input = {}; }

// The topmost widget at a point. Each touchable on it may let the point through to what lies below.
static Object* WidgetAt(Vec3 world) {
    Visual* visual = Drawing::Topmost(world.XY(), [&](Visual& candidate) {
        if (!candidate.StopsTouch() || !candidate.Owner().GetUp<Canvas>())
            return false;
        for (const auto& component : candidate.Owner().Components())
            if (auto* touchable = dynamic_cast<Touchable*>(component.get()))
                if (!touchable->TakesPoint(world))
                    return false;
        return true;
    });
    return visual ? &visual->Owner() : nullptr;
}

static Touchable* DragTaker(Object* from) {
    for (Object* at = from; at; at = at->Parent())
        for (const auto& component : at->Components())
            if (auto* touchable = dynamic_cast<Touchable*>(component.get()))
                if (touchable->TakesDrags())
                    return touchable;
    return nullptr;
}

template <class F>
static void Tell(const Ref<Touchable>& touchable, F&& call) {
    if (Touchable* receiver = touchable)
        Guard("touch", [&] { call(*receiver); });
}

static void Begin(Grip& grip, Object* hit, const Touch& touch) {
    grip.hit = hit;
    grip.pressed = hit ? hit->GetUp<Touchable>() : nullptr;
    Tell(grip.pressed, [&](Touchable& t) { t.OnPress(touch); });
}

static void Hold(Grip& grip, const Touch& touch) {
    Tell(grip.pressed, [&](Touchable& t) { t.OnHold(touch); });
    bool far = ((touch.screen - touch.start) / Window::Scale()).Length() > kDragStart;
    if (!grip.dragging && far && grip.hit) {
        grip.dragging = true;
        grip.dragged = DragTaker(grip.hit);
        if (grip.dragged && grip.dragged != grip.pressed) {
            // A list that starts to scroll takes the press away from its row.
            Touch cancelled = touch;
            cancelled.phase = Phase::Cancelled;
            Tell(grip.pressed, [&](Touchable& t) { t.OnRelease(cancelled); });
            grip.pressed = nullptr;
        }
        Tell(grip.dragged, [&](Touchable& t) { t.OnDragBegin(touch); });
    }
    if (grip.dragging && touch.moved != Vec2())
        Tell(grip.dragged, [&](Touchable& t) { t.OnDrag(touch); });
}

static void End(Grip& grip, Object* under, const Touch& touch) {
    Ref<Object> hit = grip.hit, below = under;
    Tell(grip.pressed, [&](Touchable& t) { t.OnRelease(touch); });
    bool same = hit && below && (hit == below || below->GetUp<Touchable>() == grip.pressed.Get());
    if (touch.phase == Phase::Ended && same)
        Tell(grip.pressed, [&](Touchable& t) { t.OnClick(touch); });
    if (grip.dragging)
        Tell(grip.dragged, [&](Touchable& t) { t.OnDragEnd(touch); });
}

static Object* MapObjectAt(Vec3 world) {
    Collider* collider = Collider::Topmost(world);
    return collider ? &collider->Owner() : nullptr;
}

static void Update(Finger& finger) {
    Touch& touch = finger.touch;
    touch.moved = finger.fresh ? Vec2() : finger.screen - touch.screen;
    touch.screen = finger.screen;
    touch.world = View::ToWorld(touch.screen);
    if (finger.fresh)
        touch.since = Clock::Time();
    if (finger.fresh || touch.moved != Vec2() || finger.ending)
        touch.over = WidgetAt(touch.world);
    // A press that ended within the same frame is seen to begin first, and ends in the next.
    touch.phase = finger.fresh       ? Phase::Began
                : finger.cancelled ? Phase::Cancelled
                : finger.ending    ? Phase::Ended
                : touch.moved != Vec2() ? Phase::Moved
                                        : Phase::Still;
}

void Input::Step() {
    for (const auto& typed : std::exchange(s_input.typed, {}))
        Guard("typing", typed);

    s_input.wheelNow = std::exchange(s_input.wheel, 0.f);
    s_input.touches.clear();
    for (Finger& finger : s_input.fingers) {
        Update(finger);
        s_input.touches.push_back(finger.touch);
    }
    for (size_t i = 0; i < s_input.fingers.size(); ++i) {
        Finger finger = s_input.fingers[i];  // what is called may press, release or reset
        const Touch touch = finger.touch;
        if (touch.phase == Phase::Began) {
            Begin(finger.widget, touch.over, touch);
            Begin(finger.map, MapObjectAt(touch.world), touch);
        } else if (touch.phase == Phase::Ended || touch.phase == Phase::Cancelled) {
            End(finger.widget, touch.over, touch);
            End(finger.map, MapObjectAt(touch.world), touch);
        } else {
            Hold(finger.widget, touch);
            Hold(finger.map, touch);
        }
        finger.fresh = false;
        if (i < s_input.fingers.size()) {
            Finger& kept = s_input.fingers[i];
            kept.widget = finger.widget;
            kept.map = finger.map;
            kept.fresh = false;
        }
    }
    std::erase_if(s_input.fingers, [](const Finger& finger) {
        return finger.touch.phase == Phase::Ended || finger.touch.phase == Phase::Cancelled;
    });

    if (s_input.wheelNow != 0) {
        Touch touch;
        touch.screen = s_input.pointer;
        touch.world = View::ToWorld(touch.screen);
        touch.over = WidgetAt(touch.world);
        if (touch.over)
            Tell(DragTaker(touch.over), [&](Touchable& t) { t.OnWheel(touch, s_input.wheelNow); });
    }
}

int Touches::Count() { return int(s_input.touches.size()); }
const Touch& Touches::At(int index) { return s_input.touches.at(size_t(index)); }
bool Touches::OverWidget(const Touch& touch) { return touch.over; }
float Touches::Wheel() { return s_input.wheelNow; }
