#pragma once

#include "game/ui/BaseDialog.h"

// Asks before something is refreshed for a price. Whoever opens it takes the price and does the rest. What comes for nothing
// before long isn't sold.
class FreshConfigDlg : public BaseDialog {
public:
    void InitConfigUI(int money, int moneytype, int titleid, int descid, std::function<void()> callback);
    void ClickFreshBtn();
    static bool ComesSoon(int64_t when);

private:
    std::function<void()> m_callback;
};
