#pragma once

#include <functional>
#include <string>

#include "engine/core/Component.h"

// The panel over an item that can be collected: what it is about, and the button that does it.
class CollectUI : public Component {
public:
    // An item with its count; several stand side by side.
    void UpdateCost(const std::string& itemId, const std::string& costStr);
    // A question mark at its corner.
    void OfferHelp(std::function<void()> help);
    void ClickCollectEvent();
    void ClickHelp();

    std::function<void()> collectCallBack;

private:
    std::function<void()> m_help;
};
