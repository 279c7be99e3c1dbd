// A first week of somebody who only does what the game says: a long evening, and then mornings and evenings.
//     DAYS=20 SEED=3 TRACE=1 build/game_tests --gtest_filter='ObedientPlayer.*'
// KEPT=FOLDER goes on with the progress there, of a life that began at BORN, on the morning of NOW.
#include "ObedientPlayer.h"
#include "tests/game/calendar/PlannedCalendar.h"

TEST_F(ObedientPlayer, HasFriendsAfterAWeek) {
    Random::Seed(uint64_t(Setting("SEED", 5)));
    int64_t midnight = Clock::Now() / Clock::kDay * Clock::kDay, born = midnight + 20 * 3600;
    const char* kept = std::getenv("KEPT");
    if (kept) {
        Store::Open(std::string(kept) + "/progress");
        born = std::stoll(std::getenv("BORN"));
        midnight = std::stoll(std::getenv("NOW")) / Clock::kDay * Clock::kDay;
        Clock::SetNow(midnight);
    }
    const PlannedCalendar calendar(born);
    m_stride = 20;
    for (int day = 1; day <= Setting("DAYS", 7); ++day, midnight += Clock::kDay)
        for (auto [hour, minutes] : day == 1 && !kept ? std::vector{std::pair{20, 45}} : std::vector{std::pair{8, 10}, {20, 25}}) {
            Clock::Shift(midnight + hour * 3600 - Clock::Now());
            calendar.Announce();
            Enter();
            m_tried.clear();
            Line(Play(minutes * 60, 90, Obey));
        }
    EXPECT_TRUE(m_useless.empty()) << "they have followed something in vain";
    for (auto hinder : {KeepAllBusy, FillLand}) {
        hinder();
        AskForAll();
        RemoveHouses();
    }
    if (!kept) {
        EXPECT_GE(player().roleLevel, 6) << "eight lives had six to eight friends by then";
    }
}
