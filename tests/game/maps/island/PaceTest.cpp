#include <iomanip>
#include <iostream>
#include <span>

#include "IslandPlayer.h"

namespace {

constexpr int kHour = 3600;

// How far players get on an island before it sails away. An eager one looks in once an hour while they are awake, a casual one
// three times a day. Each of them sees it come at eight in the morning.
class PaceTest : public IslandPlayer {
protected:
    struct Day {
        int level, tasks, spent, found;
    };
    static constexpr int kEager[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14}, kCasual[] = {0, 5, 12};

    std::vector<Day> Live(Run run, std::span<const int> hours) {
        Visit(run);
        std::vector<Day> days;
        for (int day = 0; day * 24 * kHour < data.Island()->gameTime; ++day) {
            for (int hour = 0; hour < 24; ++hour) {
                if (std::ranges::find(hours, hour) != hours.end())
                    Play();
                Clock::Shift(kHour);
                Frames(65);
            }
            days.push_back({Info().starLevel, data.Island()->completetasknum, m_spent, Found()});
            if (data.Island()->typindex == LandActivityInfo::Stars)
                days.back().tasks = data.Island()->headPieceNum;
        }
        return days;
    }
    int Found() const { return data.GetTuJianComplete(data.GetTuJianList(data.IslandId())); }
    static void Print(int island, const char* who, const std::vector<Day>& days, int tasks) {
        std::cout << std::setw(6) << island << std::setw(8) << who;
        for (const Day& day : days)
            std::cout << "   " << std::setw(2) << day.level << "*" << std::setw(3) << day.tasks << "/" << tasks << std::setw(5) << day.spent << std::setw(4) << day.found;
        std::cout << "\n";
    }
};

}

TEST_F(PaceTest, EagerPlayersFinishOnTheLastDayAndOthersGetAGoodPart) {
    std::cout << "island     who   stars, tasks (or pieces of the statue), stamina spent and things found after each day\n";
    for (Run run : kOfEachKind) {
        SCOPED_TRACE(run.island);
        auto eager = Live(run, kEager);
        int tasks = run.kind == LandActivityInfo::Stars ? LandActivityInfo::kStatueParts : int(data.GetCurLandMainTaskInfos().size());
        Print(run.island, "eager", eager, tasks);
        EXPECT_EQ(eager.back().found, int(data.GetTuJianList(run.island).size())) << "the book, which wins the main prize";
        auto casual = Live(run, kCasual);
        Print(run.island, "casual", casual, tasks);
        EXPECT_LT(eager.front().level, IsolaStateInfo::kLastLevel);
        EXPECT_GE(eager.back().level, IsolaStateInfo::kLastLevel - 1);
        EXPECT_GE(eager.back().tasks, tasks - 1);
        EXPECT_GE(casual.back().level, 6);
        EXPECT_LT(casual.back().level, IsolaStateInfo::kLastLevel);
        EXPECT_GE(casual.back().tasks, tasks / 2);
    }
}
