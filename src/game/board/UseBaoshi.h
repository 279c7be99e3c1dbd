#pragma once

#include <string>

#include "game/ui/BaseDialog.h"

// Asks before the wildcard is used up in a merge. Closing it means no.
class UseBaoshi : public BaseDialog {
public:
    void InitUI() override;
    void ClickYesBtn();
    void ClickNoBtn();
    // Whoever has said no to it keeps the wildcard for something else.
    static bool IsRefused(const std::string& itemId);

    std::string itemId;  // what the merge will make
    std::function<void()> closeCallBack, closeCallBack1;
};
