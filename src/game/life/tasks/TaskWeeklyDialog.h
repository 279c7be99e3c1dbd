#pragma once

#include "game/life/tasks/GoalsPanel.h"

// The week's tasks, below a bar on which their points open five gifts. Gifts come by themselves.
class TaskWeeklyDialog : public GoalsPanel {
public:
    void OnCreate() override;
    void OnShow() override;

protected:
    EventType News() const override { return EventType::UpDateWeeklyTaskEvent; }
    const Goals& All() const override;
    Goals::List Shown() const override;
    void Fill(TaskItem& row, const Rec<Goal>& goal) override;
    void ShowProgress() override;
    void Claimed(const TaskItem& row) override;
    int64_t End() const override;
    TallTale::Kind Tale() const override { return TallTale::Week; }

private:
    Task WaitForPanel();

    Ref<RewardTrack> m_gifts = Child("gifts");
    bool m_arrived = false;
};
