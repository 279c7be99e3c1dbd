#pragma once

#include "game/ui/BaseDialog.h"

// Tells where energy comes from and what it is for, and leads the player there.
class NengliangShow : public BaseDialog {
public:
    void InitUI() override;
    void ClickBtnOne();    // something to harvest
    void ClickBtnTwo();    // orders
    void ClickBtnThree();  // orbs to merge
    void ClickBtnFour();   // land to open
};
