/*
 * Reads the server's plan once and fills CommondInfo::activityDic from it for the present time of
 * the clock, so a test that shifts the clock has to call Announce again.
 */
#pragma once

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "game/core/CommondInfo.h"
#include "server/Calendar.h"

// The calendar as the server plans it, for a game that began with this object.
class PlannedCalendar {
public:
    PlannedCalendar() {
        std::string plans;
        ReadFile("content/server/events.json", plans);
        // The file holds a bare list, which is wrapped to fit the record. If reading or parsing
        // fails, events stays empty, so tests should check that.
        if (auto all = FromJson<Plans>("{\"events\":" + plans + "}"))
            events = all->events;
    }
    // What it announces now
    void Announce() const {
        CommondInfo::activityDic.Clear();
        for (const auto& plan : events) {
            if (!plan->ready)
                continue;
            auto entry = std::make_shared<ActivityServerInfo>();
            entry->activity_number = plan->activity_number;
            entry->scope = 1;
            // Joins the start times with commas: 100 and 200 become "100,200", and without a start
            // the text stays empty.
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
    int64_t m_born = Clock::Now();
};
