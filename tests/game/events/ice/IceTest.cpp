/*
 * Tests the ice wall on two levels. IceWallTest drives the bare rules: a Knocker picks blocks and
 * counts hammers, many times over, to measure how far players get. IceTest starts event 53 and
 * plays it in the scene, often writing the run directly to reach a late moment quickly. Dialogs
 * are then opened after such a change, so that they show the prepared wall. The event is shared
 * between tests, so its run is cleared at the end of each.
 */
#include <iostream>
#include <map>
#include <numeric>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/data/Store.h"
#include "game/core/GameData.h"
#include "game/events/ice/KnockIceCubesEvent.h"
#include "game/land/ItemCreateManager.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/calendar/Lawn.h"
#include "tests/game/net/TestStore.h"

namespace {
// Knocks beside what has shown itself, and else anywhere.
struct Knocker {
    // Has to stand before wall, which is bound to these fields and writes level, knocked blocks
    // and things through to them. A copied Knocker would have a wall still tied to the run of the
    // first one.
    KnockIceCubesData run;
    IceWall wall{{run.level, run.isWuxian, run.knockedIceCubes, run.goodsList, run.ranReward}};
    int hammers = 0, icebergs = 0;

    // Looks for a thing not yet freed that has a knocked block, and returns its first whole one:
    // with a thing on 5, 9 and 13 and only 9 knocked, that is 5. If there is no such thing, chance
    // decides.
    int Choose() const {
        for (const Rec<GoodsItemInfo>& thing : run.goodsList)
            if (thing->state == 0 && std::ranges::any_of(thing->iceCubes, [this](int block) { return Holds(run.knockedIceCubes, block); }))
                for (int block : thing->iceCubes)
                    if (!Holds(run.knockedIceCubes, block))
                        return block;
        int block = 0;
        // Draws again until it hits a whole block, so it would never end on a wall without one.
        // Callers therefore knock only while the wall stands.
        do
            block = Random::Range(0, wall.Size() * wall.Size());
        while (Holds(run.knockedIceCubes, block));
        return block;
    }
    void Wall() {
        while (!wall.IsDown()) {
            IceWall::Found found = wall.Knock(Choose(), false);
            // A knock costs one hammer, but one that finds a hammer costs nothing in the end. The
            // sum is not set back between walls.
            hammers += 1 - (found.item == IceWall::kHammer);
            icebergs += found.item == IceWall::kIceberg;
        }
    }
};

class IceWallTest : public GameTest {};

class IceTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        // Stored before Announce, because a run decides at its beginning whether it starts with
        // the lesson.
        Store::SetInt(KnockIceCubesEvent::kLesson, 2);
        Announce(53, 0, "20");
        Quiet();
    }
    void TearDown() override {
        event.run.Clear();
        EventTest::TearDown();
    }
    // Knocks out the blocks of all things; with butOne the last block of the last thing stays, so
    // that a single tap can finish the wall.
    void FreeAll(bool butOne = false) {
        // Enough for the biggest wall, which has 8 * 8 = 64 blocks.
        event.run->cuizinum += 90;
        // Walks over a copy of the list, so the loop keeps its place whatever Knock does to the
        // one in the run.
        for (const auto& thing : std::vector(event.run->goodsList))
            for (int block : thing->iceCubes)
                if (!butOne || thing != event.run->goodsList.back() || block != thing->iceCubes.back())
                    event.Knock(block);
        event.PayAll();
    }
    KnockIceCubesEvent& event = KnockIceCubesEvent::Instance();
};
}

// The table tells designers how far hammers lead. One takes 17 stamina of the land.
TEST_F(IceWallTest, AThousandKnockersBringDownEveryWall) {
    constexpr int kRuns = 1000, kWalls = 11;
    std::map<int, int> hammers, most, ended;
    for (int run = 0; run < kRuns; ++run) {
        // The number of the run is its seed, so the table can be repeated.
        Random::Seed(uint64_t(run));
        Knocker knocker;
        knocker.wall.Build(false);
        for (int wall = 1; wall <= kWalls; ++wall) {
            ASSERT_TRUE(knocker.wall.IsWhole()) << run << ", wall " << wall;
            std::vector<int> taken;
            for (const auto& thing : knocker.run.goodsList)
                for (int block : thing->iceCubes)
                    ASSERT_TRUE(AddOnce(taken, block)) << "two things in one block";
            knocker.Wall();
            // Knocker's count runs on from wall to wall, so this is the price of all walls so far:
            // 10 hammers for the first and 12 for the second add 10 and then 22.
            hammers[wall] += knocker.hammers;
            most[wall] = std::max(most[wall], knocker.hammers);
            ended[wall] += knocker.hammers <= 120;
            knocker.wall.Next();
        }
    }
    // Whole-number division cuts off the rest: 437 of 1000 runs are printed as 43 %.
    for (int wall = 1; wall <= kWalls; ++wall)
        std::cout << "wall " << wall << ": " << hammers[wall] / kRuns << " hammers, at most " << most[wall] << "; with 120 of them "
                  << ended[wall] * 100 / kRuns << " % get so far\n";
}

// Icebergs are harvested before trees are, and eggs merged.
TEST_F(IceWallTest, HasGiftsForEverybodyUntilItsEnd) {
    constexpr int kDays = 4;
    const auto& levels = KnockIceCubesEvent::Instance().Levels();
    // One imagined player for the crowd. The first function sets everything back for a new game;
    // the second takes one step, reports the gifts reached so far and returns the size of the
    // step. Both share the variables declared here.
    auto play = [&](Crowd& crowd, int) {
        auto knocker = std::make_unique<Knocker>();
        Lawn lawn;
        int hammers = 0, gathered = 0, points = 0;
        crowd.Play([&] {
            knocker = std::make_unique<Knocker>();
            knocker->wall.Build(false);
            lawn = {};
            hammers = 2;
            gathered = points = 0;
        }, [&](int& gifts) {
            constexpr int kTree = 5, kHammer = 20, kPoints = 3;
            int step = lawn.WorkOff(11701, 11701);
            if (step == 0)
                step = kTree;
            // A step of 5 counts as 6. With 18 gathered before, that makes 24: one hammer, and 4
            // are kept for the next step.
            for (gathered += step * 6 / 5; gathered >= kHammer; gathered -= kHammer)
                ++hammers;
            // A hammer found in the ice goes back into the count and prolongs this loop, so one
            // step may knock more often than it had hammers.
            for (; hammers > 0; --hammers, points += kPoints) {
                IceWall::Found found = knocker->wall.Knock(knocker->Choose(), false);
                hammers += found.item == IceWall::kHammer;
                lawn.Keep({{ToInt(found.item), 1}});
                // The next wall is built at once, since Choose needs a whole block to return.
                if (knocker->wall.IsDown())
                    knocker->wall.Next();
            }
            points += lawn.Merge(11721, 11728);
            gifts = GiftsFor(levels, points);
            return step;
        });
    };
    ExpectGiftsForAll(int(levels.size()), kDays, play);
}

TEST_F(IceWallTest, ShapesLieWhereTheyFit) {
    // Blocks are numbered row by row from 0. In a wall 4 wide, 5, 9 and 13 stand below each other;
    // in one 5 wide, 0 to 2 and 5 to 7 are two rows of three.
    EXPECT_EQ(IceWall::BlocksOf(-2, 5, 4), (std::vector{5, 9, 13}));
    EXPECT_EQ(IceWall::BlocksOf(6, 0, 5), (std::vector{0, 1, 2, 5, 6, 7}));
    EXPECT_EQ(IceWall::BlocksOf(-7, 0, 7).size(), 8u);
    // A shape that does not fit yields no blocks at all, not the part that would.
    EXPECT_TRUE(IceWall::BlocksOf(2, 2, 4).empty());
    EXPECT_TRUE(IceWall::BlocksOf(-4, 0, 4).empty());
    Knocker knocker;
    std::string sizes;
    for (int wall = 0; wall < 9; ++wall, knocker.wall.Next())
        sizes += ToText(knocker.wall.Size());
    // One digit for each wall: five growing from 4 to 8, then 4, 5, 6 over and over.
    EXPECT_EQ(sizes, "456784564");
}

TEST_F(IceWallTest, ALessonFindsACandleAndAnIceberg) {
    Knocker knocker;
    knocker.wall.Build(true);
    // The lesson's wall is laid out alike each time, so block numbers can be fixed here. 15 and 11
    // are neighbours in the last column, and the second of them frees thing 0.
    EXPECT_EQ(knocker.wall.Knock(15, true).item, "");
    EXPECT_EQ(knocker.wall.Knock(11, true).free, (std::vector{0}));
    EXPECT_EQ(knocker.wall.Knock(3, true).item, IceWall::kIceberg);
    EXPECT_FALSE(knocker.wall.Knock(3, true).broke) << "it is gone";
}

// It speaks of what glitters behind certain blocks.
TEST_F(IceTest, ALessonThatWasLeftFindsItsWallInTheNextRun) {
    // Marks 0 and 1 both have to begin the lesson at its first step. A mark that calls for it
    // comes last, so the run left over is one in which the guide shows up below.
    for (int mark : {KnockIceCubesEvent::kLearnt, 0, 1}) {
        Store::SetInt(KnockIceCubesEvent::kLesson, mark);
        BeginAgain(event.run);
        EXPECT_EQ(event.run->guidStep == 1, mark != KnockIceCubesEvent::kLearnt);
    }
    event.Open();
    Play(3);
    EXPECT_TRUE(Scene::Find("KnockIceCubesActivity/guideMask"));
}

TEST_F(IceTest, AWallIsPaidOnceWheneverThePlayerLeaves) {
    FreeAll();
    ASSERT_TRUE(event.Wall().IsDown());
    event.run.Read();  // a kill while it falls
    ASSERT_TRUE(event.Wall().IsDown());
    // The first call pays and moves on to the next wall, so the second finds nothing to pay.
    // Reading the run once more shows that the move was stored too.
    EXPECT_FALSE(event.LeaveWall().empty());
    EXPECT_TRUE(event.LeaveWall().empty());
    event.run.Read();
    EXPECT_EQ(event.run->level, 1);
    EXPECT_EQ(event.Wall().Size(), 5);
}

TEST_F(IceTest, StaminaBringsHammersAndCuriosity) {
    int hammers = event.hammers.Held();
    Hooks::tiLiSpent(MapKind::Main, 30);
    EXPECT_EQ(event.hammers.Held(), hammers + 1);
    EXPECT_EQ(event.run->useTili, 16);
}

TEST_F(IceTest, IcebergsComeToTheLandOneByOne) {
    event.run->kuangNum = 2;
    event.run.Save();
    Play(3);
    EXPECT_EQ(event.run->kuangNum, 1);
    EXPECT_EQ(ItemCreateManager::Instance()->GetItemNumById("11701"), 1);
    TakePicture("iceberg");
}

TEST_F(IceTest, AFingerKnocksUntilTheWallFalls) {
    event.Open();
    Play(1.5f);
    TakePicture("wall");
    // Changes the run behind the open page. It is closed and opened again so that it shows the
    // wall with one block left.
    FreeAll(true);
    Close("KnockIceCubesActivity");
    event.Open();
    Play(1.5f);
    TapOn("KnockIceCubesActivity/view/wall/ice/" + ToText(event.run->goodsList.back()->iceCubes.back()));
    Play(0.25f);
    TakePicture("knock");
    Play(0.5f);
    TakePicture("free");
    Play(4.5f);
    TakePicture("won");
    ASSERT_NE(Scene::Find("KnockIceCubesLevelRewardDlg"), nullptr);
    TapOn("KnockIceCubesLevelRewardDlg/view/button");
    Play(2);
    EXPECT_EQ(event.run->level, 1);
    TakePicture("next");
}

TEST_F(IceTest, QuickKnocksFellAWallOnce) {
    auto& things = event.run->goodsList;
    // All but the last two things are knocked out entirely, and those two lack one block each.
    // Adding 2 to i, instead of subtracting it from the unsigned size, avoids a wrap when the list
    // is short.
    for (size_t i = 0; i < things.size(); ++i)
        for (int block : things[i]->iceCubes)
            if (i + 2 < things.size() || block != things[i]->iceCubes.back())
                event.run->knockedIceCubes.push_back(block);
    for (size_t i = 0; i + 2 < things.size(); ++i)
        things[i]->state = 1;
    event.run->cuizinum = 5;
    event.Open();
    Play(1.5f);
    // Both taps come without a pause, so the second block is knocked while the first is still
    // being dealt with.
    for (size_t i = things.size() - 2; i < things.size(); ++i)
        TapOn("KnockIceCubesActivity/view/wall/ice/" + ToText(things[i]->iceCubes.back()));
    Play(8);
    const auto& parts = Scene::Find("Canvas")->Children();
    EXPECT_EQ(std::ranges::count(parts, "KnockIceCubesLevelRewardDlg", [](const Object* part) { return part->Name(); }), 1);
}

TEST_F(IceTest, GerdaSpeaksWhenThereIsSomethingToSee) {
    event.run->ranReward.clear();
    event.Open();
    Play(6);  // she has greeted the player
    auto speaks = [] { return Scene::Find("KnockIceCubesActivity/view/corner/host/said")->Alpha() > 0.5f; };
    // At least three blocks, so that there is a knock after which she must still be silent.
    auto thing = std::ranges::find_if(event.run->goodsList, [](const auto& one) { return one->iceCubes.size() > 2; });
    ASSERT_NE(thing, event.run->goodsList.end());
    std::vector<int> blocks = (*thing)->iceCubes;
    // Leaves one block whole. Silence is checked before each knock, so with three blocks she may
    // speak after the second but not after the first.
    for (size_t i = 0; i + 1 < blocks.size(); ++i) {
        EXPECT_FALSE(speaks());
        event.hammers.Add(1);
        TapOn("KnockIceCubesActivity/view/wall/ice/" + ToText(blocks[i]));
        Play(0.5f);
    }
    EXPECT_TRUE(speaks()) << "one more, and it is free";
}

TEST_F(IceTest, AfterTheFifthWallSheTurnsRound) {
    // Levels count from 0, so 4 is the fifth wall. It has to be built anew, as the things in the
    // run still belong to the first.
    event.run->level = 4;
    event.Wall().Build(false);
    FreeAll();
    event.Open();
    Play(8);
    TakePicture("fifth");
    TapOn("KnockIceCubesLevelRewardDlg/view/button");
    Play(2.5f);
    TakePicture("skate");
    EXPECT_NE(Scene::Find("KnockIceCubesWuxianLevelDlg"), nullptr);
    EXPECT_EQ(event.run->isWuxian, 1);
    // Level starts again at 0 while isWuxian keeps the rounds apart, which is where the sizes
    // begin again at 4.
    EXPECT_EQ(event.run->level, 0);
}

TEST_F(IceTest, TheEndPaysPlaceHammersAndIcebergs) {
    event.run->teamId = 3;
    event.run->curRank = 2;
    event.run->cuizinum = 7;
    event.run->kuangNum = 1;
    event.run.Save();
    auto before = Owned();
    Clock::Shift(4 * 86400);
    // Too short for the run to end: it stays, and no prize for the place is fixed yet. The longer
    // Play below brings the end without any answer.
    Play(3);
    EXPECT_TRUE(event.HasRun()) << "the server may know another place";
    EXPECT_TRUE(event.PlacePrize().empty());
    Play(16);
    TakePicture("end");
    Quiet();
    EXPECT_FALSE(event.HasRun());
    auto after = Owned();
    // Seven hammers left over bring 5 each, 35 together, on top of 300.
    EXPECT_EQ(after["2015"] - before["2015"], 7 * 5 + 300);
    EXPECT_EQ(after["2075"] - before["2075"], 12);
    EXPECT_EQ(after["1959"] - before["1959"], 3);
}
