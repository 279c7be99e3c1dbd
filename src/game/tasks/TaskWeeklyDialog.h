#pragma once

#include "game/tasks/GoalsPanel.h"

// The week's tasks, below a bar on which their points open five gifts. Gifts come by themselves.
class TaskWeeklyDialog : public GoalsPanel {
public:
    void OnShow() override;
    void ClickDescPage(int gift);

protected:
    EventType News() const override { return EventType::UpDateWeeklyTaskEvent; }
    Goals::List Shown() const override;
    void Fill(TaskItem& row, const Rec<Goal>& goal) override;
    void ShowProgress() override;
    int SecondsLeft() const override;

private:
    Task WaitForPanel();
    void TakeGifts();

    bool m_arrived = false;
};
