#pragma once

#include "game/ui/BaseDialog.h"

// A finished task of the story: the player claims what it pays. It can't be closed without.
class TaskCompleteDlg : public BaseDialog {
public:
    void UpdateDlg(int taskId);
    void ClickBtnEvent();

private:
    int m_taskId = 0;
    bool isClick = false;
};
