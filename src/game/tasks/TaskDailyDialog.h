#pragma once

#include "game/tasks/GoalsPanel.h"

// Today's tasks, below the seven chests that finished days unlock.
class TaskDailyDialog : public GoalsPanel {
public:
    // Hands over a chest that waits, and tells of any other what is in it.
    void ClickGetReward(int day);

protected:
    EventType News() const override { return EventType::UpDateDailyTaskEvent; }
    Goals::List Shown() const override;
    void Fill(TaskItem& row, const Rec<Goal>& goal) override;
    void ShowProgress() override;
    int SecondsLeft() const override;
};
