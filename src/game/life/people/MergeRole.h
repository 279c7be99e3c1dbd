#pragma once

#include <string>

#include "game/ui/BaseDialog.h"

// Shows how a storybook friend is met: three of a last piece bring them, who stand there in person.
class MergeRole : public BaseDialog {
public:
    void InitUI() override;
    void ClickRules();

    std::string itemId;      // the piece
    bool isOpenYun = false;  // clouds wait for this friend
};
