#pragma once

#include "engine/widgets/InputField.h"
#include "game/ui/BaseDialog.h"

struct ExchangLiHeBackInfo;

// Takes a gift code, with blanks or without. What it gives comes when the server has answered; a code that gives nothing now
// comes back, and needn't be typed again.
class ExchangLiHeDlg : public BaseDialog {
public:
    void ClickSendBtn();

private:
    static void ExchangBack(const std::string& typed, const Rec<ExchangLiHeBackInfo>& gift, int reason);

    Ref<InputField> inputField = Child("view/InputField");
};
