/*
 * Tests a food event in which stamina brings forks, a fork lifts a lid, and the supper under one
 * of the lids clears the table for the next. PlatesTest runs the rules of Plates alone, through a
 * Guest with its own data, often enough to measure chances and costs. FoodStallTest uses the whole
 * event with its dialogs, purchases and end. Several tests call event.run.Read to take the state
 * from storage again, as after a restart, so whatever must survive has to be saved by then.
 */
#include <algorithm>
#include <iostream>
#include <map>

#include "engine/core/Random.h"
#include "game/calendar/PassTrack.h"
#include "game/player/avatars/HeadModel.h"
#include "game/events/foodstall/FoodActEvent.h"
#include "game/net/AdManager.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"
#include "tests/game/calendar/EventTest.h"

namespace {
// Plays at a table without the event around it. The table works on the fields of run, so a change
// to run changes the table too.
struct Guest {
    FoodActData run;
    // Must stay behind run, because members are initialized in the order of their declaration and
    // this one is built from it.
    Plates table{{run.level, *run.panziInfo, run.rewardPool, run.panziState, run.gaicolor}};
    int forks = 0, pieces = 0;

    Guest() { table.LayNext(); }
    void Clear() {
        // The fork is counted before the supper is looked for again, so the lid above the supper
        // is paid for too. Covered as an answer means that the lid wasn't lifted, and the guest
        // gives up.
        for (int plate = 0; !table.IsSupperFound(); ++plate, ++forks)
            if (table.Lift(plate) == Plates::Covered)
                return;
        for (const ItemReawrdInfo& thing : table.Box())
            pieces += thing.itemId == FoodActEvent::kPiece ? thing.itemNum : 0;
        // The box has to be counted before this, as the next table replaces what lies on the
        // plates.
        table.LayNext();
    }
};

// Needs the game but no announced event.
class PlatesTest : public GameTest {};

class FoodStallTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Announce(FoodActEvent::kId);
        Quiet();
    }
    // Lifts lids as long as there are forks, and takes all that is ready.
    void Eat() {
        while (event.forks.Held()) {
            // Takes the first plate that is still covered. There is one as long as the supper is
            // hidden, and a table with its supper found is cleared at once below.
            event.Lift(int(std::ranges::find(event.run->panziState, int(Plates::Covered)) - event.run->panziState.begin()));
            if (event.Table().IsSupperFound())
                Rewards::Grant(event.ClearTable());
        }
        event.PayAll();
    }
    void TearDown() override {
        event.run.Clear();
        EventTest::TearDown();
    }
    // Needs enough forks beforehand: the loop ends only with the supper, and without a fork no lid
    // is lifted.
    void FindSupper() {
        for (int plate = 0; !event.Table().IsSupperFound(); ++plate)
            event.Lift(plate);
    }
    FoodActEvent& event = FoodActEvent::Instance();
};
}

TEST_F(FoodStallTest, ForksCallOnTheLastDay) {
    auto calls = [] {
        SideButtons::Update();
        Frames(2);
        return SideButtons::Of("foodActBtn")->Find("redPoint")->Active();
    };
    ASSERT_GT(event.forks.Held(), 0);
    EXPECT_FALSE(calls());
    // Moves the opening back so far that a day less 60 seconds remains, whatever was left before.
    event.run->openTime -= event.LeftTime() - Clock::kDay + 60;
    EXPECT_TRUE(calls());
    // Even on the last day the button calls only while there are forks to use.
    event.forks.Use(event.forks.Held());
    EXPECT_FALSE(calls());
}

// The table tells designers how far forks lead. One takes 60 stamina of the land.
TEST_F(PlatesTest, AThousandGuestsFindEverySupperAndTheWholePicture) {
    constexpr int kRuns = 1000, kLevels = 20;
    std::map<int, int> forks;
    for (int run = 0; run < kRuns; ++run) {
        // The number of the run is the seed, so a failure that names its run can be repeated.
        Random::Seed(uint64_t(run));
        Guest guest;
        for (int level = 1; level <= kLevels; ++level) {
            ASSERT_EQ(guest.run.level, level);
            ASSERT_TRUE(guest.table.IsLaid());
            // Kept before the table is cleared, because clearing lays the next one, whose lids
            // must have another colour.
            int lids = guest.run.gaicolor;
            guest.Clear();
            ASSERT_NE(guest.run.gaicolor, lids);
            // A guest's forks are never set back, so this adds up what was used from the first
            // table to this one, and the printed averages are totals up to that table.
            forks[level] += guest.forks;
        }
        ASSERT_EQ(guest.pieces, FoodActEvent::kPieces) << run;
    }
    for (int level = 4; level <= kLevels; level += 4)
        std::cout << "table " << level << ": " << forks[level] / kRuns << " forks\n";
}

TEST_F(PlatesTest, SupperTurnsUpAsOftenAsItIsTold) {
    constexpr int kTries = 20000;
    // Each list is one size of table. An entry is the chance in percent that this lid hides the
    // supper when the lids before it didn't, so the last is 100.
    const std::vector<int> kChances[] = {{10, 30, 100}, {10, 20, 30, 100}, {10, 15, 20, 25, 100}, {0, 5, 10, 25, 20, 20, 100},
                                         {0, 0, 10, 10, 20, 20, 20, 10, 100}};
    Guest guest;
    for (const std::vector<int>& chances : kChances) {
        std::vector<int> asked(chances.size()), came(chances.size());
        for (int i = 0; i < kTries; ++i) {
            // Lays the table by hand for every try, since the lids were lifted in the one before.
            guest.run.level = 2;
            guest.run.panziInfo->panziNum = int(chances.size());
            guest.run.rewardPool.assign(chances.size(), "kong");
            guest.run.rewardPool.front() = "good";
            guest.run.panziState.assign(chances.size(), Plates::Covered);
            for (int plate = 0; !guest.table.IsSupperFound(); ++plate) {
                // Counts only lids that are reached. For 10, 30, 100 the second is lifted in about
                // 18000 of the 20000 tries and the third in about 12600, and each share is taken
                // of its own count.
                ++asked[size_t(plate)];
                came[size_t(plate)] += guest.table.Lift(plate) == Plates::Supper;
            }
        }
        for (size_t plate = 0; plate < chances.size(); ++plate)
            EXPECT_NEAR(100. * came[plate] / asked[plate], chances[plate], 1.8) << chances.size() << " plates, lid " << plate;
    }
}

// The table tells designers what a week brings. The game is closed every evening. Merging brings as much again on the menu.
TEST_F(FoodStallTest, AWeekAtTheTableIsWorthwhileForEverybody) {
    struct Eater {
        const char* who;
        int stamina, pieces;
    };
    // At 60 stamina for a fork, 180 a day makes 3 and 720 makes 12, which is 21 and 84 in a week
    // besides those given at the start.
    for (const Eater& eater : {Eater{"casual", 180, 7}, Eater{"eager", 720, 32}}) {
        for (int day = 0; day < 7; ++day) {
            for (int spent = 0; spent < eater.stamina; spent += 10)
                Hooks::tiLiSpent(MapKind::Main, 10);
            Eat();
            event.run.Read();
            // A second short of a day, so after seven rounds the event still has seven seconds and
            // can be judged before the next shift ends it.
            Clock::Shift(86399);
        }
        std::cout << eater.who << ": table " << event.run->level << ", " << event.run->pintuList.size() << " pieces, menu "
                  << event.run->rewardLevel << "\n";
        EXPECT_GE(int(event.run->pintuList.size()), eater.pieces) << eater.who;
        EXPECT_GE(event.run->rewardLevel, 4) << eater.who;
        Clock::Shift(86400);
        Quiet();
        ASSERT_FALSE(event.HasRun());
        Announce(FoodActEvent::kId);
        Quiet();
    }
}

TEST_F(FoodStallTest, StaminaBringsForksAndEachLiftsOneLid) {
    TakePicture("food_map");
    EXPECT_EQ(event.forks.Held(), 2);
    Hooks::tiLiSpent(MapKind::Main, 60);
    EXPECT_EQ(event.forks.Held(), 3);
    // 89 on the island bring no fork yet, but they are kept in useTili.
    Hooks::tiLiSpent(MapKind::Island, 89);
    EXPECT_EQ(event.run->useTili, 89);
    EXPECT_EQ(event.Lift(2), Plates::Pancakes) << "the first table is the same for everybody";
    // Two refusals cost nothing: this plate is already bare, and plate 1 comes after the supper.
    // Only the pancakes and the supper take a fork, so 3 - 2 = 1 is left.
    EXPECT_EQ(event.Lift(2), Plates::Covered);
    EXPECT_EQ(event.Lift(0), Plates::Supper);
    EXPECT_EQ(event.Lift(1), Plates::Covered);
    EXPECT_EQ(event.forks.Held(), 1);
    EXPECT_EQ(event.Dishes(Plates::Pancakes), 1);
    // Every level of the menu swallows 8 points, so levels and remainder are put together to get
    // the total of 10.
    EXPECT_EQ(event.run->rewardLevel * 8 + event.run->jifenSum, 10);
}

TEST_F(FoodStallTest, ABoxIsPaidOnceWheneverThePlayerLeaves) {
    event.forks.Add(20);
    FindSupper();
    event.ClearTable();
    FindSupper();
    // The second box hasn't been cleared yet, so the supper must be found in the stored run, and
    // its box must be given once and no more.
    event.run.Read();  // a kill while it still smells of honey
    ASSERT_TRUE(event.Table().IsSupperFound());
    EXPECT_FALSE(event.ClearTable().empty());
    EXPECT_TRUE(event.ClearTable().empty());
    event.run.Read();
    // Tables begin at 1 and two were cleared; the empty second call moved nothing on.
    EXPECT_EQ(event.run->level, 3);
}

TEST_F(FoodStallTest, TheWholePictureBringsItsFrameAndNoPieceTwice) {
    // Asks for more pieces than the picture has. The surplus must not enter the list.
    event.AddPieces(30);
    event.AddPieces(5);
    EXPECT_EQ(event.run->pintuList.size(), size_t(FoodActEvent::kPieces));
    event.Open();
    Play(1);
    TakePicture("full");
    DialogManager::Call("OpenFoodPintu");
    Play(16);
    TakePicture("family");
    TapOn("FoodPintu/view/claimBtn");
    Play(1);
    EXPECT_TRUE(HeadModel::Instance().IsHasKuang(140));
    EXPECT_FALSE(event.HasPictureGift());
    // Marks a piece as not yet seen; a change of player has to forget it.
    event.unseen = {3};
    Hooks::playerChanged();
    EXPECT_TRUE(event.unseen.empty()) << "the next player's own piece is there already";
}

TEST_F(FoodStallTest, AFingerLiftsLidsUntilItSmellsOfHoney) {
    event.forks.Add(30);
    event.Open();
    Play(1.5f);
    TakePicture("table");
    for (int table = 1; table < 9; ++table) {
        // Goes from the last plate to the first and stops at the supper. The number of plates is
        // read for every table because it differs between tables.
        for (int plate = int(event.run->panziState.size()); plate-- > 0 && !event.Table().IsSupperFound();) {
            TapOn("FoodDlg/view/plates/" + ToText(plate) + "/touch");
            Play(1.3f);
        }
        Play(0.5f);
        TakePicture("supper" + ToText(table));
        TapOn("FoodDlg/view/won/touch");
        Play(1);
        TakePicture("box" + ToText(table));
        // This reward appears only after some tables, and it has to be taken before the game goes
        // on.
        if (Scene::Find("Canvas/FoodActLevelReward"))
            TapOn("FoodActLevelReward/view/button");
        Play(2);
        TakePicture("then" + ToText(table));
        Close("Canvas/FoodPintu");
        Close("Canvas/FoodReward");
        ASSERT_EQ(event.run->level, table + 1);
    }
}

TEST_F(FoodStallTest, AQuickHandLiftsLidAfterLidUntilSupperIsFound) {
    event.forks.Add(30);
    event.run->level = event.run->guid = 2;
    event.run->panziInfo->panziNum = 5;
    event.run->panziState.assign(5, Plates::Covered);
    // One supper and four pancakes, so that every lid but one adds a pancake.
    event.run->rewardPool = {"good", "food1", "food1", "food1", "food1"};
    event.Open();
    Play(1.5f);
    const int forks = event.forks.Held();
    int lifted = 0;
    for (int plate = 0; plate < 5; ++plate) {
        // Counted before the tap, as a lid touched after the supper must neither be lifted nor
        // cost a fork.
        lifted += !event.Table().IsSupperFound();
        TapQuicklyOn("FoodDlg/view/plates/" + ToText(plate) + "/touch");
    }
    EXPECT_EQ(forks - event.forks.Held(), lifted);
    // The supper's lid brings no pancake. If it is the third, three forks are gone and two
    // pancakes are there.
    EXPECT_EQ(event.Dishes(Plates::Pancakes), lifted - event.Table().IsSupperFound());
}

TEST_F(FoodStallTest, ForksAreSoldAFewTimesAndAVideoBringsOneNowAndThen) {
    struct : Living {
    } pass;
    AdManager::noAdsPass();  // the pass has been offered
    AdManager::noAdsPass.Add(1, &pass, [] { return 2; });  // every video is over at once
    player().zuanShi = 1000;
    event.run->chaziNum = 0;
    event.Open();
    Play(1);
    TapOn("FoodDlg/view/forks/touch");
    Play(1);
    TakePicture("forks");
    for (int pack = 0; pack < 3; ++pack) {
        TapOn("FoodGetChazi/view/large");
        Play(1);
        // The question about diamonds comes for the first two packs; the third tap must not bring
        // it.
        ASSERT_EQ(bool(Scene::Find("Canvas/CostDiamond")), pack < 2) << "two are sold, and each is asked about";
        if (pack < 2) {
            TakePicture("asks");
            TapOn("CostDiamond/view/goldbtn");
            Play(1);
        }
    }
    TakePicture("sold");
    // Two packs of ten, starting from none, and 1000 - 720 = 280 diamonds paid for both.
    EXPECT_EQ(event.forks.Held(), 20);
    // Both videos are asked for in a row, but only the first brings a fork.
    for (int video = 0; video < 2; ++video)
        Scene::Find("FoodGetChazi")->Send("ClickVideo");
    EXPECT_EQ(event.forks.Held(), 21) << "the next one rests";
    EXPECT_EQ(player().zuanShi, 720);
}

// There is nobody left to sit down at it.
TEST_F(FoodStallTest, ATableThatComesAfterTheEndIsAKeepsake) {
    event.forks.Add(20);
    FindSupper();
    event.ClearTable();
    FindSupper();
    Ledger before = Owned();
    Clock::Shift(7 * 86400);
    Quiet();
    EXPECT_FALSE(event.HasRun());
    Ledger after = Owned();
    // The box of the second table is still unclaimed at the end. Its 12601 would be of no use any
    // more, so one 1959 is given in its place.
    EXPECT_EQ(after["12601"], 0);
    EXPECT_EQ(after["1959"] - before["1959"], 1);
}

TEST_F(FoodStallTest, WhatIsLeftAtTheEndIsPaidOnceUnderTheOpenDialog) {
    event.forks.Add(20);
    for (int table = 0; table < 3; ++table) {
        FindSupper();
        event.ClearTable();
    }
    // Three rewards that were never fetched, saved so that the end finds them in the stored run.
    event.run->foodRewardList = {1, 2, 3};
    event.run.Save();
    Ledger before = Owned();
    int forks = event.forks.Held();
    event.Open();
    Play(1);
    // The event ends while its dialog is open, and the dialog must not make anything be paid
    // twice.
    Clock::Shift(7 * 86400);
    Play(3);
    TakePicture("over");
    Quiet();
    EXPECT_FALSE(event.HasRun());
    Ledger after = Owned();
    EXPECT_EQ(after["2144"] - before["2144"], 1);
    EXPECT_EQ(after["2141"] - before["2141"], 2);
    EXPECT_EQ(after["1900"] - before["1900"], 6);
    // Every fork left is worth five of 2015. The check is for at least that many, since other pay
    // may hold the same thing.
    EXPECT_GE(after["2015"] - before["2015"], forks * 5);
}
