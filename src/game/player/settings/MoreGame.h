#pragma once

#include "game/ui/BaseDialog.h"

// Leads to another game of the same makers.
class MoreGame : public BaseDialog {
public:
    void ClickToPlay();
};
