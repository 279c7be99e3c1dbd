#pragma once

#include "game/ui/BaseDialog.h"

// Sells forks: one for a video now and then, two packs for gems, and the way back to where stamina brings them.
class FoodGetChazi : public BaseDialog {
public:
    void InitUI() override;
    void ClickVideo();
    void ClickGo();

    Ref<BaseDialog> table;  // the one that has opened it

private:
    void Show();
    void ShowPack(bool large);
    Task LeaveWithTheRun();
};
