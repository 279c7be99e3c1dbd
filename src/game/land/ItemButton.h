#pragma once

#include <functional>

#include "engine/core/Component.h"

// A round button over an item that a tap brings out, such as one that explains it.
class ItemButton : public Component {
public:
    static void Toggle(Object* item, std::function<void()> clicked);
    void Click();

private:
    std::function<void()> m_clicked;
};
