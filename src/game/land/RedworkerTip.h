#pragma once

#include "game/ui/BaseDialog.h"

// Shows how a red worker is used: a hand carries him to a building site, whose clock runs down at once.
class RedworkerTip : public BaseDialog {
public:
    void InitUI() override;
    void PanelInit() override;
    void ClickClose();

    std::function<void()> closed;

private:
    void CarryWorker();
    void RunDown();
    void ShowResult();

    bool isclose = false;
    Ref<Object> hand = Child("view/hand"), redwork = Child("view/redwork"), item = Child("view/item");
    Ref<Object> item1 = Child("view/item1"), effect = Child("view/effect");
};
