#pragma once

#include <functional>

#include "game/ui/BaseDialog.h"

// Ways out of a long wait: pay, or give the work up. It takes the price itself; the work's owner does the rest.
class CdDialog : public BaseDialog {
public:
    // Again with every second while it is open.
    void UpdateLeftTime(int leftTime);
    void HideStopBtn();
    void ClickJiaSu();
    void ClickStop();

    std::function<void()> callBackJiaSu;
    std::function<void()> callBackStop;

private:
    int m_leftTime = 0;
};
