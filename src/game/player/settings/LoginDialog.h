#pragma once

#include "game/ui/BaseDialog.h"

// Signs in with an account of Google or Apple itself, where the phone's platform has none. Nothing in this build leads
// here.
class LoginDialog : public BaseDialog {
public:
    void ClickGoogleBtn();
    void ClickIosBtn();
    void ClickFaceBook();
};
