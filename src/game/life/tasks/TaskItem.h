#pragma once

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Signal.h"
#include "game/life/tasks/Goals.h"

// A small task in a list: what it asks for, how far it has come, what it pays, and the button that claims it or leads
// to where it goes on. One that has been claimed is only a line with a tick.
class TaskItem : public Component {
public:
    void UpdateItemInfo(Goals& goals, const Rec<Goal>& goal, int hint = 0, int points = 0);
    void ClickComplete();
    void ClickGoToFind();
    const Rec<Goal>& Info() const { return m_goal; }
    void UpdateItem();

    Signal<TaskItem&> claimed;

private:
    Goals* m_goals = nullptr;
    Rec<Goal> m_goal;
};
