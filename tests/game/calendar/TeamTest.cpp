/*
 * Lets a small racer report its points to a test server and checks what comes back. Report and
 * Look only send a question, and the answer is taken in during TestStore::Settle, so the tests
 * change the run or the player in between. An answer may be used only if it still belongs to the
 * run and the player that asked.
 */
#include "game/calendar/Team.h"

#include <gtest/gtest.h>

#include "engine/data/Store.h"
#include "game/core/GameData.h"
#include "tests/game/Player.h"
#include "tests/game/net/TestStore.h"

namespace {
// The team's standing is kept in plain fields, and the switches let a test decide whether the
// event is on and may be joined. The first two fields are mutable because the const Standing hands
// them out to be written.
struct Racer : Team {
    mutable int team = 0, place = 0;
    int points = 0, saved = 0;
    int64_t run = 1;
    bool on = true, joins = true;

    Fields Standing() const override { return {team, place, points}; }
    void SaveStanding() override { ++saved; }
    int64_t TeamRun() const override { return run; }
    bool Competes() const override { return on; }
    bool MayJoin() const override { return joins; }
    JoinTeamInfo Entry() const override {
        JoinTeamInfo entry;
        entry.activity_id = entry.activity_number = 500;  // which has begun on a server that is new
        return entry;
    }
};

class TeamTest : public testing::Test {
protected:
    void SetUp() override {
        Store::Open("");
        ReadNewPlayer();
        store = std::make_unique<TestStore>();
    }
    std::unique_ptr<TestStore> store;
    Racer racer;
};
}

TEST_F(TeamTest, TheServerHearsOfPointsAndTellsThePlace) {
    racer.joins = false;
    racer.Report();
    TestStore::Settle();
    EXPECT_EQ(racer.team, 0);
    racer.joins = true;
    // Reports at 1, 10 and 100 points, and the loop leaves 1000 behind, all before any answer.
    // Three reports lead to only two saves below.
    for (racer.points = 1; racer.points < 1000; racer.points *= 10)
        racer.Report();
    TestStore::Settle();
    EXPECT_GT(racer.team, 0);
    EXPECT_EQ(racer.place, 1) << "the last points count, though they changed on the way";
    EXPECT_EQ(racer.Members().size(), 20u);
    EXPECT_EQ(racer.saved, 2);

    // An answer that comes when the next run is on belongs to nobody.
    racer.place = 0;
    racer.Look();
    racer.run = 2;
    TestStore::Settle();
    EXPECT_EQ(racer.place, 0);
    racer.team = 0;
    racer.Report();
    racer.run = 3;
    TestStore::Settle();
    EXPECT_EQ(racer.team, 0);
    racer.Report();
    racer.run = 4;
    // This report is made while that of run 3 is still on its way. The old answer is dropped, but
    // the new question must not be lost with it.
    racer.Report();
    TestStore::Settle();
    EXPECT_GT(racer.team, 0) << "its own report follows";
    racer.on = false;
    racer.team = 0;
    racer.Report();
    TestStore::Settle();
    EXPECT_EQ(racer.team, 0) << "it is over";
}

TEST_F(TeamTest, NobodyGetsWhatSomebodyElseHasAskedFor) {
    racer.points = 5;
    racer.Report();
    TestStore::Settle();
    // The event is over for this racer, so its places are asked for once more and then stand.
    racer.on = false;
    racer.Look();
    TestStore::Settle();
    ASSERT_TRUE(racer.PlacesStand());
    Hooks::playerChanged();
    EXPECT_FALSE(racer.PlacesStand()) << "the place that stands here now is an old one";
    EXPECT_TRUE(racer.Members().empty());

    racer.place = 0;
    // The one delayed answer leaves time for another player to sign in before it arrives.
    store->server.Break("v1/ActivityTeam/getRankingListData", {.delay = 0.3f, .times = 1});
    racer.Look();
    TestStore::SignIn("bella");
    EXPECT_EQ(racer.place, 0);

    racer.on = true;
    const int team = racer.team;
    store->server.Break("v1/ActivityTeam/joinTeamToRefreshIntegral", {.delay = 0.3f, .times = 1});
    racer.team = 0;
    racer.Report();
    TestStore::SignIn("anna");
    EXPECT_EQ(racer.team, 0) << "it is Bella's";
    // Asked for by the player who is signed in now, the answer counts and gives the team from
    // before.
    racer.Report();
    TestStore::Settle();
    EXPECT_EQ(racer.team, team);
}

TEST_F(TeamTest, PlacesHaveTheirRows) {
    struct Row {
        int index;
    };
    std::vector<Rec<Row>> rows;
    for (int i = 1; i <= 4; ++i)
        rows.push_back(std::make_shared<Row>(Row{i}));
    EXPECT_FALSE(Team::PrizeOf(rows, 0));
    EXPECT_EQ(Team::PrizeOf(rows, 3)->index, 3);
    // Place 0 means no place and has no prize. A place beyond the last of the four rows, such as
    // 17, gets the last row.
    EXPECT_EQ(Team::PrizeOf(rows, 17)->index, 4);
}
