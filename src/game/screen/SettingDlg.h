#pragma once

#include "game/ui/BaseDialog.h"

// The player's name and what they like to hear and read.
class SettingDlg : public BaseDialog {
public:
    void AwakeUI() override;
    void InitUI() override;
    void SetMusic();
    void SetEffect();
    void ClickLanBtn();
    void ClickHeadBtn() { DialogManager::Open("touxiang"); }
    void CopyId();

private:
    void ShowSwitches();
    void End_Value(const std::string& name);
    static std::string GetRandomName();
};

// The ten languages. A choice counts for every text at once, so the scene begins anew.
class ChoseLangue : public BaseDialog {
public:
    void InitUI() override;
    void ClickSetLanguage(int num);
};
