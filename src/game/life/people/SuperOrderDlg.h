#pragma once

#include <string>

#include "game/ui/BaseDialog.h"

// The king's table: the player chooses a material of the bag and delivers it.
class SuperOrderDlg : public BaseDialog {
public:
    void InitUI() override;
    void ChoseOne(const std::string& id);
    void ClickZhizuoBtn();

private:
    void InitPanel();
    void ShowChosen();
    void FlyItems();

    std::string chosedId;
};
