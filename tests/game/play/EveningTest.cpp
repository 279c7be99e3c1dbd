/*
 * Lets a simulated player play for some hours, two by default, and prints where everything came
 * from and went. Then it checks that the sources didn't dry up, that progress was made and idle
 * time stayed short, and that the next morning offers enough to do.
 */
#include "HonestPlayer.h"

// With SEED=NUMBER in the environment another evening, with HOURS=3 a longer one.
TEST_F(HonestPlayer, HasAnEveningThatNobodyWantsToEnd) {
    Random::Seed(uint64_t(Setting("SEED", 5)));
    int hours = Setting("HOURS", 2);
    Play(hours * 3600, hours * 3600);
    Sums("actions", m_done);
    Sums("minutes without anything to do, for want of", m_idle, 20);
    Sums("experience came from", m_learnt);
    Sums("coins came from", m_earned);
    Sums("coins went into", m_spent);
    Sums("gems went into", m_gems);
    Sums("stamina came from", m_rested);
    Sums("stamina went into", m_tired);
    Sums("energy came from", m_lit);
    // About half of what an hour brings: less means that something has dried up.
    const struct {
        const char* what;
        std::map<std::string, int>& sums;
        // Amounts for one hour: fogs at 100 must bring 200 in two hours. The limits for level,
        // maps and gold below don't grow with HOURS.
        std::map<std::string, int> least;
    } kSources[]{{"experience", m_learnt, {{"felled", 250}, {"fogs", 100}, {"harvest", 250}, {"merges", 450}}},
                 {"coins", m_earned, {{"harvest", 600}, {"merges", 1000}, {"taps", 500}}},
                 {"stamina", m_rested, {{"harvest", 100}}},
                 {"energy", m_lit, {{"harvest", 150}, {"taps", 100}}}};
    for (const auto& [what, sums, least] : kSources)
        for (const auto& [source, sum] : least)
            EXPECT_GE(sums[source], sum * hours) << what << " from " << source;
    EXPECT_GE(player().playerLevel, 9) << "the zoo waits for them at the end of it";
    EXPECT_GE(player().openMapTypeList.size(), 10u);
    EXPECT_LE(IdleMinutes(), 15 * hours) << "a quarter of the time, for somebody who merges by fives and never dawdles";
    EXPECT_LE(player().gold, 10000) << "an hour's earnings, and nothing to buy";
    Clock::Shift(8 * 3600);
    Enter();
    int minutes = Play(1800, 180) / 60;
    std::cout << "the next morning lasts " << minutes << " minutes" << std::endl;
    // The division drops part minutes, so 359 seconds count as 5 and fail.
    EXPECT_GE(minutes, 6);
}
