#pragma once

#include "engine/widgets/InputField.h"
#include "game/ui/BaseDialog.h"

// Takes a gift code. What it gives comes when the server has answered.
class ExchangLiHeDlg : public BaseDialog {
public:
    void ClickSendBtn();

private:
    Ref<InputField> inputField = Child("view/InputField");
};
