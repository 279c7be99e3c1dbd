/*
 * Follows one stamina count through spending, waiting, a clock put back and a gift beyond the
 * limit.
 */
#include "game/core/Stamina.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"

TEST(StaminaTest, ComesBackByItselfUpToItsLimit) {
    Clock::SetNow(1700000000);
    int amount = 75;
    int64_t since = 0;
    Stamina stamina{amount, since, 75, 180};
    EXPECT_EQ(stamina.Next(), 0);
    stamina.Add(-3);
    // One step of 180 seconds fits into 200: 75 - 3 - 1 + 1 = 72, and the 20 seconds over leave
    // 160.
    Clock::Shift(200);
    stamina.Add(-1);
    EXPECT_EQ(stamina.Recover(), 1);
    EXPECT_EQ(amount, 72);
    EXPECT_EQ(stamina.Next(), 160) << "what is left of a step counts for the next";
    Clock::Shift(-5000);
    EXPECT_EQ(stamina.Recover(), 0);
    EXPECT_EQ(stamina.Next(), 180) << "a clock that was put back takes nothing away, and gives nothing";
    // Three are missing, 3 * 180.
    EXPECT_EQ(stamina.UntilFull(), 540);
    Clock::Shift(5000);
    EXPECT_EQ(stamina.Recover(), 3);
    stamina.Add(40);
    EXPECT_EQ(stamina.Recover(), 0);
    EXPECT_EQ(amount, 115) << "a gift may go beyond it";
    Clock::Reset();
}
