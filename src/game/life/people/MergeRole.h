#pragma once

#include <string>

#include "game/ui/BaseDialog.h"

// Shows how a storybook friend is met: three of a last piece wake them, who are asleep until then.
class MergeRole : public BaseDialog {
public:
    void InitUI() override;
    void ClickRules();

    std::string itemId;      // the piece
    bool isOpenYun = false;  // clouds wait for this friend

private:
    void StandUp(const std::string& roleId);
    void TuckIn(const std::string& roleId);
    void LieDown(const std::string& roleId);
    void ShowFeet(const std::string& roleId);
    Task SlideTogether();
};
