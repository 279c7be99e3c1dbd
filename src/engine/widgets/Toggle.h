#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Signal.h"
#include "engine/input/Touch.h"

class ToggleGroup;

// A switch, or one tab of several. Its children "on" and "off" show its state. It tells real changes only.
class Toggle : public Component, public Touchable {
public:
    void OnCreate() override;
    void OnClick(const Touch& touch) override;

    bool IsOn() const { return m_on; }
    void SetOn(bool on);
    // Without telling anybody; the tab that was on goes off as quietly.
    void SetQuietly(bool on);

    Signal<bool> changed;
    std::string change;    // operation to call with the argument when it goes on, or with each new state when there is none
    std::string argument;
    bool interactive = true;

private:
    friend class ToggleGroup;
    Toggle* OtherOn() const;
    void Put(bool on);
    void Tell();

    bool m_on = false;
};

// Lets one of the toggles below it be on at most. The old one goes off before the new one goes on.
class ToggleGroup : public Component {
public:
    bool canBeOff = false;  // whether the one that is on may be switched off
    Toggle* On() const;
};
