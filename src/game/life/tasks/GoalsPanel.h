#pragma once

#include "game/core/EventManager.h"
#include "game/life/tasks/TaskItem.h"

// A page of the task summary: what the tasks lead to and, below it, a row for each of them. It follows its list while
// it is shown, also into a new day.
class GoalsPanel : public Component {
public:
    void OnShow() override;
    void OnHide() override;

protected:
    virtual EventType News() const = 0;
    virtual Goals::List Shown() const = 0;  // the tasks to show
    virtual void Fill(TaskItem& row, const Rec<Goal>& goal) = 0;
    virtual void ShowProgress() = 0;        // above the rows
    virtual int64_t End() const { return 0; }  // when others come
    void Refill();

private:
    void OnNews(const EventData&);
    void ShowTime();
    Task FillRows(Goals::List tasks);

    Ref<Object> m_rows = Child("list/content");
    TaskRef m_filling;
};
