#pragma once

#include <map>
#include <mutex>
#include <set>
#include <string>

// What a keeper reads: a line for each minute in which somebody asked for something. It tells who was refused why, but
// neither tokens nor what players wrote.
class Journal {
public:
    ~Journal() { Write(); }
    // A request has been answered. Without a reason it was granted.
    void Note(const std::string& path, int player, const std::string& refusal, double seconds);

private:
    void Write();

    std::mutex m_mutex;
    double m_since = 0;
    int m_count = 0;
    std::set<int> m_players;
    std::map<std::string, int> m_refused;  // by path and reason
    double m_slowest = 0;
    std::string m_slowestPath;
};
