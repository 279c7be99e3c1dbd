#pragma once

#include "game/ui/BaseDialog.h"

// A piece of the statue that came with a part of the island. It shines there until a tap brings it near; when the panel closes,
// it flies into the statue.
class LandPlotPanel : public BaseDialog {
public:
    // The parts are counted from 1 on.
    static void Show(int plot);
    void DoMoveView() override;
    void InitUI() override;
    void OnDestroy() override;
    void ClickClose();

    int plot = 1;

private:
    void ShowPiece();
    void BringNear();

    Ref<Object> m_piece;
    bool m_isNear = false;
};
