#pragma once

#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "server/Calendar.h"

// The events as designers plan them, those that can be played already.
inline std::vector<Rec<PlannedEvent>> PlannedEvents() {
    struct Plans {
        std::vector<Rec<PlannedEvent>> events;
        RECORD(Plans, events);
    };
    std::string text;
    EXPECT_TRUE(ReadFile("content/server/events.json", text));
    auto plans = FromJson<Plans>("{\"events\":" + text + "}");
    if (!plans)
        return {};
    std::erase_if(plans->events, [](const auto& plan) { return !plan->ready; });
    return plans->events;
}
