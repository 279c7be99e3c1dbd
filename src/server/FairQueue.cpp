#include "server/FairQueue.h"

#include <algorithm>

// Turns

const FairQueue::Turns::Share& FairQueue::Turns::Of(size_t who) const {
    static const Share s_none;
    auto share = m_shares.find(who);
    return share == m_shares.end() ? s_none : share->second;
}

// What somebody has under way counts before it is known how long it takes.
double FairQueue::Turns::Next(size_t who) const {
    constexpr double kGuess = 0.01;
    const Share& share = Of(who);
    return std::max(m_time, share.time) + share.hands * kGuess;
}

void FairQueue::Turns::Begin(size_t who, double turn, bool isLarge) {
    m_time = std::max(m_time, turn);
    Share& share = m_shares[who];
    ++share.hands;
    share.hasLarge |= isLarge;
}

void FairQueue::Turns::Done(size_t who, double turn, bool wasLarge, double seconds) {
    Share& share = m_shares[who];
    share.time = std::max(share.time, turn) + seconds;
    --share.hands;
    share.hasLarge &= !wasLarge;
    std::erase_if(m_shares, [this](const auto& entry) { return entry.second.hands == 0 && entry.second.time <= m_time; });
}

// The queue

void FairQueue::Add(Job job) {
    constexpr size_t kLarge = 1 << 20;
    job.request.isLarge = job.request.PlainSize() > kLarge;
    Wait(std::move(job));
}

void FairQueue::AddAgain(Job job) {
    job.request.isLarge = true;
    Wait(std::move(job));
}

void FairQueue::Wait(Job job) {
    job.number = ++m_arrived;
    m_waiting[{job.who, job.address, job.request.isLarge}].push_back(std::move(job));
}

bool FairQueue::MayBegin(const Job& job) const {
    constexpr int kHandsForOne = 3, kHandsForStrangers = 8, kHandsForLarge = 2;
    const Turns::Share& share = m_players.Of(job.who);
    return share.hands < (job.who == kStrangers ? kHandsForStrangers : kHandsForOne) && (!job.request.isLarge || (m_large < kHandsForLarge && !share.hasLarge));
}

std::optional<FairQueue::Job> FairQueue::Take() {
    auto next = m_waiting.end();
    auto claimOf = [](const Job& job) { return std::pair(job.turn, job.number); };
    for (auto kind = m_waiting.begin(); kind != m_waiting.end(); ++kind) {
        Job& first = kind->second.front();
        first.turn = {m_players.Next(first.who), first.who == kStrangers ? m_strangers.Next(first.address) : 0};
        if (MayBegin(first) && (next == m_waiting.end() || claimOf(first) < claimOf(next->second.front())))
            next = kind;
    }
    if (next == m_waiting.end())
        return std::nullopt;
    Job job = std::move(next->second.front());
    next->second.pop_front();
    if (next->second.empty())
        m_waiting.erase(next);
    m_players.Begin(job.who, job.turn.first, job.request.isLarge);
    if (job.who == kStrangers)
        m_strangers.Begin(job.address, job.turn.second, job.request.isLarge);
    m_large += job.request.isLarge;
    return job;
}

void FairQueue::Done(const Job& job, double seconds) {
    m_players.Done(job.who, job.turn.first, job.request.isLarge, seconds);
    if (job.who == kStrangers)
        m_strangers.Done(job.address, job.turn.second, job.request.isLarge, seconds);
    m_large -= job.request.isLarge;
}
