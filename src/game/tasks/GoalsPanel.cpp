/*
 * Fills a list with one row for each goal and keeps it current while shown; the derived panel says
 * which event, goals and progress apply. News rebuilds the list only when its tasks have changed,
 * because Refill throws the rows away and scrolls back.
 */
#include "game/tasks/GoalsPanel.h"

#include <algorithm>

#include "engine/assets/Layouts.h"
#include "engine/widgets/ScrollView.h"
#include "game/ui/Countdown.h"

void GoalsPanel::OnShow() {
    EventManager::addEventListener(News(), {this, &GoalsPanel::OnNews});
    Refill();
    ShowProgress();
    ShowTime();
}

void GoalsPanel::ShowTime() {
    // With an end of 0 the countdown is left as it is.
    if (int64_t end = End())
        Owner().Find("fresh")->Get<Countdown>()->Until(end);
}

void GoalsPanel::OnHide() { EventManager::removeEventListener(News(), {this, &GoalsPanel::OnNews}); }

void GoalsPanel::Refill() {
    m_rows->DestroyChildren();
    for (const auto& goal : Shown())
        Fill(*Layouts::Create("TaskItem", m_rows)->Get<TaskItem>(), goal);
    Owner().Find("list")->Get<ScrollView>()->SetOffset(0);
}

// Rows stay where they are while their tasks do; a new day or week brings others.
void GoalsPanel::OnNews(const EventData&) {
    Goals::List tasks = Shown();
    bool same = std::ranges::all_of(m_rows->Children(), [&](Object* row) {
        return std::ranges::count(tasks, row->Get<TaskItem>()->Info());
    });
    // The size is compared too: when a task is added, every old row is still found.
    if (!same || int(tasks.size()) != m_rows->ChildCount()) {
        Refill();
        ShowTime();
    }
    ShowProgress();
}
