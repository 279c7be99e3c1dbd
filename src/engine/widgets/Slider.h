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

    Signal<float> changed;
    bool interactive = false;

private:
    void Follow(const Touch& touch);
    void Show();

    float m_value = 0;  // from 0 to 1
};
