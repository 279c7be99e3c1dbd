#pragma once

#include <functional>

#include "game/ui/BaseDialog.h"

// Tells that the server can't be reached, or refuses the player, and lets them choose: try again, play on without it, or leave.
class NetConnectFaile : public BaseDialog {
public:
    static void Open(bool isRefused, std::function<void()> retry, std::function<void()> offline);

    void ClickRetryBtnEvent() { CloseAction(m_retry); }
    void ClickOfflineBtnEvent() { CloseAction(m_offline); }
    void ClickExitBtnEvent();

private:
    std::function<void()> m_retry, m_offline;
};

// The patience of one display with the server. What failed is tried again by itself, after a longer pause each time;
// when that doesn't help the player is asked.
class Attempts {
public:
    // A new question is asked: nothing has failed yet.
    void Begin();
    void Failed(Object& display, std::function<void()> retry, std::function<void()> offline);
    // The server has answered, and it is no: trying again by itself would change nothing.
    void Refused() {
        m_failures = kOwnTries;
        m_isRefused = true;
    }

private:
    static constexpr int kOwnTries = 3;
    int m_failures = 0;
    double m_began = 0;
    bool m_isRefused = false;  // by the last answer
};
