/*
 * Measures how fast simulated players get on, for one island of each kind, and holds the result to
 * limits. Live plays through an island's whole time with visits at given hours and notes the
 * standing after each day. MiddleLife does so seven times and takes the median of each number,
 * which the test at the end compares for eager and casual players. The tables it prints show every
 * life, so that a change of balance can be read from them.
 */
#include <algorithm>
#include <array>
#include <iomanip>
#include <iostream>
#include <span>

#include "IslandPlayer.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandTasks.h"

namespace {

constexpr int kHour = 3600;

// How far players get on an island before it sails away. An eager one looks in once an hour while they are awake, a casual one
// three times a day for some ten minutes. Each of them sees it come at eight in the morning.
class PaceTest : public IslandPlayer {
protected:
    // The standing at the end of a day, added up since arrival and not the gain of that day alone.
    struct Day {
        int level, tasks, spent, found, stars;
    };
    // With pet cards, whose packs take the place of some gifts
    void SetUp() override {
        IslandPlayer::SetUp();
        PetSystemCtl::petOfAlbum.Add(&m_album, [] { return PetSystemCtl::kFirstPet; });
    }

    // Hours since arrival at eight: 0, 5 and 12 are eight in the morning, one in the afternoon and
    // eight in the evening. The eager one ends with 14, at ten.
    static constexpr int kEager[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14}, kCasual[] = {0, 5, 12};

    // Trees take a minute or two, for which one waits.
    void Stay(int minutes) {
        for (int i = 0; i < minutes; ++i) {
            Play();
            Clock::Shift(60);
            Frames(65);
        }
    }
    std::vector<Day> Live(Run run, std::span<const int> hours, int minutes) {
        Visit(run);
        std::vector<Day> days;
        for (int day = 0; day * 24 * kHour < data.Island()->gameTime; ++day) {
            for (int hour = 0; hour < 24; ++hour) {
                if (std::ranges::find(hours, hour) != hours.end())
                    Stay(minutes);
                // The minutes of a stay have already passed on the clock, so they are taken off:
                // after ten minutes 3600 - 600 = 3000 seconds remain, and a day keeps its 24
                // hours.
                Clock::Shift(kHour - 60 * (std::ranges::find(hours, hour) != hours.end() ? minutes : 0));
                Frames(65);
            }
            days.push_back({Info().starLevel, data.Island()->completetasknum, m_spent, Found(), Stars()});
            // Here the pieces of the statue are what counts, so they replace the number of tasks.
            if (data.Island()->typindex == LandActivityInfo::Stars)
                days.back().tasks = data.Island()->headPieceNum;
        }
        return days;
    }
    // Luck decides much on a single visit: of seven lives the middle one counts, in everything.
    std::vector<Day> MiddleLife(Run run, const char* who, std::span<const int> hours, int minutes, int tasks) {
        std::array<std::vector<Day>, 7> lives;
        for (auto& days : lives)
            Print(run.island, who, days = Live(run, hours, minutes), tasks);
        std::vector<Day> middle = lives[0];
        // Each number is taken for itself: the fourth of seven sorted values, day by day. A row
        // may therefore mix several lives.
        for (size_t day = 0; day < middle.size(); ++day)
            for (int Day::*what : {&Day::level, &Day::tasks, &Day::spent, &Day::found, &Day::stars}) {
                std::array<int, lives.size()> values;
                std::ranges::transform(lives, values.begin(), [&](const auto& days) { return days[day].*what; });
                std::ranges::sort(values);
                middle[day].*what = values[lives.size() / 2];
            }
        return middle;
    }
    int Found() const { return IslandFinds::GetTuJianComplete(IslandFinds::GetTuJianList(data.IslandId())); }
    // All that were won there
    int Stars() {
        // Adds what each level reached has cost to the stars at hand, since starNum alone does not
        // hold those already used for levels.
        int stars = Info().starNum;
        for (int level = 1; level <= Info().starLevel; ++level)
            stars += IslandRows::GetLandStarLevelInfo(level, data.IslandId())->needStar;
        return stars;
    }
    static void Print(int island, const char* who, const std::vector<Day>& days, int tasks) {
        std::cout << std::setw(6) << island << std::setw(8) << who;
        for (const Day& day : days)
            std::cout << "   " << std::setw(2) << day.level << "*" << std::setw(3) << day.tasks << "/" << tasks << std::setw(5) << day.spent << std::setw(4) << day.found << std::setw(5) << day.stars;
        std::cout << "\n";
    }

    Living m_album;
};

}

TEST_F(PaceTest, WhoeverComesThreeTimesADayWinsThePrizeOnTheLastOne) {
    std::cout << "island     who   stars, tasks (or pieces of the statue), stamina spent and things found after each day\n";
    for (Run run : kOfEachKind) {
        SCOPED_TRACE(run.island);
        // The visit has to come first, as the list of tasks is that of the current island.
        Visit(run);
        const int tasks = run.kind == LandActivityInfo::Stars ? LandActivityInfo::kStatueParts : int(IslandTasks::GetCurLandMainTaskInfos().size());
        auto eager = MiddleLife(run, "eager", kEager, 1, tasks), casual = MiddleLife(run, "casual", kCasual, 10, tasks);
        const int all = int(IslandFinds::GetTuJianList(run.island).size());
        for (const auto& days : {eager, casual}) {
            EXPECT_EQ(days.back().found, all) << "the book, which wins the main prize";
            EXPECT_GE(days.back().level, IsolaStateInfo::kLastLevel - 1);
            EXPECT_LT(days.front().level, IsolaStateInfo::kLastLevel) << "something is left for the next day";
        }
        EXPECT_LT(casual.front().found, all) << "who looks in now and then, has something to find on the next day, too";
        EXPECT_LE(casual.front().level, IsolaStateInfo::kLastLevel - 2);
        // The last day of the first two thirds: with six days that is index 6 * 2 / 3 - 1 = 3, the
        // fourth day.
        EXPECT_LT(casual[casual.size() * 2 / 3 - 1].level, IsolaStateInfo::kLastLevel) << "the last days bring the last star";
        EXPECT_GE(eager.back().tasks, tasks - 1);
        EXPECT_GE(casual.back().tasks, tasks * 2 / 3);
    }
}
