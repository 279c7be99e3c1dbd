/*
 * Reads the planned events from a file and enters those that are ready in
 * CommondInfo::activityDic, with start times that depend on when the game began and on the clock.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "game/core/ActivityServerInfo.h"
#include "game/core/CommondInfo.h"
#include "server/Calendar.h"

// What designers have planned and can be played, as the server announces it to a game that began at that time.
class PlannedCalendar {
public:
    explicit PlannedCalendar(int64_t born = Clock::Now()) : m_born(born) {
        std::string text;
        EXPECT_TRUE(ReadFile("content/server/events.json", text));
        // The file holds a bare list, so it is wrapped in an object to be read as Plans. If that
        // fails, events stays empty.
        if (auto plans = FromJson<Plans>("{\"events\":" + text + "}"))
            events = plans->events;
        std::erase_if(events, [](const auto& plan) { return !plan->ready; });
    }
    // What it says now
    void Announce() const {
        // Drops what an earlier call entered; call again after the clock has moved.
        CommondInfo::activityDic.Clear();
        for (const auto& plan : events) {
            auto entry = std::make_shared<ActivityServerInfo>();
            entry->activity_number = plan->activity_number;
            entry->scope = 1;
            // Starts are joined by commas: 100 and 200 give "100,200".
            for (int64_t start : plan->Starts(m_born, Clock::Now()))
                entry->activity_time += (entry->activity_time.empty() ? "" : ",") + ToText(start);
            entry->activity_param = plan->activity_param;
            CommondInfo::activityDic[plan->activity_number] = entry;
        }
    }
    std::vector<Rec<PlannedEvent>> events;

private:
    struct Plans {
        std::vector<Rec<PlannedEvent>> events;
        RECORD(Plans, events);
    };
    const int64_t m_born;
};
