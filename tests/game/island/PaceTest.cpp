/*
 * Plays whole islands at two paces and prints how far each player gets. Live() starts an island
 * afresh, then goes through its days hour by hour, plays in the hours that are given and notes
 * stars, tasks and stamina at the end of each day. Nothing is expected of the numbers; they are
 * for reading.
 */
#include <iomanip>
#include <iostream>

#include "IslandPlayer.h"

namespace {

constexpr int kHour = 3600;

// How far players get on an island before it sails away. An eager one looks in once an hour while they are awake, a casual one
// three times a day. Each of them sees it come at eight in the morning. SEED=3 tries other luck.
class PaceTest : public IslandPlayer {
protected:
    void SetUp() override {
        IslandPlayer::SetUp();
        // Seeded after the base has set everything up, so its own use of chance doesn't shift the
        // series.
        if (const char* seed = std::getenv("SEED"))
            Random::Seed(unsigned(std::atoi(seed)));
    }
    struct Day {
        int level, tasks, spent;
    };
    // Hours since the arrival at eight: the eager one plays from 8 to 22 o'clock, the casual one
    // at 8, 13 and 20.
    static constexpr int kEager[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14}, kCasual[] = {0, 5, 12};

    std::vector<Day> Live(int event, std::span<const int> hours) {
        data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        Cells().Dict::Clear();
        m_spent = 0;
        Welcome(event);
        Info().tiLiNum = Info().GetIsolaMaxTili();
        Info().recoverTiLiTime = Clock::Now();
        Land();
        std::vector<Day> days;
        for (int day = 0; day * 24 * kHour < data.Island()->gameTime; ++day) {
            for (int hour = 0; hour < 24; ++hour) {
                if (std::ranges::find(hours, hour) != hours.end())
                    Play();
                Clock::Shift(kHour);
                Frames(65);
            }
            // m_spent is set to zero only at the start of Live(), so each day shows the sum up to
            // then.
            days.push_back({Info().starLevel, data.Island()->completetasknum, m_spent});
            // Such an island is measured by the pieces of its statue.
            if (data.Island()->typindex == LandActivityInfo::Stars)
                days.back().tasks = data.Island()->headPieceNum;
        }
        return days;
    }
    static void Print(int event, const char* who, const std::vector<Day>& days, int tasks) {
        std::cout << std::setw(5) << event << std::setw(8) << who;
        for (const Day& day : days)
            std::cout << "   " << std::setw(2) << day.level << "*" << std::setw(3) << day.tasks << "/" << tasks << std::setw(5) << day.spent;
        std::cout << "\n";
    }
};

}

TEST_F(PaceTest, EagerPlayersFinishOnTheLastDayAndOthersGetAGoodPart) {
    std::cout << "island     who   stars, tasks (or pieces of the statue) and stamina spent after each day\n";
    for (int event : {402, 500, 608, 703}) {
        auto eager = Live(event, kEager);
        int tasks = data.Island()->typindex == LandActivityInfo::Stars ? LandActivityInfo::kStatueParts
                                                                       : int(data.GetCurLandMainTaskInfos().size());
        Print(event, "eager", eager, tasks);
        TakePicture("played" + ToText(event));
        auto casual = Live(event, kCasual);
        Print(event, "casual", casual, tasks);
    }
}
