#pragma once

#include "game/ui/BaseDialog.h"
#include "game/ui/LastWord.h"

// A bundle that a friend offers once: when they have woken up, and when their statue stands.
class DxCompPay : public BaseDialog {
public:
    void InitUI() override;
    void ClickClose() { At<LastWord>("view/sure").Leave(*this); }

    std::string roleId;
};
