/*
 * Checks what becomes of game time when the device's clock is wrong between two starts. Start lets
 * the clock say a time, hands LastSeen the build time and runs one frame; the tests then read
 * Clock::Now or Clock::Since, so they judge what the earlier starts left behind.
 */
#include "game/core/LastSeen.h"

#include "tests/game/GameTest.h"

namespace {
// Starts of the game, each with what the device's clock says then.
class LastSeenTest : public GameTest {
protected:
    static constexpr int64_t kBuilt = kNoon - 30 * Clock::kDay;

    void Start(int64_t told) {
        Clock::Reset();
        Clock::SetNow(told);
        LastSeen::Begin(kBuilt);
        Frames(1);
    }
};
}

TEST_F(LastSeenTest, PaidTimeOutlivesAStartWithAClockFromBeforeTheGameWasBuilt) {
    // Whole days left of seven. Two days back is still later than kBuilt and is believed, so noon
    // plus three days then counts as five: 7 - 5 = 2.
    struct { int64_t told, left; } cases[]{
        {kNoon + Clock::kDay, 4},        // right
        {kNoon - 365 * Clock::kDay, 4},  // a year behind
        {0, 4},                          // as after an empty battery
        {kNoon - 2 * Clock::kDay, 2},    // a small jump costs what it says
    };
    for (auto [told, left] : cases) {
        Start(kNoon);
        int64_t hired = kNoon;
        Start(told);
        EXPECT_GE(Clock::Since(hired), 0);
        Start(kNoon + 3 * Clock::kDay);
        EXPECT_EQ((7 * Clock::kDay - Clock::Since(hired)) / Clock::kDay, left) << told;
    }
}

TEST_F(LastSeenTest, StaminaComesBackByAClockThatStaysWrong) {
    constexpr int64_t kNight = 9 * 3600, kYearBehind = kNoon - 365 * Clock::kDay;
    Start(kNoon);
    Start(kYearBehind);
    EXPECT_EQ(Clock::Now(), kNoon);
    App::Frame(kNight);
    EXPECT_EQ(Clock::Now(), kNoon + kNight) << "also while somebody plays";
    Start(kYearBehind + kNight);
    EXPECT_EQ(Clock::Now(), kNoon + kNight);
    // Three nights are 27 hours, more than the single day granted by the last check below, so that
    // limit holds for one step and not for the sum.
    for (int64_t night : {2, 3}) {
        Start(kYearBehind + night * kNight);
        EXPECT_EQ(Clock::Now(), kNoon + night * kNight);
    }
    Start(0);
    EXPECT_EQ(Clock::Now(), kNoon + 3 * kNight);
    Start(kYearBehind);
    EXPECT_EQ(Clock::Now(), kNoon + 3 * kNight + Clock::kDay) << "years that nobody has waited";
}
