#include "server/FairQueue.h"

#include <algorithm>
#include <utility>

void FairQueue::Add(int64_t line, size_t who, WebRequest request) {
    constexpr size_t kLarge = 1 << 20;
    request.isLarge = request.PlainSize() > kLarge;
    m_waiting.push_back({line, who, std::move(request)});
}

void FairQueue::AddAgain(Job job) {
    job.request.isLarge = true;
    m_waiting.push_back(std::move(job));
}

// What somebody has under way counts before it is known how long it takes.
double FairQueue::TurnOf(const Job& job) const {
    constexpr double kGuess = 0.01;
    auto share = m_shares.find(job.who);
    return share == m_shares.end() ? m_time : std::max(m_time, share->second.time) + share->second.hands * kGuess;
}

bool FairQueue::MayBegin(const Job& job) const {
    constexpr int kHandsForOne = 3, kHandsForLarge = 2;
    auto found = m_shares.find(job.who);
    const Share share = found == m_shares.end() ? Share() : found->second;
    return share.hands < kHandsForOne && (!job.request.isLarge || (m_large < kHandsForLarge && !share.hasLarge));
}

std::optional<FairQueue::Job> FairQueue::Take() {
    auto next = m_waiting.end();
    for (auto job = m_waiting.begin(); job != m_waiting.end(); ++job) {
        job->turn = TurnOf(*job);
        if (MayBegin(*job) && (next == m_waiting.end() || job->turn < next->turn))
            next = job;
    }
    if (next == m_waiting.end())
        return std::nullopt;
    Job job = std::move(*next);
    m_waiting.erase(next);
    m_time = std::max(m_time, job.turn);
    Share& share = m_shares[job.who];
    ++share.hands;
    share.hasLarge |= job.request.isLarge;
    m_large += job.request.isLarge;
    return job;
}

void FairQueue::Done(const Job& job, double seconds) {
    Share& share = m_shares[job.who];
    share.time = std::max(share.time, job.turn) + seconds;
    --share.hands;
    if (job.request.isLarge) {
        share.hasLarge = false;
        --m_large;
    }
    std::erase_if(m_shares, [this](const auto& entry) { return entry.second.hands == 0 && entry.second.time <= m_time; });
}
