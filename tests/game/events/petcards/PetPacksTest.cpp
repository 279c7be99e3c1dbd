// Where the packs of an album come from: tracks of other events give them while it is on.
#include <cstdio>
#include <set>

#include "engine/core/Clock.h"
#include "game/calendar/PassTrack.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/calendar/PlannedCalendar.h"
#include "tests/game/shop/offers/PetCards.h"

namespace {
class PetPacksTest : public EventTest {
protected:
    // In place of what a track gives on its levels
    static int Packs(int track, bool golden) {
        int packs = 0;
        for (int level = 1; level <= 50; ++level)
            for (const auto& [id, count] : Replaced::Or({}, track, level, golden))
                packs += id >= PetSystemCtl::FirstPack && id <= PetSystemCtl::LastPack ? count : 0;
        return packs;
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
        std::set<int64_t> starts;
        for (int64_t now = from; now < until; now += Clock::kDay)
            for (int64_t start : plan->Starts(born, now))
                if (start >= from && start < until)
                    starts.insert(start);
        int track = plan->activity_number >= 500 && plan->activity_number < 800 ? 300 : plan->activity_number;
        free += int(starts.size()) * Packs(track, false);
        golden += int(starts.size()) * Packs(track, true);
        if (LookFolder() && !starts.empty() && Packs(track, false))
            std::printf("%d %s: %d runs, %d packs each\n", plan->activity_number, plan->description.c_str(), int(starts.size()), Packs(track, false));
    }
    if (LookFolder())
        std::printf("%d packs for all, %d behind passes\n", free, golden);
    EXPECT_GE(free, 120);
    EXPECT_LE(free, 200);
}
