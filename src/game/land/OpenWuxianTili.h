#pragma once

#include "engine/core/Signal.h"
#include "game/ui/BaseDialog.h"

// Asks before an item of endless stamina is drunk up. Whoever owns the item listens.
class OpenWuxianTili : public BaseDialog {
public:
    void ClickYesEvent();

    Signal<> callBackOpen;
};
