#pragma once

#include "game/ui/BaseDialog.h"

// Asks before something is refreshed for a price. Whoever opens it takes the price and does the rest.
class FreshConfigDlg : public BaseDialog {
public:
    void InitConfigUI(int money, int moneytype, int titleid, int descid, std::function<void()> callback);
    void ClickFreshBtn();

private:
    std::function<void()> m_callback;
};
