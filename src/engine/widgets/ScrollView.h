#pragma once

#include "engine/core/Component.h"
#include "engine/core/Signal.h"
#include "engine/input/Touch.h"

class Tween;

// A window onto its child "content", which fingers and the wheel push along. Drags across its own direction go on to
// the scroll view around it, or to the one that the layout names.
class ScrollView : public Component, public Touchable {
public:
    void OnCreate() override;
    void OnShow() override;
    // What stands at the window's beginning stays there when the content or the window grows.
    void OnResize() override { Keep(); }
    void OnChildren() override { Keep(); }
    bool TakesDrags() const override { return true; }
    bool Rushes() const override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;
    void OnWheel(const Touch& touch, float steps) override;

    // 1 is the top, or the right end; 0 the bottom, or the left one.
    float Position() const;
    void SetPosition(float position);
    Sought<Object> Content() const { return {m_content.Get(), Owner(), "content"}; }
    // How far the content's beginning lies before the window's, in units.
    float Offset() const;
    void SetOffset(float offset);
    float Range() const;
    // The nearest offset at which the content may rest.
    float Within(float offset) const;
    // The offset at which something in the content stands in the window's middle, also when it has only just come.
    float OffsetOf(const Object& entry) const;
    // Moves there on its own, until a finger takes hold of it.
    Tween GlideTo(float offset, float seconds);

    Signal<> moved;
    Signal<const Touch&> letGo;  // by a finger that pushed it; a listener may lead it elsewhere
    Ref<ScrollView> outer;
    bool horizontal = false;
    bool interactive = true;
    bool centred = false;  // content that is smaller than the window stands in its middle

private:
    void Keep();
    // Shows softly where there is more.
    void Soften();
    bool Touched() const;
    void Push(float units);
    void Halt();
    float Along(Vec2 v) const { return horizontal ? v.x : v.y; }
    ScrollView* Outer() const;
    Task Measure();
    Task Roll(float speed);

    Ref<Object> m_content;
    Ref<ScrollView> m_other;  // the one around it, while a drag is its
    TaskRef m_roll;
    float m_offset = 0;  // where it was last put
    float m_pushed = 0;  // by a finger, since that was last measured
    float m_speed = 0;   // of that finger
    float m_step = 0;     // how far it went in the last frame in which it moved,
    long m_stepped = -9;  // which was this one
};
