// The calendar of events.json as a player meets it.
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <iomanip>
#include <iostream>
#include <set>
#include <sstream>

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

// What is there for weeks, is for sale, eases a day, or takes no time of its own: the hotel is woken by others' packs.
static bool IsAside(int event) {
    static const std::set<int> kBeside{59, 201, 1200, 3000, 4001, 4002, 4003, 4004}, kEases{11, 12, 17, 18, 19, 20, 21, 22, 42, 108};
    return kBeside.contains(event) || kEases.contains(event) || (event >= 78 && event <= 97) || (event >= 121 && event <= 149);
}
static bool IsMine(int event) { return event >= 23 && event <= 26; }

static const std::vector<PlannedEvent>& Planned() {
    static const std::vector<PlannedEvent> events = [] {
        std::string text;
        EXPECT_TRUE(ReadFile("content/server/events.json", text));
        auto plans = FromJson<Plans>("{\"events\":" + text + "}")->events;
        std::erase_if(plans, [](const PlannedEvent& event) { return !event.ready || event.every <= 0; });
        return plans;
    }();
    return events;
}

static void AddTurns(std::vector<Turn>& runs, const PlannedEvent& event, double joined, double days) {
    const double late = event.together ? joined : 0;
    for (int run = 0; event.DayOf(run) - late < days; ++run)
        if (const double start = event.DayOf(run) - late; start + event.days > 0)
            runs.push_back({start, start + event.days, event.activity_number});
}

// For a player who comes when the server has run for so many days. In the order of their starts.
static std::vector<Turn> TurnsFor(double joined, double days) {
    std::vector<Turn> runs;
    for (const PlannedEvent& event : Planned())
        if (!IsAside(event.activity_number))
            AddTurns(runs, event, joined, days);
    std::ranges::sort(runs, {}, &Turn::start);
    return runs;
}

constexpr int kMost = 5, kDays = 92;
constexpr double kJoined[] = {0, 3.5, 11, 40};

static int OnAt(const std::vector<Turn>& runs, double time) {
    return int(std::ranges::count_if(runs, [=](const Turn& run) { return run.start <= time && run.end > time + 1e-6; }));
}

// Whether an event finds room there, whenever its player has come
static bool HasRoom(PlannedEvent event) {
    return std::ranges::all_of(kJoined, [&](double joined) {
        std::vector<Turn> runs = TurnsFor(joined, kDays), own;
        std::erase_if(runs, [&](const Turn& run) { return run.event == event.activity_number; });
        AddTurns(own, event, joined, kDays);
        runs.insert(runs.end(), own.begin(), own.end());
        return std::ranges::all_of(runs, [&](const Turn& run) { return OnAt(runs, run.start) <= kMost; });
    });
}

// For whoever looks for a day on which it may begin first
static std::string FreePlaces(int number) {
    PlannedEvent event = *std::ranges::find(Planned(), number, &PlannedEvent::activity_number);
    std::ostringstream places;
    places << "\nfree for " << number << ", " << event.days << " days long:";
    for (double every : {28., 56., 84.})
        for (event.every = every, event.first = 0.9; event.first < every; ++event.first)
            if (HasRoom(event))
                places << "  " << event.first << " every " << every;
    return places.str();
}

TEST(PlanTest, EventsTakeTurnsInTheFirstThreeMonths) {
    std::set<int> tooMany;
    for (double joined : kJoined) {
        std::vector<Turn> runs = TurnsFor(joined, kDays);
        for (const Turn& run : runs)
            if (OnAt(runs, run.start) > kMost && tooMany.insert(run.event).second)
                ADD_FAILURE() << run.event << " is one too many on day " << run.start << ", joined on " << joined << FreePlaces(run.event);
        for (int hour = 24; hour < kDays * 24; ++hour)
            EXPECT_GE(OnAt(runs, hour / 24.), 1) << "day " << hour / 24. << ", joined on " << joined;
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
        constexpr double kMonth = 28 + 21 / 24.;
        const bool monthEnds = std::floor((day + 7) / kMonth) > std::floor(day / kMonth);
        EXPECT_TRUE(day + 7 > kDays || mines == 2 || (mines == 1 && monthEnds)) << "in the week from day " << day + 1;
    }
}

// Of events that keep each other out, the second would lose its run, or most of it.
TEST(PlanTest, NoDateIsLostToAnother) {
    constexpr double kYears = 3 * 366;
    const struct {
        std::vector<int> events;
        double apart;  // days between their starts
    } kKeepOut[] = {{{3000, 4001}, 7}, {{3000, 4002}, 7}, {{3000, 4003}, 7}, {{3000, 4004}, 7}, {{4001, 4002, 4003, 4004}, 28},
                    {{1000, 2001}, 7}, {{46, 1100}, 4}, {{27, 28}, 2}, {{30, 34, 35, 37, 38, 39}, 1}, {{111, 112, 113, 114}, 3}};
    for (const auto& [events, apart] : kKeepOut) {
        std::vector<Turn> runs;
        for (const PlannedEvent& event : Planned())
            if (std::ranges::count(events, event.activity_number))
                AddTurns(runs, event, 0, kYears);
        std::ranges::sort(runs, {}, &Turn::start);
        for (size_t i = 1; i < runs.size(); ++i)
            EXPECT_GE(runs[i].start - runs[i - 1].start, apart - 1e-6)
                << runs[i - 1].event << " keeps out " << runs[i].event << " on day " << runs[i].start;
    }
    // What the dice bring to build is worth more stars than all else that builders do in three days.
    std::vector<Turn> dice, builders;
    for (const PlannedEvent& event : Planned())
        if (std::set{46, 101, 111, 1100}.contains(event.activity_number)) {
            EXPECT_TRUE(event.together) << event.activity_number << " would meet the others for those who join on another day";
            AddTurns(event.activity_number == 101 || event.activity_number == 111 ? builders : dice, event, 0, kYears);
        }
    for (const Turn& run : dice)
        EXPECT_TRUE(std::ranges::none_of(builders, [&](const Turn& other) { return other.start < run.end && run.start < other.end; }))
            << run.event << " on day " << run.start;
    // What is played with cards lies within an album.
    const PlannedEvent& album = *std::ranges::find(Planned(), 1200, &PlannedEvent::activity_number);
    for (const PlannedEvent& event : Planned())
        if (std::set{59, 126, 127, 128}.contains(event.activity_number))
            for (int run = 0, at = 0; event.DayOf(run) < kYears; ++run) {
                const double start = event.DayOf(run);
                while (album.DayOf(at + 1) <= start)
                    ++at;
                EXPECT_LE(start + event.days, album.DayOf(at) + album.days) << event.activity_number << " on day " << start;
            }
}

// Somebody may come on Sundays only, or every day at the same hour.
TEST(PlanTest, WhoeverKeepsTheirHoursMeetsEachEvent) {
    constexpr double kHour = 1 / 24., kTooLate = 3 * kHour;  // before its end no event begins for anybody
    const struct {
        double comes;  // every so many days
        int months;    // in which they meet one run
    } kHabits[] = {{7, 8}, {1, 2}};
    for (const PlannedEvent& event : Planned()) {
        if (event.together || IsAside(event.activity_number) || std::fmod(event.every, 7) != 0)
            continue;
        for (const auto& [comes, months] : kHabits)
            for (double hour = 0.5 * kHour; hour < comes; hour += kHour) {
                const int runs = months * std::max(1, int(28 / event.every));
                int met = 0;
                for (int run = 0; run < runs; ++run) {
                    const double start = event.DayOf(run), visit = hour + std::ceil((start - hour) / comes) * comes;
                    met += visit < start + event.days - kTooLate;
                }
                EXPECT_GT(met, 0) << event.activity_number << " for who comes every " << comes << " days, at " << hour;
            }
    }
}
