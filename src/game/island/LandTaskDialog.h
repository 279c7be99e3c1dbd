#pragma once

#include "game/ui/BaseDialog.h"

// A main task of an island: what it asks for, what it gives, and the way there.
class LandTaskDialog : public BaseDialog {
public:
    static void OpenFor(int taskId);
    void InitUI() override;
    void ClickSearchBtn();

    int taskId = 0;

private:
    void InitDesc();
    Object* Target() const;
};
