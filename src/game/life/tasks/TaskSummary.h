#pragma once

#include "game/core/EventManager.h"
#include "game/ui/BaseDialog.h"

// The small tasks in one place: a tab each for those of the day, of the week and of the first levels. New players have
// only the last.
class TaskSummary : public BaseDialog {
public:
    void OnShow() override;
    void OnHide() override;
    void AwakeUI() override;
    void InitUI() override;
    void OnValueChanged(int tab);
    void ClickHelp();

    bool isDailyGuid = false;  // opened where the player is shown the tasks of the day

private:
    enum Tab { Daily, Weekly, Newbie };
    void UpdateRed();
    void OnNews(const EventData&) { UpdateRed(); }
    Tab TabToBegin() const;

    int m_tab = Newbie;
};
