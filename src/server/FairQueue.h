#pragma once

#include <compare>
#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <utility>

#include "server/WebRequest.h"

// Requests that wait to be worked out. Whoever has kept the server busy waits for the others, and what is large is given few
// hands: something small never waits long for it. Its owner sees to it that one thread uses it at a time.
class FairQueue {
public:
    // Strangers are one player for all others. Among themselves, their addresses take turns.
    static constexpr size_t kStrangers = 0;

    struct Job {
        int64_t line = 0;  // on which it came
        size_t who = kStrangers, address = 0;
        WebRequest request;
        std::pair<double, double> turn = {};  // of the player, then of a stranger's address
        int64_t number = 0;                   // in the order in which they have come
    };
    void Add(Job job);
    // It has turned out to be large.
    void AddAgain(Job job);
    // The next one that may be begun now
    std::optional<Job> Take();
    void Done(const Job& job, double seconds);
    bool IsEmpty() const { return m_waiting.empty(); }

private:
    // Everybody's time runs on while they are served. The common one is that of whoever was served last: nobody's can lag
    // behind, so that being away saves nothing up.
    class Turns {
    public:
        struct Share {
            double time = 0;
            int hands = 0;
            bool hasLarge = false;
        };
        const Share& Of(size_t who) const;
        double Next(size_t who) const;
        void Begin(size_t who, double turn, bool isLarge);
        void Done(size_t who, double turn, bool wasLarge, double seconds);

    private:
        std::map<size_t, Share> m_shares;  // of those who are ahead of the others
        double m_time = 0;
    };
    void Wait(Job job);
    bool MayBegin(const Job& job) const;

    // A crowd is many of one kind, and only its first one is looked at.
    struct Kind {
        size_t who, address;
        bool isLarge;
        auto operator<=>(const Kind&) const = default;
    };
    std::map<Kind, std::deque<Job>> m_waiting;
    int64_t m_arrived = 0;
    Turns m_players, m_strangers;
    int m_large = 0;  // that are being worked out
};
