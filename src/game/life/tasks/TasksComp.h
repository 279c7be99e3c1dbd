#pragma once

#include "engine/core/Component.h"

// Tells for a moment that a small task is done, and goes off to the button behind which its reward waits.
class TasksComp : public Component {
public:
    // Tells it as soon as no dialog covers the map. A second one has room below the first.
    static Task Praise(int desc, std::string icon);

    void OnShow() override { Start(ComeAndGo()); }
    void UpdateDlg(int desc, const std::string& icon);

private:
    Task ComeAndGo();
};
