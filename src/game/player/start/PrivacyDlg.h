#pragma once

#include <functional>

#include "engine/core/Object.h"
#include "game/ui/BaseDialog.h"

// Asks a new player for their consent where the law wants it, before anything is told to the server. Without it the
// game ends again.
class PrivacyDlg : public BaseDialog {
public:
    // Calls back at once when nobody needs to be asked.
    static void Ask(std::function<void()> agreed);

    void InitUI() override;
    void OnClickedPrivacyBtn();
    void OnClickedChooseBtn();
    void OnClickedAgreeBtn();
    // Declining asks once more.
    void OnClickedQuitBtn() { AgreePanel->SetActive(true); }
    void OnClickedCloseAgreeBtn() { AgreePanel->SetActive(false); }
    void OnClickedCloseBtn();

private:
    std::function<void()> m_agreed;
    Ref<Object> AgreeIcon = Child("view/choose/AgreeIcon");
    Ref<Object> MaskTip = Child("view/MaskTip");
    Ref<Object> AgreePanel = Child("view/AgreePanel");
};
