#pragma once

#include "engine/core/Component.h"
#include "game/core/EventManager.h"

// Leads to the small tasks: how many of the day are done, and whether something new or a reward waits.
class DailyTaskBtn : public Component {
public:
    static constexpr int guide = 5;  // the popup

    void OnShow() override;
    void OnHide() override;
    void UpdateView();
    void OpenDailyTaskDlg();

private:
    void OnNews(const EventData&) { UpdateView(); }
};
