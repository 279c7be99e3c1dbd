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

static FairQueue::Job Guest(int64_t line, size_t address) { return {.line = line, .who = {address, true}}; }
static FairQueue::Job Player(int64_t line, size_t who) { return {.line = line, .who = {who}}; }

static std::vector<int64_t> AllThatMayBegin(FairQueue& queue) {
    std::vector<int64_t> lines;
    while (auto job = queue.Take())
        lines.push_back(job->line);
    return lines;
}

TEST(FairQueueTest, ACrowdWaitsForWhoeverComesAlone) {
    constexpr size_t kAnna = 1, kHere = 10, kThere = 11;
    FairQueue queue;
    for (int64_t line = 1; line <= 100; ++line)
        queue.Add(Guest(line, kHere));
    Served(queue, 10, 0.01);
    queue.Add(Guest(101, kThere));
    queue.Add(Player(102, kAnna));
    std::vector<int64_t> next = Served(queue, 3, 0.01);
    EXPECT_EQ(std::ranges::count(next, 101), 1) << "guests from another address";
    EXPECT_EQ(std::ranges::count(next, 102), 1) << "who plays";
}

TEST(FairQueueTest, NobodyTakesAllHands) {
    constexpr size_t kGreedy = 1, kAnna = 2;
    FairQueue queue;
    for (int64_t line = 1; line <= 100; ++line)
        queue.Add(Player(line, kGreedy));
    int hands = 0;
    while (queue.Take())
        ++hands;
    EXPECT_LT(hands, 10);
    queue.Add(Player(101, kAnna));
    EXPECT_TRUE(queue.Take());
}

TEST(FairQueueTest, GuestsFromEverywhereLeaveHalfToOthers) {
    constexpr int64_t kGuests = 1000;
    FairQueue queue;
    for (int64_t line = 1; line <= kGuests; ++line)
        queue.Add(Guest(line, size_t(line) + 100));
    for (int hands = 0; hands < 12; ++hands)
        EXPECT_TRUE(queue.Take());
    queue.Add(Player(kGuests + 1, 1));
    EXPECT_EQ(queue.Take()->line, kGuests + 1);
    EXPECT_TRUE(queue.Take()) << "nobody else waits";
}

TEST(FairQueueTest, GuestsLeaveAHandForWhatIsLarge) {
    FairQueue queue;
    for (int64_t line = 1; line <= 30; ++line)
        queue.AddAgain(Guest(line, size_t(line)));
    std::optional<FairQueue::Job> first = queue.Take();
    EXPECT_FALSE(queue.Take());
    queue.AddAgain(Player(31, 1));
    queue.AddAgain(Player(32, 2));
    EXPECT_EQ(AllThatMayBegin(queue), std::vector<int64_t>{31});
    queue.Done(*first, 1);
    EXPECT_EQ(AllThatMayBegin(queue), std::vector<int64_t>{2}) << "nor do players shut them out";
}

TEST(FairQueueTest, AGuestWithAPlayersNameIsAnother) {
    FairQueue queue;
    queue.Add(Guest(1, 7));
    queue.Add(Player(2, 7));
    queue.Add(Guest(3, 7));
    EXPECT_EQ(AllThatMayBegin(queue), (std::vector<int64_t>{1, 2, 3}));
    EXPECT_TRUE(queue.IsEmpty());
}
