// The calendar of events.json as a player meets it.
#include <gtest/gtest.h>

#include <iomanip>
#include <iostream>
#include <set>

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "server/Calendar.h"

namespace {
struct Plans {
    std::vector<PlannedEvent> events;
    RECORD(Plans, events);
};
struct Turn {
    double start, end;
    int event;
};
}

// What is there for weeks, is for sale, or eases a day
static bool IsAside(int event) {
    static const std::set<int> kLong{201, 1200, 3000, 4001, 4002, 4003, 4004}, kEases{11, 12, 17, 18, 19, 20, 21, 22, 42, 108};
    return kLong.contains(event) || kEases.contains(event) || (event >= 78 && event <= 97) || (event >= 121 && event <= 149);
}
static bool IsMine(int event) { return event >= 23 && event <= 26; }

// For a player who comes when the server has run for so many days. In the order of their starts.
static std::vector<Turn> TurnsFor(double joined, double days) {
    std::string text;
    EXPECT_TRUE(ReadFile("content/server/events.json", text));
    Rec<Plans> plans = FromJson<Plans>("{\"events\":" + text + "}");
    std::vector<Turn> runs;
    for (const PlannedEvent& event : plans->events)
        if (event.ready && event.every > 0 && !IsAside(event.activity_number))
            for (double start = event.first - (event.together ? joined : 0); start < days; start += event.every)
                if (start + event.days > 0)
                    runs.push_back({start, start + event.days, event.activity_number});
    std::ranges::sort(runs, {}, &Turn::start);
    return runs;
}

TEST(PlanTest, EventsTakeTurnsInTheFirstThreeMonths) {
    constexpr int kMost = 5, kDays = 92;
    for (double joined : {0., 3.5, 11., 40.}) {
        std::vector<Turn> runs = TurnsFor(joined, kDays);
        auto isOnAt = [&](double time) {
            return std::ranges::count_if(runs, [=](const Turn& run) { return run.start <= time && run.end > time + 1e-6; });
        };
        for (const Turn& run : runs)
            EXPECT_LE(isOnAt(run.start), kMost) << "day " << run.start << ", joined on " << joined;
        for (int hour = 24; hour < kDays * 24; ++hour)
            EXPECT_GE(isOnAt(hour / 24.), 1) << "day " << hour / 24. << ", joined on " << joined;
    }
    std::vector<Turn> runs = TurnsFor(0, kDays);
    for (size_t i = 1; i < runs.size(); ++i)
        EXPECT_GT((runs[i].start - runs[i - 1].start) * 24, 0.9) << runs[i - 1].event << " and " << runs[i].event << " begin together";
    std::set<int> met;
    for (int day = 0; day < kDays; ++day) {
        std::cout << "day " << std::setw(2) << day + 1 << ":";
        int mines = 0;
        for (const Turn& run : runs)
            if (run.start < day + 1 && run.end > day + 0.5) {
                bool begins = run.start >= day, isNew = met.insert(run.event).second;
                std::cout << ' ' << run.event << (isNew ? "!" : begins ? "+" : "");
            }
        std::cout << '\n';
        for (const Turn& run : runs)
            mines += IsMine(run.event) && run.start >= day && run.start < day + 7;
        EXPECT_TRUE(day + 7 > kDays || mines == 2) << "in the week from day " << day + 1;
    }
}
