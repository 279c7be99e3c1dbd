#pragma once

#include "game/ui/BaseDialog.h"

// Finished tasks of the story: the player claims what they pay together. It can't be closed without.
class TaskCompleteDlg : public BaseDialog {
public:
    void UpdateDlg(std::vector<int> taskIds);
    void ClickBtnEvent();

private:
    std::vector<int> m_taskIds;
    bool isClick = false;
};
