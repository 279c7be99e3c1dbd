#pragma once

#include "engine/core/Component.h"
#include "engine/core/Signal.h"
#include "engine/input/Touch.h"

// A window onto its child "content", which fingers and the wheel push along. Drags across its own direction go on to
// the scroll view around it.
class ScrollView : public Component, public Touchable {
public:
    void OnCreate() override;
    void OnShow() override;
    // What stands at the window's beginning stays there when the content or the window grows.
    void OnResize() override { Keep(); }
    void OnChildren() override { Keep(); }
    bool TakesDrags() const override { return true; }
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;
    void OnWheel(const Touch& touch, float steps) override;

    // 1 is the top, or the right end; 0 the bottom, or the left one.
    float Position() const;
    void SetPosition(float position);
    Object* Content() const { return m_content; }
    // How far the content's beginning lies before the window's, in units.
    float Offset() const;
    void SetOffset(float offset);
    float Range() const;

    Signal<> moved;
    bool horizontal = false;
    bool interactive = true;

private:
    void Keep();
    bool Touched() const;
    void Push(float units);
    float Along(Vec2 v) const { return horizontal ? v.x : v.y; }
    ScrollView* Outer() const;
    Task Glide(float speed);

    Ref<Object> m_content;
    Ref<ScrollView> m_other;  // the one around it, while a drag is its
    TaskRef m_glide;
    float m_offset = 0;  // where it was last put
    float m_speed = 0;
};
