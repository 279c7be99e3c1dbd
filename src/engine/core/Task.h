#pragma once

#include <coroutine>
#include <functional>
#include <memory>
#include <utility>

#include "engine/core/Ref.h"

class Component;
class Object;

// A piece of work that waits between its parts, written as a coroutine:
//     Task Blink() { for (;;) { Toggle(); co_await Seconds(0.5f); } }
// It runs at once up to its first wait. Pass arguments by value: they live as long as the task.
class Task {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Task(Task&& other) noexcept : m_handle(std::exchange(other.m_handle, {})) {}
    ~Task();

private:
    friend class Tasks;
    explicit Task(Handle handle) : m_handle(handle) {}

    Handle m_handle;
};

// The state that a running task shares with its handles.
struct TaskState {
    Task::Handle handle;
    Object* owner = nullptr;
    const Component* component = nullptr;  // whose work it is, when it is one's
    double wakeTime = 0;
    long wakeFrame = 0;
    std::function<bool()> until;
    bool stopped = false;
    bool inside = false;  // its part is running now
};

// Tells whether a task still runs, and stops it. A task that stops itself finishes its current part.
class TaskRef {
public:
    TaskRef() = default;
    // A copied component has no tasks yet.
    TaskRef(const TaskRef& other) : m_state(CopyingTree::Now() ? nullptr : other.m_state) {}
    TaskRef& operator=(const TaskRef& other) = default;
    bool Running() const { return m_state && !m_state->stopped; }
    void Stop();

private:
    friend class Tasks;
    explicit TaskRef(std::shared_ptr<TaskState> state) : m_state(std::move(state)) {}

    std::shared_ptr<TaskState> m_state;
};

struct Waiting {
    bool await_ready() const { return false; }
    void await_suspend(Task::Handle handle);
    void await_resume() const {}

    float seconds = 0;
    std::function<bool()> until;
};

// Waits in a task. Even the shortest wait ends no earlier than the next frame.
Waiting Seconds(float seconds);
Waiting NextFrame();
// Asks once a frame.
Waiting Until(std::function<bool()> done);

struct Task::promise_type {
    TaskState* state = nullptr;

    Task get_return_object() { return Task(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception();
};

// All tasks that wait, in the order in which they were started.
class Tasks {
public:
    static TaskRef Start(Object* owner, Task task, const Component* component = nullptr);
    static void StopOf(const Object& owner);
    static void StopOf(const Component& component);
    // Continues every task whose wait is over.
    static void Step();
    static int Count();

private:
    static void Continue(TaskState& state);
};
