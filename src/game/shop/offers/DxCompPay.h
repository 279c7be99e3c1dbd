#pragma once

#include "game/ui/BaseDialog.h"

// A bundle that a friend offers once: when they have woken up, and when their statue stands.
class DxCompPay : public BaseDialog {
public:
    void InitUI() override;
    // Leaving takes a second word.
    void ClickClose();
    void ClickStay();

    std::string roleId;
};
