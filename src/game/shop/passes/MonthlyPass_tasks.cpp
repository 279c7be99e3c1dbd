// Today's tasks: three with stars, the daily list, and merges in place of the first that is done.
#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/core/Tables.h"
#include "game/shop/passes/MonthlyPass.h"

static KeyedTable s_tasks("monthlyTasks", &MonthlyTask::taskid, "acitivtyExcel");

constexpr int kDailyList = 60, kMerges = 70;

int MonthlyTask::Needed(int star) const { return ToInt(EntryAt(Split(needcost, ','), star)); }
int MonthlyTask::Points(int star) const { return ToInt(EntryAt(Split(rewardscore, ','), star)); }

Rec<MonthlyTask> MonthlyPass::TaskOf(int id) { return s_tasks.Find(id); }

// Those that yesterday didn't have come first.
static std::vector<int> DrawStars(const std::vector<Rec<MonthlyPassTaskState>>& yesterday) {
    constexpr size_t kADay = 3;
    std::vector<int> drawn, others;
    for (int id : {10, 20, 30, 40, 50}) {
        bool known = std::ranges::any_of(yesterday, [=](const auto& task) { return task->id == id; });
        (known ? others : drawn).push_back(id);
    }
    // If yesterday had 10, 20 and 30, drawn holds 40 and 50, and one of the three is picked by
    // chance. The others can't run out, since both lists together hold five.
    while (drawn.size() < kADay) {
        auto at = others.begin() + Random::Range(0, int(others.size()));
        drawn.push_back(*at);
        others.erase(at);
    }
    // Without a yesterday all five are drawn, and the cut leaves 10, 20 and 30.
    drawn.resize(kADay);
    return drawn;
}

void MonthlyPass::DrawTasks() {
    if (!Run())
        return;
    MonthlyPassInfo& run = *state->monthlyPassInfo;
    // This list holds the level itself, while StaminaWaits asks for kStaminaLevel - 1. A gift that
    // stayed in it would count as taken today, too.
    std::erase(run.payviprewardStates, kStaminaLevel);
    std::vector<int> ids = DrawStars(run.monthlyPassTaskStates);
    ids.push_back(kDailyList);
    run.monthlyPassTaskStates.clear();
    for (int id : ids)
        run.monthlyPassTaskStates.push_back(std::make_shared<MonthlyPassTaskState>(MonthlyPassTaskState{.id = id}));
    SaveTrack();
}

// True when it has won a star.
bool MonthlyPass::Count(MonthlyPassTaskState& task, const MonthlyTask& row, int count) {
    task.completeNum += count;
    int before = task.completstar, stars = int(Split(row.needcost, ',').size());
    // A star doesn't use up the total: with thresholds 10,20,30, going from 5 to 25 wins two stars
    // at once. Tasks without stars begin at the first threshold each time, whatever completstar
    // says.
    for (int star = row.HasStars() ? before : 0; star < stars && row.Needed(star) <= task.completeNum; ++star) {
        ++task.completstar;
        AddPoints(row.Points(star));
    }
    if (task.completstar == before)
        return false;
    // Merges start again from nothing and never become complete, so they can be won repeatedly.
    // What went beyond the threshold is dropped.
    if (row.type == MonthlyTask::Merges)
        task.completeNum = 0;
    task.iscomplete = row.type == MonthlyTask::DailyList || (row.HasStars() && task.completstar >= stars);
    return true;
}

void MonthlyPass::Count(int type, int count) {
    if (!Run())
        return;
    // A copy of the list, but it points to the same tasks: filtering leaves the saved list whole,
    // and the counts still arrive there.
    auto tasks = state->monthlyPassInfo->monthlyPassTaskStates;
    std::erase_if(tasks, [=](const auto& task) { return task->iscomplete || TaskOf(task->id)->type != type; });
    if (tasks.empty())
        return;
    for (const auto& task : tasks)
        if (Count(*task, *TaskOf(task->id), count))
            EventManager::dispatchEvent(EventType::COMPLETEMONTHLYPASSTASKEVENT, task);
    ReplaceDone();
    state.Save();
}

void MonthlyPass::ReplaceDone() {
    auto& tasks = state->monthlyPassInfo->monthlyPassTaskStates;
    auto done = std::ranges::find_if(tasks, [](const auto& task) { return task->iscomplete; });
    bool merges = std::ranges::any_of(tasks, [](const auto& task) { return task->id == kMerges; });
    // Once merges are in, tasks done later stay in the list as complete until the next draw.
    if (done == tasks.end() || merges)
        return;
    tasks.erase(done);
    tasks.push_back(std::make_shared<MonthlyPassTaskState>(MonthlyPassTaskState{.id = kMerges}));
}
