#pragma once

#include <functional>

#include "game/ui/BaseDialog.h"

// A finished main task: the player claims what it pays. It can't be closed without.
class TaskCompleteDlg : public BaseDialog {
public:
    void UpdateDlg(int taskId);
    void ClickBtnEvent();

    std::function<void(int taskId)> closeCallBack;

private:
    int m_taskId = 0;
    bool isClick = false;
};
