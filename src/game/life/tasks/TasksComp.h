#pragma once

#include "engine/core/Component.h"

// Tells for a moment that a small task is done, and goes off to the button behind which its reward waits.
class TasksComp : public Component {
public:
    void OnShow() override { Start(ComeAndGo()); }
    void UpdateDlg(int desc, const std::string& icon);

private:
    Task ComeAndGo();
};
