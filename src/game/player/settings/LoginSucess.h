#pragma once

#include "game/ui/BaseDialog.h"

// Welcomes a player who has signed in, the first time with a gift.
class LoginSucess : public BaseDialog {
public:
    void InitUI() override;
};
