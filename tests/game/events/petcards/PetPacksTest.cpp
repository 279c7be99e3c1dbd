// Where the packs of an album come from: tracks of other events give them while it is on.
#include <cmath>
#include <cstdio>
#include <iostream>
#include <set>

#include "engine/core/Clock.h"
#include "game/calendar/PassTrack.h"
#include "game/events/bingo/BinguoEvent.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/calendar/PlannedCalendar.h"
#include "tests/game/shop/offers/PetCards.h"

namespace {
class PetPacksTest : public EventTest {
protected:
    // In place of what a track gives on its levels
    static int Packs(int track, bool golden, int (*worth)(int pack) = [](int) { return 1; }) {
        int packs = 0;
        for (int level = 1; level <= 50; ++level)
            for (const auto& [id, count] : Replaced::Or({}, track, level, golden))
                packs += id >= PetSystemCtl::FirstPack && id <= PetSystemCtl::LastPack ? count * worth(id) : 0;
        return packs;
    }
    static int TrackOf(const PlannedEvent& plan) {
        return plan.activity_number >= 500 && plan.activity_number < 800 ? 300 : plan.activity_number;
    }
    // How often an event begins in these days of a player's game
    static int Runs(const PlannedEvent& plan, int64_t born, int64_t from, int64_t until) {
        std::set<int64_t> starts;
        for (int64_t now = from; now < until; now += Clock::kDay)
            for (int64_t start : plan.Starts(born, now))
                if (start >= from && start < until)
                    starts.insert(start);
        return int(starts.size());
    }
};
}

TEST_F(PetPacksTest, TheGreatestGiftOfATrackStaysItsOwn) {
    player().playerLevel = 30;
    OpenPetCards();
    for (TimedEvent* event : TimedEvent::All()) {
        auto* track = dynamic_cast<GiftTrack*>(event);
        auto* pass = dynamic_cast<PassTrack*>(event);
        if (!track && !pass)
            continue;
        int id = event->GetPlan().ids.front();
        Announce(id, 0, "5");
        size_t levels = track ? track->Gifts().size() : event->HasRun() ? pass->Levels().size() : 0;
        for (bool golden : {false, true})
            for (int level = int(levels); levels > 0 && level <= 50; ++level)
                EXPECT_TRUE(Replaced::Or({}, id, level, golden).empty()) << id << " level " << level;
        CommondInfo::activityDic.Clear();
    }
}

// Whoever plays most of what the calendar has gets the hundred packs that fill an album.
TEST_F(PetPacksTest, AMonthOfEventsBringsEnoughOfThem) {
    OpenPetCards();
    const PlannedCalendar calendar;
    const int64_t born = Clock::Now(), from = born + 4 * Clock::kDay, until = from + 30 * Clock::kDay;
    int free = 30 * Packs(998, false) / 7 + 4 * Packs(999, false), golden = 0;
    for (const auto& plan : calendar.events) {
        const int track = TrackOf(*plan), runs = Runs(*plan, born, from, until);
        free += runs * Packs(track, false);
        golden += runs * Packs(track, true);
        if (LookFolder() && runs && Packs(track, false))
            std::printf("%d %s: %d runs, %d packs each\n", plan->activity_number, plan->description.c_str(), runs, Packs(track, false));
    }
    if (LookFolder())
        std::printf("%d packs for all, %d behind passes\n", free, golden);
    EXPECT_GE(free, 120);
    EXPECT_LE(free, 200);
}

// Whoever gets four fifths of what the events of its first week bring wakes the whole hotel without a bought pack, but nobody does
// so in half of the week. Later weeks bring most of it, and the album's shop, races and the monthly pass the rest. An event counts
// when most of it lies within the week.
TEST_F(PetPacksTest, AWeekOfEventsWakesTheHotel) {
    constexpr int kAll = BinguoEvent::kRooms * BinguoEvent::kForEgg, kRunsToCome = 8;
    OpenPetCards();
    const PlannedCalendar calendar;
    const int64_t born = Clock::Now();
    auto hotel = std::ranges::find(calendar.events, BinguoEvent::kId, [](const auto& plan) { return plan->activity_number; });
    ASSERT_NE(hotel, calendar.events.end());
    for (int run = 0; run < kRunsToCome; ++run) {
        const int64_t from = born + std::llround(((*hotel)->first + run * (*hotel)->every) * Clock::kDay);
        int points = Packs(998, false, BinguoEvent::PointsOf) + Packs(999, false, BinguoEvent::PointsOf);
        for (const auto& plan : calendar.events)
            if (const int64_t half = std::llround(plan->days * Clock::kDay / 2); plan->days <= 7)
                points += Runs(*plan, born, from - half, from + 7 * Clock::kDay - half) *
                          Packs(TrackOf(*plan), false, BinguoEvent::PointsOf);
        std::cout << points << " points of " << kAll << "\n";
        EXPECT_GE(points, run == 0 ? kAll * 5 / 4 : kAll * 3 / 4) << run;
        EXPECT_LE(points / 2, kAll) << run;
    }
}
