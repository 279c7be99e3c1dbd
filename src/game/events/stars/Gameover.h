#pragma once

#include "engine/core/Signal.h"
#include "game/ui/BaseDialog.h"

// Time is up, but the level that was begun can still be finished, for gems.
class Gameover : public BaseDialog {
public:
    void InitUI() override;
    void ClickClose();

    Signal<> decided;
};
