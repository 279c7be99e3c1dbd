#pragma once

#include "game/player/start/PlayerAccount.h"
#include "game/ui/BaseDialog.h"

// Offers a guest the platforms that their account can be tied to.
class LoginPanel : public BaseDialog {
public:
    void ClickLoginBtn(const std::string& platform) {
        CloseAction([platform] { PlayerAccount::Bind(platform); });
    }
};
