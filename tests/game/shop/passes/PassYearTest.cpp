// A year in which seasons, passes and coasts follow each other, played by three people. Every gift is counted.
#include "PassTest.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/rows/SeasonRewardInfo.h"
#include "game/events/coast/SeaboardEvent.h"

namespace {
struct Habit {
    const char* name;
    std::function<bool(int day)> plays;
    int points;  // for the pass, on a day of play
    int things;  // of a season, as far as there is time: one every three days of play
    int parts;   // of a coast, on a day of play
    bool buys;
};

constexpr int kOfCoast = 1000000;

class PassYearTest : public PassTest, public testing::WithParamInterface<Habit> {
protected:
    void SetUp() override {
        PassTest::SetUp();
        SeaboardEvent::Instance().state.Clear();
        // What is given counts, not what it is: a gem for each of the pass, a coin for each of a season, and a thousand if golden.
        // Coasts give a million coins each time.
        Replaced::gift.Add(1000, &m_counted, [](int event, int, bool golden, std::vector<ItemReawrdInfo>& gift) {
            gift = {{event == MonthlyPass::kId ? 2075 : 2015, event == SeaboardEvent::kInTurn ? kOfCoast : golden ? 1000 : 1}};
        });
    }
    static void Plan(int id, int first, int every, const char* days) {
        auto entry = std::make_shared<ActivityServerInfo>();
        entry->activity_number = id;
        entry->scope = 1;
        entry->activity_param = days;
        for (int day = first; day < 364; day += every)
            entry->activity_time += ToText(Clock::Now() + day * kDay) + ",";
        CommondInfo::activityDic[id] = entry;
    }
    // Levels for so many points, golden ones too
    int Gifts(int points, bool golden) const {
        int levels = 0;
        for (const auto& level : pass.Levels())
            if ((points -= level->needJf) >= 0)
                ++levels;
            else
                break;
        return levels * (golden ? 1001 : 1);
    }

private:
    struct : Living {
    } m_counted;
};
}

static const Habit kHabits[] = {
    {"eager", [](int) { return true; }, 350, 7, 2, true},
    {"casual", [](int day) { return day % 3 == 0; }, 150, 7, 3, false},
    {"absent", [](int day) { return day < 12 || (day > 250 && day < 262) || day > 355; }, 200, 7, 1, true},
};
INSTANTIATE_TEST_SUITE_P(Players, PassYearTest, testing::ValuesIn(kHabits), [](const auto& player) { return player.param.name; });

TEST_P(PassYearTest, EachPointAndGiftIsAccountedFor) {
    const Habit& habit = GetParam();
    Plan(Season::kId, 0, 196, "28,28,28,28,28,28,28");
    Plan(MonthlyPass::kId, 3, 28, "28");
    Plan(SeaboardEvent::kOnce, 6, 28, "7");
    Plan(SeaboardEvent::kInTurn, 20, 28, "7");
    SeaboardEvent& coast = SeaboardEvent::Instance();
    int gems = player().zuanShi, coins = player().gold, expectedGems = 0, expectedCoins = 0, passes = 0, seasons = 0, surprises = 0;
    int64_t seasonBegan = 0, passBegan = 0;
    int points = 0, made = 0, played = 0;
    auto endPass = [&] {
        expectedGems += passBegan ? Gifts(points, habit.buys) : 0;
        points = 0;
    };
    auto endSeason = [&] {
        expectedCoins += seasonBegan ? (made + 1) * (habit.buys ? 1001 : 1) : 0;
        made = 0;
    };
    for (int day = 0; day < 364; ++day, Clock::Shift(kDay)) {
        if (!habit.plays(day))
            continue;
        Meet();
        ASSERT_TRUE(season.IsOpen());
        if (season.seasonInfo->Began() != seasonBegan) {
            endSeason();
            EXPECT_FALSE(season.HasPass());
            seasonBegan = season.seasonInfo->Began();
            ++seasons;
            if (habit.buys)
                season.BuyPass();
        }
        if (pass.Run() && pass.Run()->opentime != passBegan) {
            endPass();
            EXPECT_FALSE(pass.HasPass());
            passBegan = pass.Run()->opentime;
            ++passes;
            if (habit.buys)
                pass.BuyPass();
        }
        if (++played % 3 == 0 && made < habit.things)
            Make(season.Row()->itemList.at(size_t(made++)));
        for (int part = 0; part < habit.parts && coast.IsOpen() && !coast.ActivitySeaboardAllPart(); ++part) {
            coast.AddPoints(1);
            expectedCoins += kOfCoast;
        }
        if (pass.Run()) {
            pass.AddPoints(habit.points);
            points += habit.points;
            surprises = std::max(surprises, pass.Run()->rewardtimes);
        }
    }
    CommondInfo::activityDic.Clear();
    Later(60 * kDay);
    endPass();
    endSeason();
    EXPECT_FALSE(season.HasRun());
    EXPECT_FALSE(pass.HasRun());
    EXPECT_FALSE(coast.HasRun());
    EXPECT_EQ(player().zuanShi - gems, expectedGems);
    EXPECT_EQ(player().gold - coins, expectedCoins);
    std::printf("%s: %d seasons, %d passes, %zu coasts, %d gifts of seasons, %d of passes, %d of coasts, up to %d surprises\n",
                habit.name, seasons, passes, coast.state->seaboardAcquireds.size(), expectedCoins % 1000, expectedGems % 1000,
                expectedCoins / kOfCoast, surprises);
}
