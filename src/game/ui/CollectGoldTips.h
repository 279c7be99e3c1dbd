#pragma once

#include <functional>
#include <string>

#include "game/ui/BaseDialog.h"

// Energy, coins and gems may be collected at once or kept for a merge: whether a tap asks first is for the player to say, and
// stands in the settings from then on.
class CollectGoldTips : public BaseDialog {
public:
    void InitUI() override;
    void ClickAtOnce() { CloseWith(false); }
    void ClickAsk() { CloseWith(true); }

    std::string itemId = "1960";  // what was tapped
    std::function<void(bool asks)> chosen;

private:
    void CloseWith(bool asks);
};
