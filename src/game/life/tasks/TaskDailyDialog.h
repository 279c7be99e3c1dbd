/*
 * Gives the goals panel its daily content: the model, the order of the tasks, how a row is filled
 * and when the day ends, with the chest track as its only own field.
 */
#pragma once

#include "game/life/tasks/GoalsPanel.h"

// Today's tasks, below the seven chests that finished days unlock.
class TaskDailyDialog : public GoalsPanel {
public:
    void OnCreate() override;

protected:
    EventType News() const override { return EventType::UpDateDailyTaskEvent; }
    const Goals& All() const override;
    Goals::List Shown() const override;
    void Fill(TaskItem& row, const Rec<Goal>& goal) override;
    void ShowProgress() override;
    int64_t End() const override;
    TallTale::Kind Tale() const override { return TallTale::Day; }

private:
    Ref<RewardTrack> m_chests = Child("gifts");
};
