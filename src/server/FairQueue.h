#pragma once

#include <compare>
#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <set>

#include "server/WebRequest.h"

// Requests that wait to be worked out. Whoever has kept the server busy waits for the others, and what is large is given few
// hands: something small never waits long for it. Anybody can be many guests: together they have half of the hands, and more
// only while nobody else waits, but never all for what is large. Its owner sees to it that one thread uses it at a time.
class FairQueue {
public:
    // Takes turns with all others. A guest whose name is a player's is still somebody else.
    struct Who {
        size_t name = 0;
        bool isGuest = false;  // nobody knows who they are: each address is one
        auto operator<=>(const Who&) const = default;
    };
    struct Job {
        int64_t line = 0;  // on which it came
        int socket = -1;   // of that line
        Who who;
        WebRequest request;
        int64_t number = 0;  // in the order in which they have come
        double turn = 0;
    };
    void Add(Job job);
    // It has turned out to be large.
    void AddAgain(Job job);
    // The next one that may be begun now
    std::optional<Job> Take();
    // It has taken so much work.
    void Done(const Job& job, double seconds);
    bool IsEmpty() const { return m_waiting == 0; }

private:
    struct Place {
        double turn;
        int64_t number;
        Who who;
        auto operator<=>(const Place&) const = default;
    };
    // Everybody's time runs on while they are served. The common one is that of whoever was served last: nobody's can lag
    // behind, so that being away saves nothing up.
    struct Player {
        double time = 0;
        int hands = 0;
        bool hasLarge = false;
        struct Line {
            std::deque<Job> jobs;
            std::optional<Place> place;  // of the first, when it may begin
        };
        Line small, large;
    };
    void Wait(Job job);
    void FindPlaces(Who who, Player& player);
    void FindPlace(Who who, Player& player, Player::Line& line);
    std::set<Place>& PlacesOf(Who who, const Player& player, const Player::Line& line);
    void ForgetIdle();

    std::map<Who, Player> m_players;  // who wait, are served, or are ahead of the others
    size_t m_most = 0;                // of them, before anybody is forgotten
    std::set<Place> m_places[2][2];   // of what is small and large, each of players and guests
    double m_time = 0;
    int64_t m_arrived = 0;
    size_t m_waiting = 0;
    int m_large = 0, m_guests = 0, m_largeOfGuests = 0;  // that are being worked out
};
