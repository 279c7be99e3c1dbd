#pragma once

#include <chrono>
#include <future>
#include <type_traits>
#include <utility>

#include "engine/core/Task.h"

// How many tasks wait for a thread
class BesideFrames {
public:
    static int Count() { return s_count; }

protected:
    static inline int s_count = 0;
};

// Work that no frame has time for runs on a thread of its own, and its task goes on with what comes of it:
//     Beside packing(Pack, text);
//     const std::string packed = co_await packing;
// It works on copies. Who ends the task waits for the thread. It has a name, because some compilers end twice what is written
// behind co_await.
template <class Work, class... Arguments>
class Beside : BesideFrames {
public:
    explicit Beside(Work work, Arguments... arguments)
        : m_result(std::async(std::launch::async, std::move(work), std::move(arguments)...)) {
        ++s_count;
    }
    ~Beside() { s_count -= m_result.valid(); }
    Beside(const Beside&) = delete;
    Beside& operator=(const Beside&) = delete;

    bool await_ready() const { return false; }
    void await_suspend(Task::Handle handle) {
        Until([this] { return m_result.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }).await_suspend(handle);
    }
    auto await_resume() {
        --s_count;
        return m_result.get();
    }

private:
    std::future<std::invoke_result_t<Work, Arguments...>> m_result;
};
