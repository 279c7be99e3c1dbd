#include "server/FairQueue.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

// Numbers of the lines in the order in which they are served, each for so many seconds.
static std::vector<int64_t> Served(FairQueue& queue, size_t count, double seconds) {
    std::vector<int64_t> lines;
    while (lines.size() < count)
        if (auto job = queue.Take()) {
            lines.push_back(job->line);
            queue.Done(*job, seconds);
        }
    return lines;
}

TEST(FairQueueTest, ACrowdWaitsForWhoeverComesAlone) {
    constexpr size_t kAnna = 1, kHere = 10, kThere = 11;
    FairQueue queue;
    for (int64_t line = 1; line <= 100; ++line)
        queue.Add({line, FairQueue::kStrangers, kHere});
    Served(queue, 10, 0.01);
    queue.Add({101, FairQueue::kStrangers, kThere});
    queue.Add({102, kAnna, kHere});
    std::vector<int64_t> next = Served(queue, 3, 0.01);
    EXPECT_EQ(std::ranges::count(next, 101), 1) << "strangers from another address";
    EXPECT_EQ(std::ranges::count(next, 102), 1) << "who plays";
}

TEST(FairQueueTest, NobodyTakesAllHands) {
    constexpr size_t kGreedy = 1, kAnna = 2;
    FairQueue queue;
    for (int64_t line = 1; line <= 100; ++line)
        queue.Add({line, kGreedy});
    int hands = 0;
    while (queue.Take())
        ++hands;
    EXPECT_LT(hands, 10);
    queue.Add({101, kAnna});
    EXPECT_TRUE(queue.Take());
}
