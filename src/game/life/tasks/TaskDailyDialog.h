#pragma once

#include "game/life/tasks/GoalsPanel.h"

// Today's tasks, below the seven chests that finished days unlock.
class TaskDailyDialog : public GoalsPanel {
public:
    void OnCreate() override;

protected:
    EventType News() const override { return EventType::UpDateDailyTaskEvent; }
    Goals::List Shown() const override;
    void Fill(TaskItem& row, const Rec<Goal>& goal) override;
    void ShowProgress() override;
    int64_t End() const override;

private:
    void TakeChest(int day, Object* chest);
};
