#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Signal.h"
#include "engine/input/Touch.h"

// A line that the player writes. Its child "Text" shows it, "Placeholder" stands there while it is empty.
class InputField : public Component, public Touchable {
public:
    void OnCreate() override { Show(); }
    void OnClick(const Touch& touch) override;
    void OnHide() override;

    const std::string& GetText() const { return m_text; }
    void SetText(const std::string& text);

    Signal<const std::string&> changed;
    Signal<const std::string&> entered;  // the player has stopped writing
    int limit = 200;                     // characters
    bool proposes = false;               // what stands there goes with the first letter that is typed

private:
    void Show();

    std::string m_text;
};
