#include "server/FairQueue.h"

#include <algorithm>
#include <tuple>
#include <utility>

void FairQueue::Add(Job job) {
    constexpr size_t kLarge = 2 << 20;
    job.request.isLarge = job.request.PlainSize() > kLarge;
    Wait(std::move(job));
}

void FairQueue::AddAgain(Job job) {
    job.request.isLarge = true;
    Wait(std::move(job));
}

void FairQueue::Wait(Job job) {
    const Who who = job.who;
    Player& player = m_players[who];
    Player::Line& line = job.request.isLarge ? player.large : player.small;
    job.number = ++m_arrived;
    ++m_waiting;
    line.jobs.push_back(std::move(job));
    if (!line.place)
        FindPlace(who, player, line);
}

std::set<FairQueue::Place>& FairQueue::PlacesOf(Who who, const Player& player, const Player::Line& line) {
    return m_places[&line == &player.large][who.isGuest];
}

// What somebody has under way counts before it is known how long it takes.
void FairQueue::FindPlace(Who who, Player& player, Player::Line& line) {
    constexpr int kHandsForOne = 3;
    constexpr double kGuess = 0.01;
    if (line.place)
        PlacesOf(who, player, line).erase(*line.place);
    line.place.reset();
    if (line.jobs.empty() || player.hands >= kHandsForOne || (&line == &player.large && player.hasLarge))
        return;
    line.place = {std::max(m_time, player.time) + player.hands * kGuess, line.jobs.front().number, who};
    PlacesOf(who, player, line).insert(*line.place);
}

void FairQueue::FindPlaces(Who who, Player& player) {
    FindPlace(who, player, player.small);
    FindPlace(who, player, player.large);
}

std::optional<FairQueue::Job> FairQueue::Take() {
    constexpr int kHandsForLarge = 2, kLargeOfGuests = 1, kHandsForGuests = 12;
    std::optional<std::tuple<bool, Place, bool>> next;
    for (bool isLarge : {false, true})
        for (bool isGuest : {false, true}) {
            const std::set<Place>& places = m_places[isLarge][isGuest];
            const bool isFull = isLarge && (m_large >= kHandsForLarge || (isGuest && m_largeOfGuests >= kLargeOfGuests));
            if (places.empty() || isFull)
                continue;
            std::tuple claim(isGuest && m_guests >= kHandsForGuests, *places.begin(), isLarge);
            if (!next || claim < *next)
                next = claim;
        }
    if (!next)
        return std::nullopt;
    const auto [waits, place, isLarge] = *next;
    Player& player = m_players[place.who];
    std::deque<Job>& jobs = (isLarge ? player.large : player.small).jobs;
    Job job = std::move(jobs.front());
    jobs.pop_front();
    job.turn = place.turn;
    m_time = std::max(m_time, place.turn);
    --m_waiting;
    ++player.hands;
    player.hasLarge |= isLarge;
    m_large += isLarge;
    m_guests += place.who.isGuest;
    m_largeOfGuests += isLarge && place.who.isGuest;
    FindPlaces(place.who, player);
    return job;
}

void FairQueue::Done(const Job& job, double seconds) {
    Player& player = m_players[job.who];
    player.time = std::max(player.time, job.turn) + seconds;
    --player.hands;
    player.hasLarge &= !job.request.isLarge;
    m_large -= job.request.isLarge;
    m_guests -= job.who.isGuest;
    m_largeOfGuests -= job.request.isLarge && job.who.isGuest;
    FindPlaces(job.who, player);
    if (m_players.size() > m_most)
        ForgetIdle();
}

// Now and then, since it looks at all.
void FairQueue::ForgetIdle() {
    constexpr size_t kFew = 100;
    std::erase_if(m_players, [this](const auto& entry) {
        const Player& player = entry.second;
        return player.hands == 0 && player.small.jobs.empty() && player.large.jobs.empty() && player.time <= m_time;
    });
    m_most = 2 * m_players.size() + kFew;
}
