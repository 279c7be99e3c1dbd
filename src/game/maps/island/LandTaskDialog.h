#pragma once

#include "game/ui/BaseDialog.h"

// A main task of an island: what it asks for, what it gives, and the way there.
class LandTaskDialog : public BaseDialog {
public:
    static void OpenFor(int taskId);
    // To what the newest task is about, or to the best that the player has of what leads there. Without a task, to the statue's next
    // piece, and then to something that brings stars; false if there is nothing left to do.
    static bool LeadOn();
    void InitUI() override;
    void ClickSearchBtn();

    int taskId = 0;

private:
    void InitDesc();
};
