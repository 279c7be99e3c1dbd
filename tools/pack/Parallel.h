#pragma once

#include <atomic>
#include <cstddef>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

// Does work(0) to work(count - 1) on eight threads and waits for all. The first exception is thrown on.
template <class Work>
void InParallel(size_t count, const Work& work) {
    std::atomic<size_t> next = 0;
    std::exception_ptr fault;
    std::mutex faultLock;
    auto run = [&] {
        for (size_t i; (i = next++) < count;) {
            try {
                work(i);
            } catch (...) {
                std::lock_guard lock(faultLock);
                if (!fault) fault = std::current_exception();
            }
        }
    };
    {
        std::vector<std::jthread> threads;
        for (int i = 0; i < 8; i++) threads.emplace_back(run);
    }
    if (fault) std::rethrow_exception(fault);
}
