#pragma once

#include "game/ui/BaseDialog.h"

// The ways to stamina on the map that is shown.
class StrengthShopDialog : public BaseDialog {
public:
    void InitUI() override;
    void ClickCloseEvent();

    int guaguacaitili = 0;  // what a card has given meanwhile
};
