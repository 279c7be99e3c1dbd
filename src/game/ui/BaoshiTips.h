#pragma once

#include "game/ui/BaseDialog.h"

// Shows how the wild crystal is used: a hand carries it to two of a kind, and they become their next.
class BaoshiTips : public BaseDialog {
public:
    void InitUI() override;
    void PanelInit() override;
    // Not before it could be seen.
    void ClickClose();

private:
    Task ShowHow();

    bool isclose = false;
    Ref<Object> hand = Child("view/hand");
    Ref<Object> baoshi = Child("view/baoshi");
    Ref<Object> k1 = Child("view/k1");
    Ref<Object> k2 = Child("view/k2");
    Ref<Object> ani = Child("view/ani");
};
