/*
 * Tests the mole game on two levels: the rules alone, with a Walker that holds its own data, and
 * the whole event with hammers, dialog and payment. A level is a row of doors. Knock opens one and
 * tells who was behind it, and once the mole is found the level can be left, which pays its prize
 * and lays out the next. Large loops over many runs check the chances and print tables of how far
 * hammers lead. The others look at restarts, damaged data, quick taps and the end of the event.
 */
#include <iostream>
#include <map>

#include "engine/core/Random.h"
#include "engine/data/Store.h"
#include "game/core/Deliveries.h"
#include "game/core/GameData.h"
#include "game/events/chestnuts/WhackMoleEvent.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Rewards.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/calendar/Lawn.h"

namespace {
struct Walker {
    // Has to stand before the burrows, which are bound to its fields: members are set up in this
    // order, and what a test later writes into the run is what the burrows see.
    WhackMoleData run;
    Burrows wood{{run.level, run.hasLiziLevel, *run.shakenInfo, run.rewardPool, run.shakenState}};
    int hammers = 0, chestnuts = 0;

    Walker() {
        wood.HideChestnuts();
        wood.NextLevel();
    }
    // From the left to the right, until the mole is found: how many doors that took
    int Level() {
        int knocks = 0;
        for (int door = 0; !wood.IsMoleFound(); ++door, ++knocks)
            if (Burrows::Found found = wood.Knock(door); found.who == Burrows::Chestnut)
                ++chestnuts;
            else if (found.who == Burrows::Closed)
                return 0;
        hammers += knocks;
        wood.NextLevel();
        return knocks;
    }
};

// Needs no announced event, as each Walker brings its own run.
class BurrowsTest : public GameTest {};

class ChestnutsTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Announce(56);
        Quiet();
    }
    void TearDown() override {
        event.run.Clear();
        EventTest::TearDown();
    }
    // The loop ends only with the mole, and knocks cost hammers, so enough of them must be held
    // before; nine are added where it is called.
    void FindMole() {
        for (int door = 0; !event.Wood().IsMoleFound(); ++door)
            event.Knock(door);
    }
    // Behind the doors of others
    void OpenWithCoins(int hammers) {
        event.hammers.Add(hammers);
        // The same coins lie behind all three doors, so each knock brings 30, whatever the order.
        event.run->rewardPool = {"2015", "2015", "2015"};
        event.run->shakenInfo->itemList = "2015";
        event.run->shakenInfo->itemNum = "30";
        event.Open();
        Play(1.5f);
    }
    WhackMoleEvent& event = WhackMoleEvent::Instance();
};
}

// The table tells designers how far hammers lead. One takes 34 stamina of the land.
TEST_F(BurrowsTest, AThousandWalkersFindEveryMoleAndAllChestnuts) {
    constexpr int kRuns = 1000, kLevels = 24;
    std::map<int, int> hammers, most;
    for (int run = 0; run < kRuns; ++run) {
        // The number of the run is its seed, so a failure that names the run can be played again.
        Random::Seed(uint64_t(run));
        Walker walker;
        for (int level = 1; level <= kLevels; ++level) {
            int knocks = walker.Level();
            ASSERT_GT(knocks, 0) << run << " at " << level;
            // walker.hammers is a running total, so the table shows what it takes from the start
            // to the end of a level, and not for that level alone.
            hammers[level] += walker.hammers;
            most[level] = std::max(most[level], walker.hammers);
        }
        ASSERT_EQ(walker.chestnuts, 12) << run;
    }
    for (int level = 4; level <= kLevels; level += 4)
        std::cout << "level " << level << ": " << hammers[level] / kRuns << " hammers, at most " << most[level] << "\n";
}

// With 3, 4 and 5 burrows and as many who hide; the last one is certain.
TEST_F(BurrowsTest, TheMoleComesOutAsOftenAsItIsTold) {
    constexpr int kTries = 20000;
    // Each chance holds for those who get as far as that door. With 10, 30 and 100 the mole is
    // behind the first door in 10 of 100 levels, behind the second in 27 and behind the third in
    // 63.
    const std::vector<int> kChances[] = {{10, 30, 100}, {10, 20, 30, 100}, {10, 15, 20, 25, 100}};
    for (const std::vector<int>& chances : kChances) {
        std::vector<int> asked(chances.size()), came(chances.size());
        for (int i = 0; i < kTries; ++i) {
            Walker walker;
            // One mole and otherwise empty burrows: a chestnut in the pool would hold the mole
            // back and shift the chances.
            walker.run.rewardPool.assign(chances.size(), "kong");
            walker.run.rewardPool.front() = "good";
            walker.run.shakenState.assign(chances.size(), Burrows::Closed);
            walker.run.shakenInfo->sahkenNum = int(chances.size());
            for (int door = 0; !walker.wood.IsMoleFound(); ++door) {
                ++asked[size_t(door)];
                came[size_t(door)] += walker.wood.Knock(door).who == Burrows::Mole;
            }
        }
        for (size_t door = 0; door < chances.size(); ++door)
            EXPECT_NEAR(100. * came[door] / asked[door], chances[door], 1.5) << chances.size() << " burrows, door " << door;
    }
}

TEST_F(BurrowsTest, TheMoleWaitsForTheChestnutAndNobodyOpensTwice) {
    for (int seed = 0; seed < 200; ++seed) {
        Random::Seed(uint64_t(seed));
        Walker walker;
        walker.run.rewardPool = {"good", "lizi", "kong"};
        bool chestnut = false;
        for (int door = 0; !walker.wood.IsMoleFound(); ++door) {
            Burrows::State who = walker.wood.Knock(door).who;
            chestnut |= who == Burrows::Chestnut;
            ASSERT_TRUE(chestnut || who != Burrows::Mole);
            // A second knock at an open door changes nothing, whoever was behind it.
            ASSERT_EQ(walker.wood.Knock(door).who, Burrows::Closed);
        }
        ASSERT_EQ(walker.wood.Knock(2).who, Burrows::Closed) << "the level is over";
    }
}

// The log is for those who come often, the track for everybody.
TEST_F(ChestnutsTest, HasGiftsForEverybodyUntilItsEnd) {
    constexpr int kDays = 4;
    auto play = [this](Crowd& crowd, int stamina) {
        Lawn lawn;
        int spent = 0, chestnuts = 0;
        // The first function starts a new player with an empty lawn and a new run. The second does
        // one piece of work, writes the gifts reached so far and returns the stamina it took.
        crowd.Play([&] {
            lawn = {};
            spent = 0;
            event.run = std::make_shared<WhackMoleData>();
            event.run->openTime = Clock::Now();
            event.Wood().HideChestnuts();
            event.Wood().NextLevel();
        }, [&](int& gifts) {
            constexpr int kTree = 5;
            // Days are counted in stamina. With 100 a day, 0 and 102 lie at the start of a day and
            // bring hammers, 50 doesn't, and 400 is past the fourth day.
            if (spent % stamina < kTree && spent / stamina < kDays)
                event.hammers.Add(2);  // the caretaker's
            int step = lawn.WorkOff(12401, 12403);
            // When the lawn has nothing left to work off, the stamina goes into a tree, so that
            // time still moves on.
            if (step == 0)
                step = kTree;
            spent += step;
            Hooks::tiLiSpent(MapKind::Main, step);
            // The number of doors can change from level to level, so the counter is wrapped to the
            // present row. Leaving after every knock is harmless, as it gives nothing until the
            // mole has been found.
            for (int door = 0; event.hammers.Held() > 0; ++door) {
                if (Burrows::Found found = event.Knock(door % int(event.run->shakenState.size())); found.thing.itemNum)
                    lawn.Keep({found.thing});
                lawn.Keep(event.LeaveLevel());
            }
            event.AddPoints(lawn.Merge(12421, 12428));
            gifts = event.run->rewardLevel;
            chestnuts = event.run->getLiziNum;
            return step;
        });
        std::cout << "the last one has found " << chestnuts << " chestnuts and door " << event.run->level << "\n";
    };
    ExpectGiftsForAll(int(event.Levels().size()), kDays, play);
}

TEST_F(ChestnutsTest, ThePrizeIsPaidOnceWheneverThePlayerLeaves) {
    event.hammers.Add(9);
    FindMole();
    std::vector<ItemReawrdInfo> prize = event.Wood().Prize();
    event.run.Read();  // a kill while the mole comes out
    ASSERT_TRUE(event.Wood().IsMoleFound());
    EXPECT_EQ(event.LeaveLevel().size(), prize.size());
    EXPECT_TRUE(event.LeaveLevel().empty());
    // Read back once more to see that the step to the next level was stored, and not just made in
    // memory.
    event.run.Read();
    EXPECT_EQ(event.run->level, 2);
    EXPECT_FALSE(event.Wood().IsMoleFound());
}

TEST_F(ChestnutsTest, ADamagedLevelBeginsAnew) {
    // A missing level and a negative one both become 1, while a valid 7 is kept though the rest of
    // its level is gone. The last case also has fewer things than doors.
    struct { const char* damage; int level; } const kCases[] = {
        {R"({"openTime":4000000000})", 1}, {R"({"openTime":5,"level":7,"shakenInfo":null})", 7},
        {R"({"openTime":5,"level":-9,"rewardPool":["good","kong"],"shakenState":[-1,0,0]})", 1}};
    for (const auto& c : kCases) {
        Store::SetText("whackmoledata", c.damage);
        event.run.Read();
        EXPECT_EQ(event.run->level, c.level) << c.damage;
        EXPECT_FALSE(event.run->hasLiziLevel.empty()) << c.damage;
        // All doors are knocked at, so wherever the repaired level has put the mole, it must turn
        // up.
        for (int door = 0; door < int(event.run->shakenState.size()); ++door)
            event.Wood().Knock(door);
        EXPECT_TRUE(event.Wood().IsMoleFound()) << c.damage;
    }
}

TEST_F(ChestnutsTest, AFingerKnocksUntilTheMoleOpens) {
    event.Open();
    Play(1.6f);
    TakePicture("free-hammers");
    EXPECT_EQ(event.hammers.Held(), 2);
    event.hammers.Add(9);
    Play(1);
    TakePicture("wood");
    // The first level has three doors and the last one is certain, so three knocks are enough. The
    // loop stops earlier when the level has changed.
    for (int door = 0; door < 3 && event.run->level == 1; ++door) {
        TapOn("WhackMoleDlg/view/burrows/" + ToText(door) + "/door");
        Play(1.2f);
        TakePicture("door" + ToText(door));
        Play(3);
    }
    EXPECT_EQ(event.run->level, 2);
    TakePicture("won");
    TapOn("WhackMoleLevelReward/view/button");
    Play(1);
}

// On the next day some stand open already.
TEST_F(ChestnutsTest, TheArrowPointsAtADoorThatIsClosed) {
    event.run->shakenState[0] = Burrows::Nobody;
    Clock::Shift(Clock::kDay);  // free hammers come once a day
    event.Open();
    Play(1.6f);
    EXPECT_FLOAT_EQ(Scene::Find("buttonArrow")->Position().x, Scene::Find("WhackMoleDlg/view/burrows/1")->Position().x);
}

// Whatever was found is seen, also by who doesn't wait for it.
TEST_F(ChestnutsTest, WhoLeavesInTheMiddleOfAKnockSeesWhatTheyHaveFound) {
    OpenWithCoins(1);
    // Two counts of the same gold: what the player owns rises with the knock, what is shown
    // follows later.
    const int gold = player().gold, shown = GameData::Instance().UIInfo.gold;
    TapOn("WhackMoleDlg/view/burrows/0/door");
    EXPECT_EQ(player().gold, gold + 30);
    Close("WhackMoleDlg");
    Play(4);
    EXPECT_EQ(GameData::Instance().UIInfo.gold, shown + 30);
}

TEST_F(ChestnutsTest, AQuickHandIsHeardAtEachDoor) {
    OpenWithCoins(5);
    const int gold = player().gold, hammers = event.hammers.Held();
    // No time passes between the taps, so the second and third come while the first door is still
    // opening.
    for (int door = 0; door < 3; ++door)
        TapQuicklyOn("WhackMoleDlg/view/burrows/" + ToText(door) + "/door");
    EXPECT_EQ(hammers - event.hammers.Held(), 3);
    EXPECT_EQ(player().gold, gold + 90);
    Play(3);
    for (int door = 0; door < 3; ++door)
        EXPECT_TRUE(Scene::Find("WhackMoleDlg/view/burrows/" + ToText(door) + "/leaves")) << door;
}

// Nobody wants to find the land under a dozen planes with one thing in each.
TEST_F(ChestnutsTest, TheMoleWhoHasBeenFoundIsBehindNoOtherDoor) {
    event.hammers.Add(5);
    event.Open();
    Play(4);
    for (const char* who : {"kong", "good"}) {
        // With a single thing in the pool the outcome of the knock is settled: nothing behind door
        // 0, then the mole behind door 1.
        event.run->rewardPool = {who};
        TapQuicklyOn(std::string("WhackMoleDlg/view/burrows/") + (*who == 'k' ? "0" : "1") + "/door");
    }
    ASSERT_TRUE(event.Wood().IsMoleFound());
    Play(1.7f);
    EXPECT_NE(Scene::Find("WhackMoleDlg/view/corner/host")->At<Label>("said/text").GetText(), Texts::Of(92123));
}

TEST_F(ChestnutsTest, AllThatIsWonInAVisitLeavesInOnePlane) {
    constexpr int kFinds = 4, kCarrot = 12421;
    // A reference to the living list, so its size below is always the present one.
    auto& planes = Deliveries::Here().List();
    const size_t before = planes.size();
    const int held = Owned()[ToText(kCarrot)];
    event.Open();
    Play(1.5f);
    for (int find = 0; find < kFinds; ++find) {
        // Grant and Fly are called as a pair for every find. Four finds must add a single plane,
        // while all four carrots are counted.
        Rewards::Grant({{kCarrot, 1}});
        Rewards::Fly({{kCarrot, 1}}, {});
        Play(0.5f);
    }
    EXPECT_EQ(planes.size(), before + 1);
    Scene::Find("WhackMoleDlg")->Get<BaseDialog>()->CloseAction();
    Play(3);
    EXPECT_EQ(planes.size(), before + 1);
    EXPECT_EQ(Owned()[ToText(kCarrot)], held + kFinds);
}

// Molehills that are still on their way would never be worked off.
TEST_F(ChestnutsTest, TheEndChangesWhatIsStillOnItsWay) {
    // The two 12402 are exchanged for as many 1959 at the end, and the 12428 is left alone.
    Rewards::Grant({{12402, 2}, {12428, 1}});
    Clock::Shift(4 * 86400);
    Play(2);
    auto owned = Owned();
    EXPECT_EQ(owned["12402"], 0);
    EXPECT_EQ(owned["1959"], 2);
    EXPECT_EQ(owned["12428"], 1) << "what they have merged stays theirs";
}

TEST_F(ChestnutsTest, WhatIsLeftAtTheEndIsPaid) {
    event.hammers.Add(7);
    event.run->getLiziNum = 6;
    event.run.Save();
    auto before = Owned();
    // Read from the event and not taken as 7, since hammers may already have been held, and read
    // before the end, which turns them into coins.
    int held = event.hammers.Held();
    Clock::Shift(4 * 86400);
    Play(3);
    TakePicture("quiet");
    Quiet();
    EXPECT_FALSE(event.HasRun());
    auto after = Owned();
    // Five coins for each hammer left and 150 besides: with 7 hammers that makes 185.
    EXPECT_EQ(after["2015"] - before["2015"], held * 5 + 150);
    EXPECT_EQ(after["2091"] - before["2091"], 2);
}
