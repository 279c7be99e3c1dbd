/*
 * Shifts the clock in steps of eight hours, announces what is planned for that moment and lets the
 * events run, while counting the runs of each. Afterwards the announcements stop, and time goes on
 * until the last runs should be over. What is then left on the board, or still running, is a
 * failure.
 */
#include <map>

#include "EventTest.h"
#include "PlannedCalendar.h"
#include "game/board/BaseItem.h"
#include "game/land/ItemCreateManager.h"

// Four months as the server plans them, with a player who looks in every eight hours and spends stamina.
TEST_F(EventTest, EveryPlannedEventRunsEndsAndLeavesTheMapTidy) {
    PlannedCalendar calendar;
    ASSERT_FALSE(calendar.events.empty());
    std::map<int, int64_t> begun;  // when each event was seen running last
    std::map<int, int> runs;
    player().playerLevel = 20;
    player().roleLevel = 9;
    auto& board = *ItemCreateManager::Instance();
    auto lookIn = [&] {
        TimedEvent::EachSecond();
        player().tiLi = 3000;
        GameData::Instance().playInfoCtl.CostTiLi(35);
        Quiet();
        for (TimedEvent* event : TimedEvent::All())
            if (event->IsOpen() && !event->GetPlan().ids.empty()) {
                int id = event->GetPlan().ids.front();
                // Looks are 28800 seconds apart, so a gap of more than 86400 since the event was
                // last seen open means a new run. The first sight counts too, because the map
                // starts with 0.
                runs[id] += Clock::Now() - std::exchange(begun[id], Clock::Now()) > 86400;
            }
    };
    for (int look = 0; look < 3 * 120; ++look) {
        Clock::Shift(8 * 3600);
        calendar.Announce();
        lookIn();
        // Checked at each look, since a board that fills up would hinder the events after it.
        ASSERT_GT(GlobalManager::mainMapCtl().ManyCellsLeft(), 5) << "on day " << look / 3;
    }
    for (TimedEvent* event : TimedEvent::All())
        if (!event->GetPlan().ids.empty() && !event->GetPlan().mayBegin) {  // others have conditions of their own
            int id = event->GetPlan().ids.front();
            // Works both ways: a ready event must have run, and one that is not ready must not.
            bool ready = std::ranges::any_of(calendar.events, [=](const auto& plan) { return plan->activity_number == id && plan->ready; });
            EXPECT_EQ(runs[id] > 0, ready) << "event " << id << " ran " << runs[id] << " times";
        }
    CommondInfo::activityDic.Clear();
    // Ten days without announcements, in which no new run is offered.
    for (int look = 0; look < 30; ++look) {
        Clock::Shift(8 * 3600);
        lookIn();
    }
    for (TimedEvent* event : TimedEvent::All()) {
        EXPECT_FALSE(event->HasRun() && !event->GetPlan().ids.empty()) << event->GetPlan().ids.front();
        for (const auto& families : {event->GetPlan().removed, event->GetPlan().changed})
            for (const char* family : families)
                for (Object* item : board.GetItemListByItemType(family))
                    ADD_FAILURE() << item->Get<BaseItem>()->Info()->itemId << " was left behind";
    }
}
