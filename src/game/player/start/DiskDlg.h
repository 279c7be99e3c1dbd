#pragma once

#include <functional>

#include "game/ui/BaseDialog.h"

// Tells before the game that nothing of it will be saved, since its folder takes no writing.
class DiskDlg : public BaseDialog {
public:
    // Goes on when the player has read it, or at once when all is well or they know.
    static void Tell(std::function<void()> then);
    void ClickOk() { CloseAction(m_then); }

private:
    std::function<void()> m_then;
};
