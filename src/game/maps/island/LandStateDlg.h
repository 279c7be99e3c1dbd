#pragma once

#include "game/core/ItemReawrdInfo.h"
#include "game/ui/BaseDialog.h"

// A new star level on an island: the animal that carries it comes up with the star. What it gives is the player's already; it
// flies to its counter when the dialog closes, and only then may the next level come.
class LandStateDlg : public BaseDialog {
public:
    // Pays the level that was just reached, and shows it.
    static void LevelReached(int level);

    void DoMoveView() override;
    void InitUI() override;
    void ClickClose();
    void CickBtnCloseEvent() { ClickClose(); }

    int level = 0;
    ItemReawrdInfo gift;

private:
    void ShowButtons(bool show);
    void Dive();
    void GoOn();

    bool m_dives = false;
};
