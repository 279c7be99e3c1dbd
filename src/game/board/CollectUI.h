#pragma once

#include <functional>
#include <string>

#include "engine/core/Component.h"

// The panel over an item that can be collected: what it is about, and the button that does it.
class CollectUI : public Component {
public:
    // An item with its count; several stand side by side.
    void UpdateCost(const std::string& itemId, const std::string& costStr);
    void ClickCollectEvent();

    std::function<void()> collectCallBack;
};
