#pragma once

#include "game/core/EventManager.h"
#include "game/life/tasks/TallTale.h"
#include "game/life/tasks/TaskItem.h"
#include "game/ui/Countdown.h"
#include "game/ui/RewardTrack.h"

// A page of the task summary: what the tasks lead to and, below it, a row for each of them. It follows its list while
// it is shown, also into a new day.
class GoalsPanel : public Component {
public:
    void OnShow() override;
    void OnHide() override;

    float high = 92, low = 54, gap = 11;  // its rows, those of claimed tasks, and between them
    Ref<Countdown> time;                  // until others come
    Ref<TallTale> tale;

protected:
    virtual EventType News() const = 0;
    virtual const Goals& All() const = 0;
    virtual Goals::List Shown() const = 0;  // the tasks to show
    virtual void Fill(TaskItem& row, const Rec<Goal>& goal) = 0;
    virtual void ShowProgress() = 0;        // above the rows
    virtual int64_t End() const { return 0; }  // when others come
    virtual TallTale::Kind Tale() const = 0;
    void Refill();
    virtual void Claimed(const TaskItem& row);
    // Gifts on a bar along which a paw hops; it stops beside their numbers, not on them.
    static void Dress(Object& gift, RewardCell::State state, bool next);
    void HopTo(RewardTrack& gifts, float steps);

private:
    void OnNews(const EventData&);
    void ShowTime();
    void ShowAll();
    Task FillRows(Goals::List tasks);
    void Stretch();
    float HeightOf(const Goal& goal) const;

    Ref<Object> m_list = Child("list"), m_rows = Child("list/content");
    float m_drawn = m_list->Size().y;  // how high the list is on a screen of the usual height
    float m_paw = 0;
    TaskRef m_filling;
};
