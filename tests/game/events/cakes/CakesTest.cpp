/*
 * Checks the cake table at two depths. The CakeBoardTest cases use a Baker, which owns the lists
 * that a CakeBoard works on and can play by itself, so that the rules and the balance of points
 * and gifts are tried over many runs without a screen. The CakesTest cases go through the shared
 * MergeCakeEvent with real touches, saving, the lesson and the end of the event. In both, a cake
 * is baked onto a free cell, pushed onto a like one to become the next kind, and finally cashed
 * in.
 */
#include <climits>
#include <iostream>
#include <map>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Label.h"
#include "game/core/GameData.h"
#include "game/events/cakes/MergeCakeEvent.h"
#include "game/net/Purchases.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/calendar/Lawn.h"

namespace {
// A table of its own, and somebody who merges whatever can be merged
struct Baker {
    CakeBoard::Cakes cakes;
    std::vector<int> free;
    std::vector<std::string> known;
    // The board works on the three lists above, so they must be declared before it. A copied Baker
    // would have a board that still changes the lists of the first, which is why a fresh one is
    // made instead.
    CakeBoard board{cakes, free, known};
    int baked = 0, points = 0, coins = 0, stamina = 0, presents = 0, castles = 0;

    Baker() { board.LayOut(); }
    // Puts a cake on a cell without the rules of the game. A taken cell keeps its cake and its
    // dropList and only changes kind and state; a free one is struck from free first, so that
    // Check still holds.
    int Put(int id, int cell, int state = CakeBoard::Free) {
        if (Rec<CakeItemInfo> there = board.At(cell)) {
            there->id = id;
            there->statue = state;
        } else {
            std::erase(free, cell);
            auto cake = std::make_shared<CakeItemInfo>();
            cake->id = id;
            cake->gezi = cell;
            cake->statue = state;
            cakes.push_back(cake);
        }
        return cell;
    }
    // Merges the first pair it finds and reports whether there was one. The pushed cake must be
    // free to move, while the one it lands on may be locked; for each cake locked partners are
    // tried first, which frees more of the table.
    bool MergeOne() {
        for (const Rec<CakeItemInfo>& one : cakes)
            for (int state : {CakeBoard::Locked, CakeBoard::Free})
                for (const Rec<CakeItemInfo>& other : cakes)
                    if (one != other && one->statue == CakeBoard::Free && other->statue == state && one->id == other->id && !CakeBoard::IsLast(one->id)) {
                        points += board.PutDown(one->gezi, other->gezi).points;
                        // Returns at once, because PutDown changes the list that both loops are
                        // walking through.
                        return true;
                    }
        return false;
    }
    // Sweets are kept as long as there is room to merge them.
    bool CashOne() {
        for (const Rec<CakeItemInfo>& cake : cakes)
            if (ItemReawrdInfo worth = board.WorthOf(cake->gezi); worth.itemNum && (CakeBoard::IsLast(cake->id) || free.empty())) {
                (worth.itemId == 2015 ? coins : worth.itemId == 2078 ? stamina : worth.itemId == 2565 ? castles : presents) += worth.itemNum;
                board.TakeAway(cake->gezi);
                return true;
            }
        return false;
    }
    // Tidies up first, and cashes in only when nothing can be merged. False means that the table
    // is still full after that: this baker is stuck.
    bool Bake() {
        while (MergeOne() || CashOne()) {
        }
        if (free.empty())
            return false;
        CakeBoard::Outcome outcome;
        board.Bake(outcome);
        ++baked;
        return true;
    }
    // Nothing is on a cell twice, and each cell is either taken or free.
    void Check() const {
        std::vector<int> cells = free;
        for (const Rec<CakeItemInfo>& cake : cakes)
            cells.push_back(cake->gezi);
        // Once sorted, the cells must read 0, 1, 2 and so on up to the last. Together with the
        // count this rules out gaps, doubles and cells off the table.
        std::ranges::sort(cells);
        ASSERT_EQ(cells.size(), size_t(CakeBoard::kCells));
        for (int cell = 0; cell < CakeBoard::kCells; ++cell)
            ASSERT_EQ(cells[size_t(cell)], cell);
    }
};

class CakesTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        // Marks the lesson as done before the event begins, so that its darkness does not cover
        // the table. Tests about the lesson set this back to 0.
        Store::SetInt("mergecakeguid", 1);
        Announce(65);
        Quiet();
    }
    void TearDown() override {
        event.run.Clear();
        EventTest::TearDown();
    }
    MergeCakeEvent& event = MergeCakeEvent::Instance();
};

// Needs no announced event, since each Baker brings its own table.
class CakeBoardTest : public GameTest {};
}

TEST_F(CakeBoardTest, ATableBeginsWithSixFreeCellsWhichAreFilledInTheirOrder) {
    Baker baker;
    EXPECT_EQ(baker.cakes.size(), 42u);
    CakeBoard::Outcome outcome;
    // The 42 cakes leave six of the 48 cells free, and baking takes the lowest free one each time.
    for (int cell : {35, 36, 42, 43, 44, 45})
        EXPECT_EQ(baker.board.Bake(outcome), cell);
    EXPECT_FALSE(baker.board.HasRoom());
    // The same outcome goes through all six bakes and gathers what they found. Only the first cake
    // was new.
    EXPECT_EQ(outcome.found, std::vector{35}) << "one of a kind is new only once";
}

TEST_F(CakeBoardTest, ADamagedTableIsMended) {
    Baker baker;
    // Three cakes have to go: one lies off the table, one shares its cell with another, and one is
    // of no known kind. That leaves 39 of 42.
    baker.cakes[0]->gezi = INT_MAX;
    baker.cakes[1]->gezi = baker.cakes[2]->gezi;
    baker.cakes[3]->id = 99999;
    // A double, a cell off the table, and all other free cells missing: Mend has to work the list
    // out again from the cakes.
    baker.free = {35, 35, -1};
    baker.board.Mend();
    baker.Check();
    EXPECT_EQ(baker.cakes.size(), 39u);
    EXPECT_EQ(baker.free.front(), 35);
}

TEST_F(CakeBoardTest, WhereACakeIsPutDownTellsWhatBecomesOfIt) {
    // An other of 0 leaves cell 36 empty. Kind 12 is the last of its row, so two of them change
    // places where two of kind 3 would merge.
    struct { int id, other, state; CakeBoard::Put put; } const kCases[] = {
        {3, 3, CakeBoard::Free, CakeBoard::Merged}, {3, 3, CakeBoard::Locked, CakeBoard::Merged},
        {3, 3, CakeBoard::Boxed, CakeBoard::Back}, {3, 5, CakeBoard::Locked, CakeBoard::Back},
        {3, 5, CakeBoard::Free, CakeBoard::Swapped}, {12, 12, CakeBoard::Free, CakeBoard::Swapped},
        {3, 0, CakeBoard::Free, CakeBoard::Moved}};
    for (const auto& c : kCases) {
        Baker baker;
        baker.Put(c.id, 35);
        if (c.other)
            baker.Put(c.other, 36, c.state);
        EXPECT_EQ(baker.board.PutDown(35, 36).put, c.put) << c.id << " on " << c.other;
        // A merge leaves the next kind, 3 and 3 giving 4; a cake sent back leaves the other where
        // it was; otherwise the pushed one now lies there.
        EXPECT_EQ(baker.board.At(36)->id, c.put == CakeBoard::Merged ? c.id + 1 : c.put == CakeBoard::Back ? c.other : c.id);
        baker.Check();
    }
    Baker baker;
    baker.Put(3, 35);
    // Off the table at either end, or onto itself: the cake goes back.
    for (int wrong : {-1, 35, CakeBoard::kCells})
        EXPECT_EQ(baker.board.PutDown(35, wrong).put, CakeBoard::Back);
}

TEST_F(CakeBoardTest, AMergeOpensTheBoxesBesideItAndNoOthers) {
    // Rows are eight cells wide. Cell 8 begins the second row, so 9, 16 and 0 touch it but 7 does
    // not, although its number is next. The order in which boxes open is checked too.
    struct { int at; std::vector<int> opens; } const kCases[] = {{0, {1, 8}}, {47, {46, 39}}, {8, {9, 16, 0}}};
    for (const auto& c : kCases) {
        Baker baker;
        for (const Rec<CakeItemInfo>& cake : baker.cakes)
            cake->statue = CakeBoard::Boxed;
        baker.Put(2, 35);
        baker.Put(2, c.at, CakeBoard::Locked);
        if (!baker.board.At(39))
            baker.Put(9, 39, CakeBoard::Boxed);
        EXPECT_EQ(baker.board.PutDown(35, c.at).opened, c.opens) << c.at;
    }
}

// Also when the cake in which they wait is merged on or taken away
TEST_F(CakeBoardTest, WhatComesOutOfACakeWaitsForRoomAndIsNeverLost) {
    // Counts what lies on the table together with what still waits inside cakes, so that something
    // moving from one to the other does not change the sum.
    auto all = [](const Baker& baker) {
        size_t cakes = baker.cakes.size();
        for (const Rec<CakeItemInfo>& cake : baker.cakes)
            cakes += cake->dropList.size();
        return cakes;
    };
    Baker baker;
    // Walks through a copy, because Put removes cells from free. Afterwards the table is full and
    // nothing that waits can come out.
    for (int cell : std::vector(baker.free))
        baker.Put(5, cell);
    baker.board.At(35)->dropList = {31, 41, 31};
    baker.board.At(36)->dropList = {42};
    size_t before = all(baker);
    baker.board.PutDown(35, 36);
    // 48 cakes and 4 waiting make 52, and after the merge there must be 53. The waiting ones of
    // both cakes have to pass to the merged one or onto the table.
    EXPECT_EQ(all(baker), before - 1 + 2) << "two became one, which brings two";
    Rec<CakeItemInfo> full = baker.board.At(36);
    full->id = 35;
    before = all(baker);
    baker.board.TakeAway(36);
    // Only the cake that was taken away is gone; what waited in it is still counted.
    EXPECT_EQ(all(baker), before - 1);
    baker.Check();
}

// The table tells designers how far cakes lead. A cake takes 27 stamina of the land.
TEST_F(CakeBoardTest, AThousandBakersNeverGetStuck) {
    constexpr int kRuns = 1000, kCakes = 500;
    const auto& levels = MergeCakeEvent::Instance().Levels();
    std::vector<int> reached(levels.size()), cakes(levels.size());
    int castles = 0, coins = 0, stamina = 0, presents = 0;
    std::map<int, int> points;
    for (int run = 0; run < kRuns; ++run) {
        // The run's number is the seed, so a baker who gets stuck can be watched again.
        Random::Seed(uint64_t(run));
        Baker baker;
        size_t level = 0;
        for (int passed = 0; baker.baked < kCakes;) {
            // The moves may miss or do nothing, and PutDown has to bear that. Points that they
            // happen to earn are not counted.
            for (int moves = Random::Range(0, 3); moves > 0; --moves)  // somebody who also tidies up
                baker.board.PutDown(Random::Range(0, CakeBoard::kCells), Random::Range(0, CakeBoard::kCells));
            ASSERT_TRUE(baker.Bake()) << run << " after " << baker.baked;
            if (baker.baked % 20 == 0)
                points[baker.baked] += baker.points;
            // Each level needs its points on top of those before it: with needs of 10 and 20 the
            // second is reached at 30. One cake may pass several levels, hence the loop.
            for (; level < levels.size() && baker.points >= passed + levels[level]->needJf; ++level) {
                passed += levels[level]->needJf;
                ++reached[level];
                cakes[level] += baker.baked;
            }
        }
        baker.Check();
        castles += baker.castles;
        coins += baker.coins;
        stamina += baker.stamina;
        presents += baker.presents;
    }
    // The average covers just the runs that got there; the maximum with 1 avoids a division by
    // zero for a level nobody reached.
    for (size_t level = 0; level < levels.size(); ++level)
        std::cout << "level " << level + 1 << ": " << reached[level] * 100 / kRuns << " % after " << cakes[level] / std::max(1, reached[level]) << " cakes\n";
    for (auto [baked, sum] : points)
        if (baked <= 200)
            std::cout << baked << " cakes: " << sum / kRuns << " points\n";
    std::cout << "with " << kCakes << " cakes: " << float(castles) / kRuns << " castles, " << presents / kRuns << " presents, " << coins / kRuns
              << " coins, " << stamina / kRuns << " stamina\n";
    // Every baker has to pass the last level within 500 cakes, not merely the average one.
    EXPECT_EQ(reached.back(), kRuns);
}

TEST_F(CakeBoardTest, HasGiftsForEverybodyUntilItsEnd) {
    constexpr int kDays = 3;
    const auto& levels = MergeCakeEvent::Instance().Levels();
    auto play = [&](Crowd& crowd, int) {
        auto baker = std::make_unique<Baker>();
        int heat = 0, all = 0;
        // The first function begins a new player with one cake baked; the second fells one tree
        // and reports gifts and cost. The count of all cakes runs on across players.
        crowd.Play([&] {
            baker = std::make_unique<Baker>();
            baker->Bake();
            heat = 0;
        }, [&](int& gifts) {
            constexpr int kTree = 5, kHeats = 7, kCake = 40;
            int before = baker->stamina;
            // What is left over stays for the next tree: six trees give 42, which bakes one cake
            // and keeps 2.
            for (heat += kHeats; heat >= kCake; heat -= kCake, ++all)
                baker->Bake();
            gifts = GiftsFor(levels, baker->points);
            // The tree's net cost: stamina that cakes gave back is taken off, so it can fall below
            // zero.
            return kTree - (baker->stamina - before);
        });
        std::cout << "with " << all / 100 << " cakes\n";
    };
    ExpectGiftsForAll(int(levels.size()), kDays, play);
}

TEST_F(CakesTest, StaminaBakesAndEachMoveIsSavedAtOnce) {
    EXPECT_EQ(Scene::Find("MergeCakeDlg"), nullptr) << "it smells of cake, and nothing pops up";
    GameData::Instance().playInfoCtl.CostTiLi(54);
    // 54 stamina fill the gauge of 40 twice and leave 1, and one cake was held from the start.
    EXPECT_EQ(event.cakes.Held(), 3);
    EXPECT_EQ(event.cakes.Gauge(), std::pair(1, 40));
    CakeBoard::Outcome outcome;
    EXPECT_EQ(event.Bake(outcome), 35);
    EXPECT_EQ(event.PutDown(35, 34).put, CakeBoard::Merged);
    // Reads the stored run back, so the checks below see only what Bake and PutDown had already
    // saved.
    event.run.Read();
    EXPECT_EQ(event.Board().At(34)->id, 2);
    EXPECT_EQ(event.run->jifenSum, CakeBoard::RowOf(2).jifen);
    EXPECT_EQ(event.run->cakenum, 2);
}

TEST_F(CakesTest, AFingerBakesPushesAndCashesIn) {
    event.cakes.Add(4);
    Rec<CakeItemInfo> coins = event.Board().At(46);
    coins->id = 33;
    coins->statue = CakeBoard::Free;
    for (int cake = 1; cake <= CakeBoard::kTallest; ++cake)
        event.run->roleList.push_back(ToText(cake));
    event.Open();
    Play(1);
    TakePicture("cakes");
    TapOn("MergeCakeDlg/view/act");
    Play(1);
    auto cells = Scene::Find("MergeCakeDlg/view/board/cells");
    ASSERT_NE(cells->Find("35"), nullptr);
    // Finger 1 stays down until the cake is cashed in, so dragging and tapping have to work beside
    // it.
    Input::Press(1, {10, 10});  // a thumb rests on the glass
    Drag(cells->Find("35")->Position(), cells->Find("34")->Position());
    Play(0.2f);
    TakePicture("merged");
    EXPECT_EQ(event.Board().At(34)->id, 2);
    EXPECT_EQ(cells->Find("35"), nullptr);
    int gold = player().gold;
    // The first tap chooses a cake and the second cashes it in. If two fingers counted as two
    // taps, the coins would be paid here already.
    for (int finger : {0, 2})
        Input::Press(finger, View::ToScreen(cells->Find("46")->Position()));
    Frames(2);
    for (int finger : {0, 2})
        Input::Release(finger);
    Frames(2);
    EXPECT_EQ(player().gold, gold) << "two fingers on one cake are one tap";
    Play(1);
    TakePicture("chosen");
    TapOn("MergeCakeDlg/view/board/cells/46");
    EXPECT_EQ(player().gold, gold + CakeBoard::RowOf(33).coin);
    Input::Release(1);
    Play(2);
    EXPECT_EQ(cells->Find("46"), nullptr);
    ASSERT_TRUE(Scene::Find("Canvas/purse")) << "the counter lies behind the bakery";
    // The purse shows the new sum over the open dialog and is gone again two seconds later.
    EXPECT_EQ(Scene::Find("Canvas/purse/num")->Get<Label>()->GetText(), ToText(player().gold));
    TakePicture("cashed_in");
    Play(2);
    EXPECT_FALSE(Scene::Find("Canvas/purse"));
    event.AddPoints(6);
    TapOn("MergeCakeDlg/view/state/points");
    Play(1);
    TakePicture("track");
    EXPECT_NE(Scene::Find("MergeCakeReward"), nullptr);
}

// The second one may have lain there before, and slipped a little.
TEST_F(CakesTest, TwoThumbsPushInTurn) {
    // Two rows of four alike, of kind 5 and below them of kind 6. Each round uses up one pair from
    // each row, so the second finds its cakes untouched.
    for (int cell : {18, 19, 20, 21, 26, 27, 28, 29}) {
        Rec<CakeItemInfo> piece = event.Board().At(cell);
        piece->id = cell < 24 ? 5 : 6;
        piece->statue = CakeBoard::Free;
    }
    event.Open();
    Play(1);
    auto place = [](int cell) { return View::ToScreen(Scene::Find("MergeCakeDlg/view/board/cells/" + ToText(cell))->Position()); };
    for (bool hasLain : {false, true}) {
        SCOPED_TRACE(hasLain);
        const int upper = hasLain ? 20 : 18, lower = upper + 8;
        const Vec2 one = place(upper), ontoOne = place(upper + 1), other = place(lower), ontoOther = place(lower + 1);
        if (hasLain) {
            Input::Press(1, other);
            Frames(40);
        }
        Input::Press(0, one);
        Frames(2);
        // A slip of 15 units is not yet a push. In the first round this thumb is not down, so the
        // move must have no effect.
        Input::Move(1, other + Vec2(15, 0) * Window::Scale());
        Frames(2);
        Input::Move(0, ontoOne);
        Frames(2);
        if (!hasLain)
            Input::Press(1, other);
        Frames(2);
        Input::Move(1, ontoOther);
        Frames(2);
        for (int thumb : {0, 1}) {
            Input::Release(thumb);
            Frames(2);
        }
        // Both pushes must have counted, though the second began before the first thumb was
        // lifted: 5 became 6, and 6 became 7.
        EXPECT_EQ(event.Board().At(upper + 1)->id, 6);
        EXPECT_EQ(event.Board().At(lower + 1)->id, 7);
    }
}

// Each step's darkness goes when the step is done.
TEST_F(CakesTest, TheFirstLessonLeadsFromTheOvenToTheGifts) {
    // Takes back what SetUp stored; it has to happen before the dialog opens for the lesson to
    // begin.
    Store::SetInt("mergecakeguid", 0);
    event.Open();
    Play(1.5f);
    EXPECT_EQ(event.run->guidStep, 1);
    TapOn("MergeCakeDlg/view/board/middle");
    Play(1);
    EXPECT_EQ(event.run->guidStep, 2);
    TapOn("MergeCakeDlg/view/act");
    Play(1.5f);
    EXPECT_EQ(event.run->guidStep, 3);
    TakePicture("push");
    auto cells = Scene::Find("MergeCakeDlg/view/board/cells");
    Drag(cells->Find("35")->Position(), cells->Find("34")->Position());
    EXPECT_EQ(event.Board().At(34)->id, 2);
    Play(1.5f);
    EXPECT_EQ(event.run->guidStep, 4);
    TapOn("MergeCakeDlg/view/state/points");
    Play(1.5f);
    TakePicture("spoons");
    TapOn("MergeCakeReward/view/gifts");
    Play(1);
    EXPECT_EQ(event.run->guidStep, 5);
    EXPECT_EQ(Scene::Find("MergeCakeReward/guideMask"), nullptr);
}

// Who taps the dark goes on without baking.
TEST_F(CakesTest, TheLessonPointsAtTwoAlikeOnlyWhenTheyLieThereAndComesAgainUntilTwoWereMerged) {
    auto mask = [] { return bool(Scene::Find("MergeCakeDlg/guideMask")); };
    // The finished lesson comes first, so that the loop leaves the dialog open with the lesson
    // running for the steps below.
    for (bool hasMerged : {true, false}) {
        Close("MergeCakeDlg");
        Store::SetInt("mergecakeguid", hasMerged);
        event.Open();
        Play(1.5f);
        EXPECT_EQ(mask(), !hasMerged);
    }
    TapOn("MergeCakeDlg/view/board/middle");
    Play(5.5f);
    EXPECT_EQ(event.run->guidStep, 2);
    Tap(Scene::Find("MergeCakeDlg/view/stand")->Position());
    Play(2);
    // The step moves on, but nothing was baked and no two alike lie ready, so there is nothing to
    // point at. The darkness returns after the bake.
    EXPECT_EQ(event.run->guidStep, 3);
    EXPECT_FALSE(mask());
    TapOn("MergeCakeDlg/view/act");
    Play(1.5f);
    EXPECT_TRUE(mask());
    auto cells = Scene::Find("MergeCakeDlg/view/board/cells");
    Drag(cells->Find("35")->Position(), cells->Find("34")->Position());
    // Only the merge marks the lesson as done; until then it begins again whenever the dialog is
    // opened.
    EXPECT_EQ(Store::Int("mergecakeguid"), 1);
}

TEST_F(CakesTest, WhatIsLeftAtTheEndBecomesCoinsAndWhatTheTableHoldsIsPaid) {
    event.run->cakenum = 7;
    Rec<CakeItemInfo> coins = event.Board().At(46);
    coins->id = 31;
    coins->statue = CakeBoard::Free;
    // One waiting kind is worth coins and the other is not, so both the payment and the skipping
    // are tried.
    coins->dropList = {32, 1};
    event.run.Save();
    int gold = player().gold;
    Clock::Shift(3 * 86400);
    Play(5);
    TakePicture("end");
    EXPECT_FALSE(event.HasRun());
    // Seven unbaked cakes bring 5 coins each, 35 in all, and the coin cake and the one waiting in
    // it pay as if tapped. Nothing else on the table adds gold.
    EXPECT_EQ(player().gold, gold + 7 * 5 + CakeBoard::RowOf(31).coin + CakeBoard::RowOf(32).coin);
}
