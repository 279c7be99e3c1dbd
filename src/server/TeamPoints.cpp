/*
 * Keeps the newest points in a map and lets one thread write them to the members table. Report
 * changes the map and wakes the thread. WriteOn writes a copy without holding the lock, so that
 * reports needn't wait for the disk, and then removes what the file has.
 */
#include "server/TeamPoints.h"

#include <chrono>
#include <exception>
#include <limits>

#include "engine/core/Log.h"
#include "server/Database.h"

TeamPoints::~TeamPoints() {
    {
        std::lock_guard lock(m_mutex);
        m_ends = true;
    }
    m_told.notify_one();
    if (m_writer.joinable())
        m_writer.join();
}

void TeamPoints::Report(int team, int player, int points) {
    std::lock_guard lock(m_mutex);
    // The new number replaces the old one; it isn't added.
    m_points[{team, player}] = points;
    if (!m_writer.joinable())
        m_writer = std::thread([this] { WriteOn(); });
    m_told.notify_one();
}

std::map<int, int> TeamPoints::Of(int team) {
    std::map<int, int> points;
    std::lock_guard lock(m_mutex);
    // Pairs are sorted by team first, so a team's players stand together, from the smallest
    // possible player on.
    for (auto at = m_points.lower_bound({team, std::numeric_limits<int>::min()}); at != m_points.end() && at->first.first == team; ++at)
        points[at->first.second] = at->second;
    return points;
}

void TeamPoints::WriteOn() {
    constexpr std::chrono::seconds kPause(1), kAfterTrouble(60);
    std::unique_lock lock(m_mutex);
    while (true) {
        m_told.wait(lock, [this] { return m_ends || !m_points.empty(); });
        if (m_points.empty())
            return;
        const Points points = m_points;
        lock.unlock();
        const bool isWritten = Write(points);
        lock.lock();
        // What has changed during the writing stays: if 5 was written and 7 has come since, 7
        // waits for the next round.
        if (isWritten)
            std::erase_if(m_points, [&](const auto& one) {
                auto written = points.find(one.first);
                return written != points.end() && written->second == one.second;
            });
        // At the end one failure is enough to give up, or the destructor might wait forever.
        if (m_ends && (m_points.empty() || !isWritten))
            return;
        // New reports don't cut this pause short, only the end does.
        m_told.wait_for(lock, isWritten ? kPause : kAfterTrouble, [this] { return m_ends; });
    }
}

bool TeamPoints::Write(const Points& points) {
    try {
        m_database.Transaction([&] {
            for (const auto& [who, reached] : points)
                Query(m_database, "UPDATE members SET points = ? WHERE team = ? AND user = ?", reached, who.first, who.second).Run();
        });
        return true;
    } catch (const std::exception& error) {
        LogWarn("the teams' points: %s", error.what());
        return false;
    }
}
