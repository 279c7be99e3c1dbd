/*
 * Moves a content object behind a window by finger, wheel, code or animation. The offset is read
 * from the content's real position, and movements end in SetOffset, which also fades the edges and
 * signals the move. A drag pushes the content while a task measures its speed; letting go replaces
 * that task by one that rolls on and springs back. Both tasks share one slot, which Halt empties
 * together with a running glide, so that a new movement doesn't fight an old one.
 */
#include "engine/widgets/ScrollView.h"

#include <deque>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/SoftEdges.h"
#include "engine/draw/View.h"
#include "engine/input/Fingers.h"
#include "engine/widgets/Arrange.h"

COMPONENT(SoftEdges, Component);
SETTINGS(SoftEdges, left, right, top, bottom);
COMPONENT(ScrollView, Component, SetPosition);
SETTINGS(ScrollView, horizontal, interactive, centred, outer);

constexpr float kSoft = 34;       // how wide an edge fades behind which there is more
constexpr float kElastic = 0.35f;  // how much of a push counts beyond the ends

void ScrollView::OnCreate() {
    m_content = Owner().Find("content");
    SetOffset(Within(0));
}

// Hiding stops a list where it is, beyond its end perhaps.
void ScrollView::OnShow() { Keep(); }

// Goes by the offset last asked for, not the present one, which shifts when a box changes its
// size. If content of 1000 in a window of 400 shrinks to 800, an offset of 600 becomes 400.
void ScrollView::Keep() {
    float wanted = Within(m_offset);
    if (m_content && Offset() != wanted)
        SetOffset(wanted);
    Soften();
}

void ScrollView::Soften() {
    auto edges = Owner().Get<SoftEdges>();
    if (!edges)
        return;
    float before = std::clamp(Offset(), 0.f, kSoft), after = std::clamp(Range() - Offset(), 0.f, kSoft);
    (horizontal ? edges->left : edges->top) = before;
    (horizontal ? edges->right : edges->bottom) = after;
}

float ScrollView::Range() const {
    return m_content ? std::max(0.f, Along(m_content->Size()) - Along(Owner().Size())) : 0;
}

float ScrollView::Within(float offset) const {
    float room = m_content ? Along(Owner().Size()) - Along(m_content->Size()) : 0;
    // Centred content of 300 in a window of 400 rests at -50, its one resting place.
    return centred && room > 0 ? -room / 2 : std::clamp(offset, 0.f, Range());
}

float ScrollView::Offset() const {
    if (!m_content)
        return 0;
    Rect window = Owner().Box(), content = m_content->Box();
    Vec2 place = m_content->LocalPosition().XY();
    return horizontal ? window.x - (place.x + content.x) : place.y + content.y + content.h - (window.y + window.h);
}

void ScrollView::SetOffset(float offset) {
    if (!m_content)
        return;
    // Noted even if nothing moves, as Keep returns to it.
    m_offset = offset;
    float change = offset - Offset();
    if (change == 0)
        return;
    m_step = change;
    m_stepped = Clock::Frame();
    Vec3 place = m_content->LocalPosition();
    horizontal ? place.x -= change : place.y += change;
    m_content->SetLocalPosition(place);
    Soften();
    moved();
}

bool ScrollView::Rushes() const {
    constexpr float kFast = 200;  // units a second
    // At 0.02 seconds a frame, a step of more than 4 units counts as fast.
    return Clock::Frame() - m_stepped <= 1 && std::abs(m_step) > kFast * Clock::Delta();
}

float ScrollView::Position() const {
    float range = Range();
    float part = range > 0 ? Offset() / range : 0;
    return horizontal ? part : 1 - part;
}

void ScrollView::SetPosition(float position) {
    Halt();
    SetOffset((horizontal ? position : 1 - position) * Range());
}

float ScrollView::OffsetOf(const Object& entry) const {
    if (!m_content)
        return 0;
    // An entry that has just come gets its place only when the layout settles. One that lies 500
    // from the beginning then gives 500 - 200 = 300 in a window of 400.
    Arrange::SettleAll();
    Vec2 place = m_content->ToLocal(entry.Position());
    Rect box = m_content->Box();
    float from = horizontal ? place.x - box.x : box.y + box.h - place.y;
    return Within(from - Along(Owner().Size()) / 2);
}

Tween ScrollView::GlideTo(float offset, float seconds) {
    Halt();
    Arrange::SettleAll();
    return NumberTo(&Owner(), Offset(), Within(offset), seconds, [this](float now) { SetOffset(now); })
        .SetId("scroll", &Owner());
}

void ScrollView::Halt() {
    m_roll.Stop();
    Tweens::KillId("scroll", &Owner());
}

ScrollView* ScrollView::Outer() const {
    if (outer)
        return outer;
    Object* parent = Owner().Parent();
    return parent ? parent->GetUp<ScrollView>().Get() : nullptr;
}

void ScrollView::OnDragBegin(const Touch& touch) {
    Vec2 way = touch.screen - touch.start;
    // A vertical list dragged by (30, 10) hands the whole drag to the outer view, which decides in
    // the same way; without an outer view it keeps the drag itself.
    bool across = (std::abs(way.x) > std::abs(way.y)) != horizontal;
    m_other = across || !interactive ? Outer() : nullptr;
    if (m_other)
        return m_other->OnDragBegin(touch);
    Halt();
    m_speed = m_pushed = 0;
}

void ScrollView::Push(float units) {
    float offset = Offset();
    // Within with huge numbers gives the lowest and the highest resting offset. At 600 of 600 a
    // further push of 10 moves only 3.5, while a push back from beyond the end counts in full.
    bool beyond = units < 0 ? offset <= Within(-1e9f) : offset >= Within(1e9f);
    SetOffset(offset + units * (beyond ? kElastic : 1));
}

// The window's units a screen pixel; the view may be zoomed.
static Vec2 InUnits(const Object& owner, Vec2 screen) {
    // Two points are converted and subtracted, so that the positions of view and window cancel out
    // and only their scale and turn remain.
    Vec3 from = View::ToWorld({}), to = View::ToWorld(screen);
    return owner.ToLocal(to) - owner.ToLocal(from);
}

void ScrollView::OnDrag(const Touch& touch) {
    if (m_other)
        return m_other->OnDrag(touch);
    if (!interactive)
        return;
    Vec2 units = InUnits(Owner(), touch.moved);
    float push = horizontal ? -units.x : units.y;
    Push(push);
    m_pushed += push;
    if (!m_roll.Running())
        m_roll = Start(Measure());
}

// Over the last whole frames, those of rest among them: what a finger does in the one in which it is lifted tells nothing.
Task ScrollView::Measure() {
    constexpr size_t kFrames = 3;
    std::deque<std::pair<float, float>> last;  // units and seconds
    for (;; co_await NextFrame()) {
        last.emplace_back(std::exchange(m_pushed, 0.f), Clock::Delta());
        if (last.size() > kFrames)
            last.pop_front();
        float units = 0, seconds = 0;
        for (auto [pushed, took] : last)
            units += pushed, seconds += took;
        // Pushes of 10, 20 and 0 units in frames of 0.02 seconds make 30 / 0.06 = 500 units a
        // second.
        m_speed = seconds > 0 ? units / seconds : 0;
    }
}

// After a tap that has slipped, what it was meant for is still there for the next one.
void ScrollView::OnDragEnd(const Touch& touch) {
    if (m_other)
        return std::exchange(m_other, nullptr)->OnDragEnd(touch);
    if (!Running())
        return;
    m_roll.Stop();
    // Even at speed 0 the roll is needed, to spring back from beyond an end. It starts before
    // letGo, so that a listener's GlideTo can halt it.
    m_roll = Start(Roll(Pulls(touch) ? m_speed : 0));
    letGo(touch);
}

void ScrollView::OnWheel(const Touch& touch, float steps) {
    if (Range() == 0) {
        if (ScrollView* outer = Outer())
            outer->OnWheel(touch, steps);
        return;
    }
    Halt();
    SetOffset(Within(Offset() - steps * 60));
}

bool ScrollView::Touched() const {
    for (int i = 0; i < Touches::Count(); ++i) {
        const Touch& touch = Touches::At(i);
        if (touch.phase == Phase::Began && touch.over && (touch.over == &Owner() || touch.over->IsUnder(Owner())))
            return true;
    }
    return false;
}

// Rolls out until a finger stops it, and springs back from beyond an end.
Task ScrollView::Roll(float speed) {
    constexpr float kSlow = 8;
    for (;;) {
        float seconds = Clock::Delta(), offset = Offset(), end = Within(offset);
        if (offset != end) {
            // The exponentials keep the motion much the same at different frame rates. At 0.02
            // seconds a frame, content beyond an end goes about a quarter of the way back each
            // time, since 1 - exp(-0.28) is 0.24.
            speed *= std::exp(-seconds * 12);
            offset += (end - offset) * (1 - std::exp(-seconds * 14));
            if (std::abs(offset - end) < 0.5f && std::abs(speed) < kSlow) {
                SetOffset(end);
                co_return;
            }
        } else if (std::abs(speed) < kSlow || Touched()) {
            co_return;
        }
        // A speed of 1000 units a second falls below 8 after about 2.2 seconds.
        speed *= std::exp(-seconds * 2.2f);
        SetOffset(offset + speed * seconds);
        co_await NextFrame();
    }
}
