#pragma once

#include "game/maps/zoo/BasePanel.h"

// A panel at the left, with the board in reach beside it. The display's buttons make room for it, and things of the zoo keep
// still when they are tapped.
class ZooSidePanel : public BasePanel {
public:
    ZooSidePanel() { fillsScreen = true; }
    void OnShow() override;
    void OnHide() override;
    void DoMoveView() override;
    virtual void ClickClose();

    static bool IsShown() { return bool(s_shown); }

private:
    static inline Ref<ZooSidePanel> s_shown;
};
