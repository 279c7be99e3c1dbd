/*
 * Counts, orders and pays the tasks of a list whose rows, action numbers and saving come from a
 * derived class. Count turns a task from Running to Done once enough has been done; Claim or
 * TakeRest turns it from Done to Claimed. What changes in Count and Claim goes out through
 * Announce.
 */
#include "game/life/tasks/Goals.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/ui/Rewards.h"

Goals::List Goals::InOrder() const {
    List tasks = Tasks();
    // Sorts by the numeric values of the states, so renumbering them changes what the player sees
    // first; equal ones keep their order.
    std::ranges::stable_sort(tasks, {}, &Goal::isReward);
    return tasks;
}

int Goals::CountOf(Goal::State state) const {
    List tasks = Tasks();
    return int(std::ranges::count(tasks, state, [](const auto& goal) { return goal->isReward; }));
}

int Goals::GetCompleteNum() const { return GetTotalTaskNum() - CountOf(Goal::Running); }

bool Goals::AskFor(int action) const {
    return std::ranges::any_of(Tasks(), [=, this](const auto& goal) { return goal->isReward == Goal::Running && ActionOf(*goal) == action; });
}

bool Goals::HasRewardFor(int text) const {
    return std::ranges::any_of(Tasks(), [=, this](const auto& goal) { return goal->isReward == Goal::Done && TextOf(*goal) == text; });
}

void Goals::Count(int action, int num) {
    constexpr int kMost = 1'000'000'000;  // a damaged save may have more
    if (!Open())
        return;
    bool counted = false;
    for (const auto& goal : Tasks()) {
        if (ActionOf(*goal) != action)
            continue;
        counted = true;
        // Cut before adding, so that a huge saved number can't overflow. Counting goes on past the
        // goal: 4 of 5 plus 3 gives 7.
        goal->completeNum = std::min(goal->completeNum, kMost) + num;
        if (goal->isReward != Goal::Running || goal->completeNum < goal->needNum)
            continue;
        goal->isReward = Goal::Done;
        EventManager::dispatchEvent(EventType::TASKCOMPLETETASK, std::pair(TextOf(*goal), goal->icon));
    }
    if (counted)
        Announce();
}

// Changed runs first so that what it unlocks is saved too, and listeners come last to read the
// final state.
void Goals::Announce() {
    Changed();
    Save();
    EventManager::dispatchEvent(m_news);
}

// "1980,3" gives three of item 1980.
ItemReawrdInfo Goals::RewardOf(const Goal& goal) {
    auto parts = Split(goal.rewards, ',');
    return {ToInt(parts[0]), ToInt(parts.back())};
}

bool Goals::Claim(Goal& goal, Vec3 from) {
    if (goal.isReward != Goal::Done)
        return false;
    // Marked before anything is paid, so a repeated call meanwhile gets false.
    goal.isReward = Goal::Claimed;
    Save();
    std::vector<ItemReawrdInfo> reward{RewardOf(goal)};
    Rewards::Grant(reward);
    Rewards::Fly(reward, from);
    Claimed(goal);
    Announce();
    return true;
}

// Neither pays nor saves; the caller must do both, or the rewards are lost.
std::vector<ItemReawrdInfo> Goals::TakeRest() {
    std::vector<ItemReawrdInfo> rest;
    for (const auto& goal : Tasks()) {
        if (goal->isReward != Goal::Done)
            continue;
        goal->isReward = Goal::Claimed;
        rest.push_back(RewardOf(*goal));
        Claimed(*goal);
    }
    return rest;
}

bool Goals::CanBeDone(const Goal& goal) const {
    auto places = Places().find(ActionOf(goal));
    return places != Places().end() && places->second.Suffice(NeededAtOnce(goal));
}

bool Goals::Lead(const Goal& goal) const {
    auto places = Places().find(ActionOf(goal));
    return places != Places().end() && places->second.Lead();
}
