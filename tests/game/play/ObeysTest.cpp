// Who only does what the game says, for a week: mornings, evenings, and a first evening that is longer.
//     DAYS=20 SEED=3 TRACE=1 build/game_tests --gtest_filter='ObedientPlayer.*'
// KEPT=FOLDER begins with the progress there, of a life that was born at BORN and goes on at NOW. TRACE=1 tells each piece of advice.
#include "ObedientPlayer.h"
#include "tests/game/calendar/PlannedCalendar.h"

TEST_F(ObedientPlayer, HasFiveFriendsAfterAWeek) {
    Random::Seed(uint64_t(Setting("SEED", 5)));
    int64_t midnight = Clock::Now() / Clock::kDay * Clock::kDay, born = midnight + 20 * 3600;
    const char* kept = std::getenv("KEPT");
    if (kept) {
        Store::Open(std::string(kept) + "/progress");
        born = std::stoll(std::getenv("BORN"));
        midnight = std::stoll(std::getenv("NOW")) / Clock::kDay * Clock::kDay;
        Clock::SetNow(midnight);
    }
    PlannedCalendar calendar(born);
    m_stride = 20;
    for (int day = 1; day <= Setting("DAYS", 7); ++day, midnight += Clock::kDay) {
        int minutes = 0;
        for (auto [hour, atMost] : day == 1 && !kept ? std::vector{std::pair{20, 45}} : std::vector{std::pair{8, 10}, {20, 25}}) {
            Clock::Shift(midnight + hour * 3600 - Clock::Now());
            calendar.Announce();
            Enter();
            m_tried.clear();
            minutes += Play(atMost * 60, 90, Obey) / 60;
        }
        std::cout << "day " << day << " minutes " << minutes << std::endl;
        Line(minutes * 60);
    }
    EXPECT_GE(player().roleLevel, 5);
}
