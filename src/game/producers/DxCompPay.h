#pragma once

#include "game/ui/BaseDialog.h"

// A bundle that is offered once for each statue, by the friend to whom it belongs.
class DxCompPay : public BaseDialog {
public:
    void InitUI() override;
    // Leaving takes a second word.
    void ClickClose();
    void ClickStay();

    std::string roleId;
};
