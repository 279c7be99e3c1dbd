#include "server/Journal.h"

#include <chrono>

#include "engine/core/Log.h"

void Journal::Note(const std::string& path, int player, const std::string& refusal, double seconds) {
    constexpr double kMinute = 60;
    double now = std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    std::lock_guard lock(m_mutex);
    if (now > m_since + kMinute) {
        Write();
        m_since = now;
    }
    ++m_count;
    if (player != 0)
        m_players.insert(player);
    if (!refusal.empty())
        ++m_refused[path + ": " + refusal];
    if (seconds > m_slowest) {
        m_slowest = seconds;
        m_slowestPath = path;
    }
}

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
