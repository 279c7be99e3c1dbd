#pragma once

#include <string>

#include "game/ui/BaseDialog.h"

// Introduces a friend who has just come, and pays for the task that has led to them. It can't be closed without.
class OpenRoleDialog : public BaseDialog {
public:
    void InitUI() override;
    void DoMoveView() override;
    void ClickBtnEvent();
    void ClickAnywhere();

    int m_taskId = 0;
    std::string m_itemId;  // the friend

    // The colours of a friend's quilt; no two who come one after the other have the same.
    static int QuiltOf(const std::string& roleId);

private:
    void ShowQuilt();
    void WakeUp(Figure& friendly);
    void DropCap();
};
