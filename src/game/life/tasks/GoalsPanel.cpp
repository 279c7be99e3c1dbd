#include "game/life/tasks/GoalsPanel.h"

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
    if (int64_t end = End())
        Owner().Find("fresh")->Get<Countdown>()->Until(end);
}

void GoalsPanel::OnHide() { EventManager::removeEventListener(News(), {this, &GoalsPanel::OnNews}); }

void GoalsPanel::Refill() {
    m_rows->DestroyChildren();
    Owner().Find("list")->Get<ScrollView>()->SetOffset(0);
    m_filling.Stop();
    m_filling = Start(FillRows(Shown()));
}

// A row a frame, while the dialog is on its way in
Task GoalsPanel::FillRows(Goals::List tasks) {
    for (const auto& goal : tasks) {
        Fill(*Layouts::Create("TaskItem", m_rows)->Get<TaskItem>(), goal);
        co_await NextFrame();
    }
}

// Rows stay where they are while their tasks do; a new day or week brings others.
void GoalsPanel::OnNews(const EventData&) {
    Goals::List tasks = Shown();
    bool same = std::ranges::all_of(m_rows->Children(), [&](Object* row) {
        return std::ranges::count(tasks, row->Get<TaskItem>()->Info());
    });
    if (!same || (!m_filling.Running() && int(tasks.size()) != m_rows->ChildCount())) {
        Refill();
        ShowTime();
    }
    ShowProgress();
}
