#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "engine/core/Signal.h"
#include "engine/input/Touch.h"

// Answers a click: with the operation that its layout names, found on the nearest object above that has it, and with
// whatever code has added. Under a finger it sinks by its lower edge, and springs back.
class Button : public Component, public Touchable {
public:
    void OnPress(const Touch& touch) override;
    void OnRelease(const Touch& touch) override;
    void OnClick(const Touch& touch) override;
    // A copy made under the finger rises too.
    void OnShow() override { Rise(); }
    void OnHide() override { Rise(); }

    bool Interactive() const { return m_interactive; }
    // One that can't be pressed turns grey, and still covers what lies below.
    void SetInteractive(bool interactive);
    void Click();

    Signal<> clicked;
    std::string click;     // operation to call
    std::string argument;
    std::string sound;     // unless the operation begins one; what gives has a soft one anyway
    bool greys = true;     // when it can't be pressed
    bool gives = true;     // when it is pressed

private:
    void SinkTo(float depth, float seconds, bool springs);
    void Rise();
    void Put(float depth);

    bool m_interactive = true;
    float m_depth = 0;  // how far it has sunk
    Vec3 m_rest, m_put;
};
