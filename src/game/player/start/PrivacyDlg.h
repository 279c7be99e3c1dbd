#pragma once

#include <functional>

#include "engine/core/Object.h"
#include "game/ui/BaseDialog.h"

// Asks a new player whether they may be counted, where the law wants it, before anything is told to the server. They play
// whatever they answer, and the settings ask again whenever they like.
class PrivacyDlg : public BaseDialog {
public:
    // Calls back at once when nobody needs to be asked.
    static void Ask(std::function<void()> answered);

    void InitUI() override;
    void OnClickedPrivacyBtn();
    void OnClickedChooseBtn();
    void OnClickedAgreeBtn();
    // Declining tells what comes of it, and leads back or on.
    void OnClickedQuitBtn() { AgreePanel->SetActive(true); }
    void OnClickedCloseAgreeBtn() { AgreePanel->SetActive(false); }
    void OnClickedCloseBtn();

private:
    std::function<void()> m_answered;
    Ref<Object> AgreeIcon = Child("view/choose/AgreeIcon");
    Ref<Object> MaskTip = Child("view/MaskTip");
    Ref<Object> AgreePanel = Child("view/AgreePanel");
};
