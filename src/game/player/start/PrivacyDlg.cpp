/*
 * Holds the caller's callback while the player decides: agreeing needs the tick and closing
 * records a refusal, but both hand the callback to CloseAction.
 */
#include "game/player/start/PrivacyDlg.h"

#include "engine/anim/Tween.h"
#include "engine/app/App.h"
#include "game/net/AdManager.h"
#include "game/net/Platfrom.h"
#include "game/ui/DialogManager.h"

COMPONENT(PrivacyDlg, BaseDialog, OnClickedPrivacyBtn, OnClickedChooseBtn, OnClickedAgreeBtn, OnClickedQuitBtn,
          OnClickedCloseAgreeBtn, OnClickedCloseBtn);

void PrivacyDlg::Ask(std::function<void()> answered) {
    if (!AdManager::AsksConsent())
        return answered();
    DialogManager::Open<PrivacyDlg>("PrivacyDlg")->m_answered = std::move(answered);
}

void PrivacyDlg::InitUI() {
    // Without a web host there is no page to open, so the button goes.
    Owner().Find("view/privacyBtn")->SetActive(!Platfrom::Instance().webHost.empty());
    AgreeIcon->SetActive(AdManager::MayCount());
}

void PrivacyDlg::OnClickedPrivacyBtn() { App::OpenLink(Platfrom::Instance().PageAt("v1/index/privacyPolicy")); }

void PrivacyDlg::OnClickedChooseBtn() {
    MaskTip->SetActive(false);
    AgreeIcon->SetActive(!AgreeIcon->Active());
}

void PrivacyDlg::OnClickedAgreeBtn() {
    // Without the tick nothing is recorded and the dialog stays open. The hint and the tick's row
    // shake, and a shake still running is ended first, so that quick taps don't pile up.
    if (!AgreeIcon->Active()) {
        MaskTip->SetActive(true);
        for (Object* moves : {MaskTip.Get(), AgreeIcon->Parent()}) {
            Tweens::Kill(moves, true);
            Shake(moves, {0, 6}, 3, 0.6f);
        }
        return;
    }
    AdManager::AgreeAgreement();
    CloseAction(m_answered);
}

void PrivacyDlg::OnClickedCloseBtn() {
    AdManager::CancelAgreement();
    CloseAction(m_answered);
}
