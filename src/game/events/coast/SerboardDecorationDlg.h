#pragma once

#include <string>

#include "game/ui/BaseDialog.h"

// Which of the player's coasts a stretch of the shore shows, or the sea as it was
class SerboardDecorationDlg : public BaseDialog {
public:
    static void Open(int type);
    static int NameOf(int type, int seaboardid);

    void InitUI() override;
    void OnDestroy() override;

    int type = 1;

private:
    void Choose(int seaboardid);
    void ShowChoice();
};
