/*
 * Counts requests and logs the sums from a thread of its own, so that no request waits for its own
 * line. Note adds to the sums under the mutex and wakes the thread with the first request; the
 * thread lets the minute pass, writes and starts again from zero. The destructor cuts that minute
 * short and joins, and what was counted until then is still written.
 */
#include "server/Journal.h"

#include <chrono>

#include "engine/core/Log.h"

Journal::Journal(double minute) : m_writer([=, this] { WriteEach(minute); }) {}

Journal::~Journal() {
    {
        std::lock_guard lock(m_mutex);
        m_ends = true;
    }
    m_news.notify_one();
    m_writer.join();
}

// A minute begins with its first request.
void Journal::WriteEach(double minute) {
    std::unique_lock lock(m_mutex);
    do {
        m_news.wait(lock, [this] { return m_ends || m_count > 0; });
        m_news.wait_for(lock, std::chrono::duration<double>(minute), [this] { return m_ends; });
        Write();
    } while (!m_ends);
}

void Journal::Note(const std::string& path, int player, const std::string& refusal, double seconds) {
    std::lock_guard lock(m_mutex);
    if (++m_count == 1)
        m_news.notify_one();
    if (player != 0)
        m_players.insert(player);
    if (!refusal.empty())
        ++m_refused[path + ": " + refusal];
    if (seconds > m_slowest) {
        m_slowest = seconds;
        m_slowestPath = path;
    }
}

// Expects m_mutex to be held, as it is in WriteEach: it reads the sums and clears them in one go,
// so no request falls between.
void Journal::Write() {
    if (m_count == 0)
        return;
    LogInfo("%d requests of %zu players; the slowest took %.0f ms: %s", m_count, m_players.size(), m_slowest * 1000,
            m_slowestPath.c_str());
    for (const auto& [what, times] : m_refused)
        LogInfo("refused %d times: %s", times, what.c_str());
    m_count = 0;
    m_slowest = 0;
    m_players.clear();
    m_refused.clear();
}
