#pragma once

#include <condition_variable>
#include <map>
#include <mutex>
#include <thread>
#include <utility>

class Database;

// What players have gathered for their teams. It changes with every merge of an evening, so it is kept here and written
// together, once a second. What a crash loses comes with the player's next report.
class TeamPoints {
public:
    explicit TeamPoints(Database& database) : m_database(database) {}
    // Writes the rest.
    ~TeamPoints();
    void Report(int team, int player, int points);
    // By player: what the file may not have yet. It has the others' when this returns.
    std::map<int, int> Of(int team);

private:
    using Points = std::map<std::pair<int, int>, int>;  // by team and player
    void WriteOn();
    bool Write(const Points& points);

    Database& m_database;
    std::mutex m_mutex;
    std::condition_variable m_told;
    Points m_points;
    bool m_ends = false;
    std::thread m_writer;  // begins with the first report
};
