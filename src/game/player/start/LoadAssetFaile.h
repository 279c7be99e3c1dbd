#pragma once

#include "game/ui/BaseDialog.h"

// Tells that a map can't be opened. Closing it brings the player back to where they are, or to the main map when the
// game has just begun.
class LoadAssetFaile : public BaseDialog {
public:
    static void Open();
    void ClickCloseEvent();
};
