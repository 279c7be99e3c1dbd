#pragma once

#include <sys/syscall.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <thread>

// A disk that settles nothing while there is one of these, or for some seconds. For one source of a test program: its fsync is everybody's.
struct SlowDisk {
    SlowDisk() { s_settles = false; }
    SlowDisk(const SlowDisk&) = delete;
    ~SlowDisk() { s_settles = true; }
    static inline std::atomic<bool> s_settles = true;
};

extern "C" int fsync(int file) {
    for (int i = 0; i < 5000 && !SlowDisk::s_settles; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return int(syscall(SYS_fsync, file));
}
