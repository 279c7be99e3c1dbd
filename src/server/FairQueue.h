#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <vector>

#include "server/WebRequest.h"

// Requests that wait to be worked out. Whoever has kept the server busy waits for the others, and what is large is given few
// hands: something small never waits long for it. Its owner sees to it that one thread uses it at a time.
class FairQueue {
public:
    struct Job {
        int64_t line = 0;  // on which it came
        size_t who = 0;
        WebRequest request;
        double turn = 0;
    };
    void Add(int64_t line, size_t who, WebRequest request);
    // It has turned out to be large.
    void AddAgain(Job job);
    // The next one that may be begun now
    std::optional<Job> Take();
    void Done(const Job& job, double seconds);
    bool IsEmpty() const { return m_waiting.empty(); }

private:
    // Each player's time runs on while they are served. The server's own is that of whoever was served last: nobody's can
    // lag behind, so that being away saves nothing up.
    struct Share {
        double time = 0;
        int hands = 0;
        bool hasLarge = false;
    };
    double TurnOf(const Job& job) const;
    bool MayBegin(const Job& job) const;

    std::vector<Job> m_waiting;
    std::map<size_t, Share> m_shares;  // of those who are ahead of the others
    double m_time = 0;
    int m_large = 0;  // that are being worked out
};
