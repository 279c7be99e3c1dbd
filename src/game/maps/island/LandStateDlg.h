#pragma once

#include "game/core/ItemReawrdInfo.h"
#include "game/ui/BaseDialog.h"

// A new star level on an island. What it gives is the player's already; it flies to its counter when the dialog closes,
// and only then may the next level come.
class LandStateDlg : public BaseDialog {
public:
    // Pays the level that was just reached, and shows it.
    static void LevelReached(int level);

    void InitUI() override;
    void ClickClose();

    int level = 0;
    ItemReawrdInfo gift;
};
