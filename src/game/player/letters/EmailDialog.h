#pragma once

#include "game/ui/BaseDialog.h"

// A mail with gifts. It stays until they are taken.
class EmailDialog : public BaseDialog {
public:
    void InitUI() override;
    void ClickGetReward();

private:
    Ref<Object> itemParent = Child("view/rewards");
};
