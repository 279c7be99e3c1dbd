#pragma once

#include <condition_variable>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <thread>

// What a keeper reads: a line for each minute in which somebody asked for something, when it is over. It tells who was refused
// why, but neither tokens nor what players wrote.
class RequestLog {
public:
    explicit RequestLog(double minute = 60);
    ~RequestLog();
    // A request has been answered. Without a reason it was granted.
    void Note(const std::string& path, int player, const std::string& refusal, double seconds);

private:
    struct Minute {
        int count = 0;
        std::set<int> players;
        std::map<std::string, int> refused;  // by path and reason
        double slowest = 0;
        std::string slowestPath;
    };
    void WriteEach(double minute);
    static void Write(const Minute& past);

    std::mutex m_mutex;
    std::condition_variable m_news;
    bool m_ends = false;
    Minute m_minute;
    std::thread m_writer;
};
