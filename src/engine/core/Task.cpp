/*
 * Runs coroutines in parts, one part at a time. Start puts a shared state into s_tasks and, for a
 * task with an owner, into s_owned, then runs the first part. Each co_await writes into that state
 * when to go on, and Step continues those that are due. Ending a task destroys its coroutine at
 * once, or after its current part, while its entry in s_tasks stays until the end of a Step.
 */
#include "engine/core/Task.h"

#include <unordered_map>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "engine/core/Log.h"

using States = std::vector<std::shared_ptr<TaskState>>;
static States s_tasks;
// The same by owner: objects end in their thousands, most of them without a task.
static std::unordered_map<const Object*, States> s_owned;

Task::~Task() {
    if (m_handle)
        m_handle.destroy();
}

void Task::promise_type::unhandled_exception() { LogThrown("waiting task"); }

Waiting Seconds(float seconds) { return {seconds, nullptr}; }
Waiting NextFrame() { return {0, nullptr}; }
Waiting Until(std::function<bool()> done) { return {0, std::move(done)}; }

void Waiting::await_suspend(Task::Handle handle) {
    TaskState& state = *handle.promise().state;
    state.wakeTime = Clock::Time() + seconds;
    state.wakeFrame = Clock::Frame() + 1;
    state.until = std::move(until);
}

// May be called again: the handle is empty after the first time. A coroutine mustn't be destroyed
// while it runs, so inside a part this only sets the mark, and Continue calls again afterwards.
static void End(TaskState& state) {
    state.stopped = true;
    if (state.inside || !state.handle)
        return;
    // What the coroutine holds may stop tasks in turn: let go of the handle first.
    auto handle = std::exchange(state.handle, {});
    state.until = nullptr;
    handle.destroy();
}

void TaskRef::Stop() {
    if (m_state)
        End(*m_state);
}

void Tasks::Continue(TaskState& state) {
    state.inside = true;
    state.handle.resume();
    state.inside = false;
    // The final suspend keeps a finished coroutine in being, so done() may be asked here and End
    // has to destroy it.
    if (state.stopped || state.handle.done())
        End(state);
}

TaskRef Tasks::Start(Object* owner, Task task, const Component* component) {
    auto state = std::make_shared<TaskState>();
    // Taken out of the Task, whose destructor would otherwise destroy the coroutine when Start
    // returns.
    state->handle = std::exchange(task.m_handle, {});
    state->handle.promise().state = state.get();
    state->owner = owner;
    state->component = component;
    s_tasks.push_back(state);
    if (owner)
        s_owned[owner].push_back(state);
    // Comes after both lists are filled, so that a StopOf during the first part finds this task.
    Continue(*state);
    return TaskRef(state);
}

void Tasks::StopOf(const Object& owner) {
    // The entry leaves the map before the first task ends, so whatever ends in turn can't disturb
    // this loop.
    if (auto owned = s_owned.extract(&owner))
        for (const auto& state : owned.mapped())
            End(*state);
}

void Tasks::StopOf(const Component& component) {
    auto owned = s_owned.find(&component.Owner());
    if (owned == s_owned.end())
        return;
    for (const auto& state : States(owned->second))  // one that ends may stop others
        if (state->component == &component)
            End(*state);
}

static bool Over(const std::shared_ptr<TaskState>& state) { return state->stopped && !state->inside; }

static void Forget(const TaskState& state) {
    auto owned = s_owned.find(state.owner);
    if (owned != s_owned.end() && std::erase_if(owned->second, Over) > 0 && owned->second.empty())
        s_owned.erase(owned);
}

void Tasks::Step() {
    // Tasks started meanwhile wait for the next frame anyway.
    for (size_t i = 0, count = s_tasks.size(); i < count; ++i) {
        // A copy, since a task started by this one may make s_tasks grow and move its elements.
        auto state = s_tasks[i];
        // The small allowance spares a wait a whole extra frame for a rounding error: 0.9999999
        // counts as 1.
        if (state->stopped || state->wakeFrame > Clock::Frame() || state->wakeTime > Clock::Time() + 1e-6)
            continue;
        // Stays true when the condition throws, so the task goes on instead of asking again.
        bool ready = true;
        if (state->until)
            Guard("waiting condition", [&] { ready = state->until(); });
        // The condition may have stopped the task, and then there is no handle left to resume.
        if (ready && !state->stopped)
            Continue(*state);
    }
    std::erase_if(s_tasks, [](const auto& state) {
        if (!Over(state))
            return false;
        Forget(*state);
        return true;
    });
}

int Tasks::Count() {
    int count = 0;
    for (const auto& state : s_tasks)
        count += !state->stopped;
    return count;
}
