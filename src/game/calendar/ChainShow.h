#pragma once

#include "game/ui/BaseDialog.h"

// A family has been merged to its last item, and shows how it has got there. In the template "chainshow".
class ChainShow : public BaseDialog {
public:
    void InitUI() override { RePlayAction(); }
    void RePlayAction();

    int first = 0, last = 0;  // its items

private:
    Task PlayAction();

    TaskRef m_playing;
};
