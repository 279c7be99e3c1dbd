#pragma once

#include <functional>

#include "game/ui/BaseDialog.h"

// A pause in a picture game: music and sounds, the same picture from its start, or back to the others.
class FindFaultSetPanel : public BaseDialog {
public:
    static FindFaultSetPanel* Open(int type, int chapter, int level, std::function<void()> clickResetBack);

    void InitUI() override { ShowSwitches(); }
    void SetMusic();
    void SetEffect();
    void ClickReset();
    void ClickBack();

private:
    void ShowSwitches();
    void StartOver();

    int type = 0, chapter = 0, level = 0;
    std::function<void()> clickResetBack;
};
