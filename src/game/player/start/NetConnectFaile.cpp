/*
 * Decides what follows a failed question to the server: a quiet retry after a pause, or the dialog
 * that hands the choice to the player. The count of failures goes on until Begin is called, so
 * once the dialog has been shown, another failure brings it back at once.
 */
#include "game/player/start/NetConnectFaile.h"

#include <algorithm>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/data/Store.h"
#include "game/core/Texts.h"
#include "game/ui/DialogManager.h"

COMPONENT(NetConnectFaile, BaseDialog, ClickRetryBtnEvent, ClickOfflineBtnEvent, ClickExitBtnEvent);

void NetConnectFaile::Open(bool isRefused, std::function<void()> retry, std::function<void()> offline) {
    constexpr int kDiskIsFull = 150350, kRefused = 90006, kNotYourLine = 90007;
    auto dialog = DialogManager::Open<NetConnectFaile>("NetConnectFaile");
    auto say = [&](int title, int text) {
        dialog->At<Label>("view/caitiao/title").SetText(Texts::Of(title));
        dialog->At<Label>("view/desc").SetText(Texts::Of(text));
    };
    // A failing disk is named before a refusal; when neither holds, the dialog keeps the words of
    // its layout.
    if (Store::Failing())  // so does the server that works on this device
        say(kDiskIsFull, Texts::storageIsFull);
    else if (isRefused)
        say(kRefused, kNotYourLine);
    dialog->m_retry = std::move(retry);
    dialog->m_offline = std::move(offline);
}

void NetConnectFaile::ClickExitBtnEvent() { App::Quit(); }

void Attempts::Begin() {
    m_failures = 0;
    m_began = Clock::Time();
}

void Attempts::Failed(Object& display, std::function<void()> retry, std::function<void()> offline) {
    constexpr double kPatience = 10;   // seconds before the player is asked, however few tries there were
    constexpr float kLongestPause = 8;
    // The count is read before it rises: failures one to three pause 0.5, 1 and 2 seconds, and the
    // fourth asks, or an earlier one once 10 seconds have passed.
    float pause = std::min(kLongestPause, 0.5f * float(1 << std::min(m_failures, 5)));
    const bool isRefused = std::exchange(m_isRefused, false);
    bool asks = ++m_failures > kOwnTries || Clock::Time() - m_began > kPatience;
    if (!asks) {
        After(&display, pause, std::move(retry));
        return;
    }
    // The first "try again" is taken at once, each later one after a moment more.
    float wait = std::clamp(float(m_failures - kOwnTries - 1), 0.f, kLongestPause);
    // The fourth failure gives a wait of 0 seconds, the fifth 1, the twelfth and later ones 8.
    auto again = [display = Ref<Object>(&display), wait, retry] { After(display, wait, retry); };
    NetConnectFaile::Open(isRefused, std::move(again), std::move(offline));
}
