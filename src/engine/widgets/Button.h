#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Signal.h"
#include "engine/input/Touch.h"

// Answers a click: with the operation that its layout names, found on the nearest object above that has it, and with
// whatever code has added. While pressed it gives way, and springs back.
class Button : public Component, public Touchable {
public:
    void OnPress(const Touch& touch) override;
    void OnRelease(const Touch& touch) override;
    void OnClick(const Touch& touch) override;
    void OnHide() override;

    bool Interactive() const { return m_interactive; }
    // One that can't be pressed turns grey, and still covers what lies below.
    void SetInteractive(bool interactive);
    void Click();

    Signal<> clicked;
    std::string click;     // operation to call
    std::string argument;
    bool greys = true;     // when it can't be pressed
    bool gives = true;     // when it is pressed

private:
    void Give(bool pressed);

    bool m_interactive = true;
    bool m_pressed = false;
    float m_restScale = 1;
};
