#pragma once

#include "engine/core/Component.h"
#include "engine/core/Signal.h"
#include "engine/input/Touch.h"

// A bar that shows a part of a whole: its child "fill" grows with it, and "knob" goes along when the player may move
// it.
class Slider : public Component, public Touchable {
public:
    void OnCreate() override { Show(); }
    void OnResize() override { Show(); }
    bool TakesDrags() const override { return interactive; }
    void OnPress(const Touch& touch) override { Follow(touch); }
    void OnDrag(const Touch& touch) override { Follow(touch); }

    float Value() const { return m_value; }
    void SetValue(float value);
    void SetRange(float least, float most);

    Signal<float> changed;
    bool interactive = false;
    bool fromLeft = true;

private:
    void Follow(const Touch& touch);
    void Show();

    float m_least = 0, m_most = 1, m_value = 0;
};
