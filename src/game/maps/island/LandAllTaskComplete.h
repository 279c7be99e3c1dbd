#pragma once

#include "game/ui/BaseDialog.h"

// All main tasks of an island are done: eight of its things come by, one after another.
class LandAllTaskComplete : public BaseDialog {
public:
    static Object* Open();
    void InitUI() override { PlayAction(); }
    void RePlayAction();

private:
    void PlayAction();

    int m_index = 0;
};
