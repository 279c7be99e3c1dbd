/*
 * Asks for two maps before and after two shifts of nine hours: each shift opens just one more, and
 * asking twice in between changes nothing.
 */
#include "game/maps/OwnEvening.h"

#include "tests/game/GameTest.h"

using OwnEveningTest = GameTest;

TEST_F(OwnEveningTest, TwoMapsThatWereReachedTogetherOpenOnTwoDays) {
    const auto open = [] {
        std::string maps;
        for (const char* map : {"one", "two"})
            maps += HasSleptOnIt(map) ? map : "";
        return maps;
    };
    EXPECT_EQ(open(), "");
    Clock::Shift(9 * 3600);
    EXPECT_EQ(open(), "one");
    EXPECT_EQ(open(), "one");
    Clock::Shift(9 * 3600);
    EXPECT_EQ(open(), "onetwo");
}
