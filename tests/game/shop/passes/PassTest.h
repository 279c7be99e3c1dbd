#pragma once

#include "game/shop/passes/MonthlyPass.h"
#include "game/shop/passes/Season.h"
#include "tests/game/calendar/EventTest.h"
#include "game/core/rows/ItemRows.h"

constexpr int64_t kDay = 86400;

// A player whose map is quiet, in a year of seasons and passes
class PassTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Store::SetInt("passGuide", 9);
        Quiet();
    }
    // Days pass, and the player is there again.
    static void Later(int64_t seconds) {
        Clock::Shift(seconds);
        Meet();
    }
    // What is over is shown and settled, what begins is shown.
    static void Meet() {
        TimedEvent::EachSecond();
        for (int tries = 0; tries < 4 && std::ranges::any_of(TimedEvent::All(), &TimedEvent::IsOver); ++tries) {
            PopupQueue::GreetAgain();
            Quiet();
        }
        TimedEvent::EachSecond();
    }
    static void Make(const std::string& thing) {
        Season::Instance().AddSeasonReward(*ItemRows::GetItemInfoById(thing));
    }

    Season& season = Season::Instance();
    MonthlyPass& pass = MonthlyPass::Instance();
};
