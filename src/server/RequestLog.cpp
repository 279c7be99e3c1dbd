/*
 * Gathers what is asked of the server into one record and has a thread write its totals to the
 * log. Note adds to the record under the mutex; WriteEach takes it out whole, leaves an empty one
 * and writes after letting go of the mutex.
 */
#include "server/RequestLog.h"

#include <chrono>
#include <utility>

#include "engine/core/Log.h"

RequestLog::RequestLog(double minute) : m_writer([=, this] { WriteEach(minute); }) {}

RequestLog::~RequestLog() {
    {
        std::lock_guard lock(m_mutex);
        m_ends = true;
    }
    m_news.notify_one();
    m_writer.join();
}

// A minute begins with its first request. Nobody waits for a slow log meanwhile.
void RequestLog::WriteEach(double minute) {
    std::unique_lock lock(m_mutex);
    // Once m_ends is set the loop still goes round while anything is counted, so the last,
    // shortened minute is written too.
    while (!m_ends || m_minute.count > 0) {
        m_news.wait(lock, [this] { return m_ends || m_minute.count > 0; });
        m_news.wait_for(lock, std::chrono::duration<double>(minute), [this] { return m_ends; });
        const Minute past = std::exchange(m_minute, {});
        lock.unlock();
        Write(past);
        lock.lock();
    }
}

void RequestLog::Note(const std::string& path, int player, const std::string& refusal, double seconds) {
    std::lock_guard lock(m_mutex);
    // Later requests needn't wake the writer: its timed wait heeds only m_ends.
    if (++m_minute.count == 1)
        m_news.notify_one();
    if (player != 0)
        m_minute.players.insert(player);
    if (!refusal.empty())
        ++m_minute.refused[path + ": " + refusal];
    if (seconds > m_minute.slowest) {
        m_minute.slowest = seconds;
        m_minute.slowestPath = path;
    }
}

void RequestLog::Write(const Minute& past) {
    // Happens when the end comes while nothing is counted.
    if (past.count == 0)
        return;
    LogInfo("%d requests of %zu players; the slowest took %.0f ms: %s", past.count, past.players.size(), past.slowest * 1000,
            past.slowestPath.c_str());
    for (const auto& [what, times] : past.refused)
        LogInfo("refused %d times: %s", times, what.c_str());
}
