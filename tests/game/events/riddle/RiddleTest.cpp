/*
 * Tests a colour riddle in two layers: PotTest works on the bare pot and its MagicData, RiddleTest
 * on the running event with its dialogs and map items. Guesser plays whole levels by elimination
 * without a scene, which lets thousands of rounds measure what a level costs. The RiddleTest
 * fixture holds a reference to the one MagicEvent, and its tests write straight into event.run to
 * reach a level or an amount of cherries. That run outlives the test, so TearDown clears it.
 */
#include <iostream>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/RecyclingList.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/GameData.h"
#include "game/events/riddle/MagicEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaModel.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/DialogManager.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/calendar/Lawn.h"

namespace {
struct Guesser {
    MagicData run;
    // The pot works on the lists of run, so what Hide chooses can be read from run.trueList.
    // Members are initialised in the order of their declaration, so run has to stand first.
    Pot pot{{run.errorNum, run.trueList, run.allList, run.chosedList}};

    // Somebody who thinks: everybody goes where they haven't been yet.
    bool Plan(std::vector<int>& row, size_t slot = 0) const {
        if (slot == row.size())
            return true;
        if (row[slot])
            return Plan(row, slot + 1);
        // Takes the first colour that fits and backs out when a later slot can't be filled. Say 1,
        // 2 and 3 were wrong in slots 0, 1 and 2: slot 0 gets 2 and slot 1 gets 1, but nobody is
        // left for slot 2. Slot 1 then moves on to 3, and the row becomes 2, 3, 1.
        for (int colour : run.allList)
            if (!Holds(row, colour) && !pot.WasTried(colour, int(slot))) {
                row[slot] = colour;
                if (Plan(row, slot + 1))
                    return true;
                // 0 means a free slot. Without this, a failed attempt would leave its colour
                // behind and be taken for a found one.
                row[slot] = 0;
            }
        return false;
    }
    // Gives the cherries that it took, or 0 for somebody who is stuck.
    int Solve() {
        for (int cherries = 0;;) {
            // The row starts with those already found, and only new invitations are counted. Three
            // slots with one right at first cost 3 cherries, then 2 for the second round.
            std::vector<int> row = pot.Row();
            if (!Plan(row))
                return 0;
            while (!pot.IsFull()) {
                pot.Invite(row[size_t(pot.FreeSlot())]);
                ++cherries;
            }
            if (!Holds(pot.Judge(), false))
                return cherries;
        }
    }
};

class PotTest : public GameTest {};

class RiddleTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        // The lesson ends with 3, as its own test below shows, so these tests begin with a player
        // who has finished it.
        Store::SetInt(MagicEvent::kLesson, 3);
        Announce(55);
        Quiet();
    }
    void TearDown() override {
        event.run.Clear();
        EventTest::TearDown();
    }
    // Needs an empty row, because the colours are invited in the order of their slots. The win
    // raises the level and hides a new list, so the loop must stop right then and not go on
    // reading trueList.
    void Solve() {
        event.run->guoshiNum = 50;
        for (int slot = 0, level = event.run->level; event.run->level == level; ++slot)
            event.Invite(event.run->trueList[size_t(slot)]);
    }
    // The short row of level 1 is still hidden while the level already says 5. Solving it is
    // enough to make the event set up level 6 by itself.
    void OpenSixthLevel() {
        event.run->level = 5;
        Solve();
        event.run.Save();
        event.Open();
        Play(1);
    }
    MagicEvent& event = MagicEvent::Instance();
};
}

// The table tells designers what a level costs; a tree gives seven or eight cherries.
TEST_F(PotTest, AThousandGuessersWinEveryLevel) {
    constexpr int kRuns = 1000;
    struct Size {
        int row, others;
    };
    for (auto [row, others] : {Size{2, 1}, Size{3, 1}, Size{3, 3}, Size{4, 1}, Size{4, 3}, Size{5, 1}, Size{5, 2}, Size{6, 1}}) {
        int sum = 0, most = 0;
        for (int run = 0; run < kRuns; ++run) {
            Random::Seed(uint64_t(run));
            Guesser guesser;
            guesser.pot.Hide(row, others);
            ASSERT_TRUE(guesser.pot.IsWhole());
            int cherries = guesser.Solve();
            // A stuck guesser gives 0, so this catches him as well as a win with fewer cherries
            // than the row has slots.
            ASSERT_GE(cherries, row) << run << ": " << row << " + " << others;
            sum += cherries;
            most = std::max(most, cherries);
        }
        std::cout << row << " colours, " << others << " others: " << float(sum) / kRuns << " cherries, at most " << most << "\n";
    }
}

// What the hill gives fills bottles on the shelf, and grows cherries.
TEST_F(PotTest, HasGiftsForEverybodyUntilItsEnd) {
    constexpr int kDays = 2;
    const auto& levels = MagicEvent::Instance().Levels();
    auto play = [&](Crowd& crowd, int) {
        Lawn lawn;
        int points = 0, trees = 0;
        crowd.Play([&] {
            lawn = {};
            lawn.things[12101] = 1;
            points = 0;
        }, [&](int& gifts) {
            int step = lawn.WorkOff(12101, 12101);
            lawn.Merge(12102, 12105);
            // Grown trees are taken off the lawn as they are counted, or the next step would count
            // them again.
            trees += std::exchange(lawn.things[12105], 0);
            points += lawn.Merge(12211, 12218);
            gifts = GiftsFor(levels, points);
            return step;
        });
        std::cout << "with " << trees / 100. << " cherry trees\n";
    };
    ExpectGiftsForAll(int(levels.size()), kDays, play);
}

TEST_F(PotTest, WhoIsRightStaysAndWhoWasWrongGoesElsewhere) {
    Guesser guesser;
    guesser.pot.Hide(3, 1);
    std::vector<int> hidden = guesser.run.trueList;
    ASSERT_EQ(guesser.pot.Invite(hidden[0]), 0);
    EXPECT_EQ(guesser.pot.Invite(hidden[0]), -1) << "is there already";
    guesser.pot.Invite(hidden[2]);
    EXPECT_EQ(guesser.pot.SendBack(1), hidden[2]);
    EXPECT_EQ(guesser.pot.Invite(hidden[2]), 1);
    guesser.pot.Invite(hidden[1]);
    EXPECT_EQ(guesser.pot.Judge(), (std::vector{true, false, false}));
    EXPECT_EQ(guesser.pot.Row(), (std::vector{hidden[0], 0, 0}));
    // Three hidden and one decoy made four choices; the colour that was found has left them, which
    // gives three.
    EXPECT_EQ(guesser.run.allList.size(), 3u);
    EXPECT_EQ(guesser.pot.SendBack(0), 0) << "it was found";
    // The first free slot is 1, and that is where this colour was just judged wrong, so it is
    // refused.
    EXPECT_EQ(guesser.pot.Invite(hidden[2]), -1) << "it was wrong there";
    int swept = guesser.pot.Sweep();
    EXPECT_FALSE(Holds(hidden, swept));
    EXPECT_EQ(guesser.pot.Sweep(), 0);
    EXPECT_TRUE(guesser.pot.IsWhole());
    // The found colour and the decoy are gone by now, so whoever is dropped here is still needed
    // to fill the row.
    guesser.run.allList.pop_back();
    EXPECT_FALSE(guesser.pot.IsWhole());
}

TEST_F(RiddleTest, ALevelIsPaidOnceAndTheNextOneStands) {
    Solve();
    EXPECT_EQ(event.run->level, 2);
    auto before = Owned();
    event.run.Read();  // a kill while the pot spits
    EXPECT_EQ(event.run->level, 2);
    EXPECT_TRUE(event.Riddle().IsWhole());
    EXPECT_EQ(Owned(), before);
    int cherries = event.run->guoshiNum, colour = event.run->allList.front();
    ASSERT_EQ(event.Invite(colour).slot, 0);
    EXPECT_EQ(event.run->guoshiNum, cherries - 1);
    event.SendBack(0);
    EXPECT_EQ(event.run->guoshiNum, cherries);
    event.run->guoshiNum = 0;
    EXPECT_EQ(event.Invite(colour).slot, -1);
}

// Also a player who wins all of them, again and again
TEST_F(RiddleTest, SevenLevelsMakeARainbow) {
    for (int level = 1; level <= 15; ++level) {
        // The check comes before the win of its round: at level 8 seven wins are done, and the
        // robe must be complete from there on.
        EXPECT_EQ(event.run->robe == MagicEvent::kAllColours, level > 7) << level;
        Solve();
    }
    event.run->robe = MagicEvent::kAllColours;
    event.Open();
    Play(1);
    TakePicture("rainbow");
}

TEST_F(RiddleTest, CherriesRainAndAreHandedIn) {
    auto& board = *ItemCreateManager::Instance();
    Object* tree = board.CreateItemByItemId("12105", "0,0,0", {});
    ASSERT_NE(tree, nullptr);
    Play(1);
    Tap(tree->Position());
    Play(2);
    int cherries = board.GetItemNumById("12106");
    EXPECT_GE(cherries, 7);
    int held = event.run->guoshiNum;
    Tap(board.GetItemByItemId("12106")->Position());
    Play(2);
    EXPECT_EQ(event.run->guoshiNum, held + cherries);
    EXPECT_EQ(board.GetItemNumById("12106"), 0);
}

TEST_F(RiddleTest, AFingerInvitesSweepsAndWins) {
    OpenSixthLevel();
    TakePicture("hut");
    const std::vector<int> hidden = event.run->trueList;
    auto invite = [&](int colour) {
        TapOn("MagicDlg/view/choices/" + ToText(colour));
        Play(0.6f);
    };
    // Keeps the first two right and moves the others one slot on, with the third colour last. Four
    // hidden colours would be invited as 0, 1, 3, 2, so two are found and two are wrong.
    for (size_t i = 0; i < hidden.size(); ++i)
        invite(i < 2 ? hidden[i] : hidden[i + 1 < hidden.size() ? i + 1 : 2]);
    Play(0.9f);
    TakePicture("judged");
    Play(2);
    EXPECT_EQ(event.run->chosedList.size(), 2u);
    TapOn("MagicDlg/view/broom");
    Play(0.4f);
    TakePicture("swept");
    Play(1.5f);
    EXPECT_EQ(event.run->removeItemNum, 0);
    int level = event.run->level;
    for (size_t i = 2; i < hidden.size(); ++i)
        invite(hidden[i]);
    Play(2.2f);
    TakePicture("won");
    Play(3);
    EXPECT_EQ(event.run->level, level + 1);
    TapOn("MagicDlg/view/broom");
    Play(1);
    TakePicture("brooms");
    EXPECT_NE(Scene::Find("MagicGetRemoceItem"), nullptr);
}

// The order is the whole riddle.
TEST_F(RiddleTest, ColoursComeInTheOrderInWhichAQuickHandInvitesThem) {
    OpenSixthLevel();
    auto invite = [](int colour) { TapQuicklyOn("MagicDlg/view/choices/" + ToText(colour)); };
    std::vector<int> row = event.run->trueList;
    // Moving everybody by one puts each colour in a wrong slot: a, b, c becomes b, c, a. The guess
    // can't win, and its order differs from the hidden one.
    std::ranges::rotate(row, row.begin() + 1);
    for (int colour : row)
        invite(colour);
    ASSERT_EQ(event.run->chosedList.size(), 2u);
    EXPECT_EQ(event.run->chosedList.front()->list, row);
    const Button& broom = *Scene::Find("MagicDlg/view/broom")->Get<Button>();
    EXPECT_FALSE(broom.Interactive()) << "the pot is still thinking";
    Play(6);
    EXPECT_TRUE(broom.Interactive());
    const int cherries = event.run->guoshiNum;
    // Slot 0 is free again. The front colour was wrong there and is sent back without a cost,
    // while the back colour was tried in the last slot and may come once the way is clear.
    invite(row.front());
    EXPECT_EQ(event.run->guoshiNum, cherries) << "who was wrong there comes back";
    invite(row.back());
    EXPECT_EQ(event.run->guoshiNum, cherries) << "before anybody else comes";
    Play(1);
    invite(row.back());
    EXPECT_EQ(event.run->guoshiNum, cherries - 1);
}

TEST_F(RiddleTest, WhoHasNoCherriesOrLooksForABroomIsLedToMoreAndToTheHillLast) {
    const auto leave = [this] {
        event.Open();
        Play(1);
        Scene::Find("MagicDlg")->Get<BaseDialog>()->CloseAction();
    };
    const auto goForBrooms = [this] {
        event.Open();
        Play(1);
        DialogManager::Open("MagicGetRemoceItem");
        Play(1);
        Scene::Find("MagicGetRemoceItem")->Send("ClickGoBack");
    };
    const auto hill = [] { return Scene::Find("MaxmineraItem")->Find("jianTou"); };
    EXPECT_EQ(LeadsTo(leave), "");
    EXPECT_FALSE(hill()) << "there are cherries left";
    event.run->guoshiNum = 0;
    EXPECT_EQ(LeadsTo(leave), "");
    EXPECT_TRUE(hill());
    // Nothing is removed between the rounds, so each new thing has to win over those already lying
    // on the map. The cherry comes last and beats them all.
    for (const auto& [thing, count] : {std::pair("12103", 3), {"12104", 3}, {MagicEvent::kTree, 1}, {MagicEvent::kCherry, 1}}) {
        for (int i = 0; i < count; ++i)
            ItemCreateManager::Instance()->CreateItemByPosition(thing, {});
        EXPECT_EQ(LeadsTo(leave), thing) << "before all that came earlier";
    }
    EXPECT_EQ(LeadsTo(goForBrooms), MagicEvent::kTree);
    ItemCreateManager::Instance()->CreateItemByPosition(MagicEvent::kBroom, {});
    EXPECT_EQ(LeadsTo(goForBrooms), MagicEvent::kBroom);
}

TEST_F(RiddleTest, WhoClosesThePageIsLedToTheHillOnlyWhileATapHelpsThere) {
    Object& hill = *Scene::Find("MaxmineraItem");
    const auto isLedTo = [&] {
        event.Open();
        Play(1);
        Scene::Find("MagicDlg")->Get<BaseDialog>()->CloseAction();
        Play(1);
        return bool(hill.Find("jianTou"));
    };
    event.run->guoshiNum = 0;
    for (const auto& worker : player().workers)
        worker->state = 1;
    EXPECT_FALSE(isLedTo());
    EXPECT_FALSE(Scene::Find("Canvas/PrefabUITips")) << "who only closes the page hears nothing of workers";
    // The workers are still busy here; finished work with something to drop is the one thing that
    // changes.
    const auto work = KanFaModel::Instance().GetKanFaStateInfo(hill.Get<BaseItem>()->Tile()->localPos);
    std::tie(work->state, work->dropList) = std::pair(KanFaStateInfo::Done, std::vector<std::string>{"12102"});
    EXPECT_TRUE(isLedTo()) << "that needs no worker";
    for (const auto& worker : player().workers)
        worker->ResetState();  // or their work would be what holds up
    Play(4);
    while (GlobalManager::mainMapCtl().hasIdleTile())
        ItemCreateManager::Instance()->CreateItemByPosition("320", {});
    EXPECT_FALSE(isLedTo());
    EXPECT_FALSE(Scene::Find("Canvas/PrefabUITips")) << "who only closes the page hears nothing of room";
}

TEST_F(RiddleTest, BroomsAreSoldOnlyWhileTheRunLasts) {
    player().gold = player().zuanShi = 1000;
    event.Open();
    Object* shop = DialogManager::Open("MagicGetRemoceItem");
    Play(1);
    shop->At<Button>("view/gems/buyBtn").Click();
    Play(1);
    TakePicture("brooms_for_gems");
    ASSERT_TRUE(Scene::Find("CostDiamond"));
    // The clock passes the end by one second while the shop and the confirmation are still open.
    // Both clicks must look at the time again, or they would still take coins or gems.
    Clock::Shift(event.LeftTime() + 1);
    shop->At<Button>("view/coins/buyBtn").Click();
    EXPECT_EQ(player().gold, 1000);
    Scene::Find("CostDiamond")->Send("ClickBuyBtn");
    EXPECT_EQ(player().zuanShi, 1000);
    const int brooms = event.run->removeItemNum;
    event.TakeVideoBroom();
    EXPECT_EQ(event.run->removeItemNum, brooms + 1) << "the video began in time";
    EXPECT_GT(event.GetCdLeftTime(), 0) << "the next one isn't there yet";
    Play(1);
    EXPECT_EQ(Scene::Find("MagicGetRemoceItem"), nullptr);
    EXPECT_NE(Scene::Find("MagicDlg"), nullptr);
}

TEST_F(RiddleTest, GuessesStayInSight) {
    event.run->level = 11;
    Solve();
    // Invented guesses go in at the front because the last entry is the row that is still being
    // filled.
    while (event.run->chosedList.size() < 6)
        event.run->chosedList.insert(event.run->chosedList.begin(), std::make_shared<ListInfo>(ListInfo{{1, 2, 3, 4, 5, 6}}));
    event.Open();
    Play(1);
    TakePicture("guesses");
    auto window = Scene::Find("MagicDlg/view/rows");
    const float half = window->Size().y / 2;
    for (Object* row : Scene::Find("MagicDlg/view/rows/content")->Children()) {
        // Measured from the middle of the window, so a row of height 80 at 250 reaches to 290 and
        // fits a half height of 300. One unit is left for rounding.
        const float middle = window->ToLocal(row->Position()).y;
        EXPECT_LE(std::abs(middle) + row->Size().y / 2, half + 1);
    }

    // The invented guesses have colour 1 in slot 0, colour 2 in slot 1 and so on. Slot + 1 was
    // therefore tried here and would be refused.
    const int slot = event.Riddle().FreeSlot(), tried = slot + 1;
    const int colour = event.run->allList.front() == tried ? event.run->allList.back() : event.run->allList.front();
    TapOn("MagicDlg/view/choices/" + ToText(colour));
    Play(0.5f);
    ASSERT_EQ(event.Riddle().Row()[size_t(slot)], colour);
    const auto& rows = Scene::Find("MagicDlg/view/rows/content")->Children();
    rows.front()->At<Button>("slots/" + ToText(slot)).Click();
    EXPECT_EQ(event.Riddle().Row()[size_t(slot)], colour) << "an older guess can't be taken back";
    rows.back()->At<Button>("slots/" + ToText(slot)).Click();
    EXPECT_EQ(event.Riddle().Row()[size_t(slot)], 0);
}

TEST_F(RiddleTest, PointsFillBottles) {
    event.run->rewardLevel = 2;
    // Two bottles are already earned and the third is half way, so the levels must be equal for 0
    // and 1, lower for 2 and zero for 3.
    event.run->score = event.Levels()[2]->needJf / 2;
    DialogManager::Call("OpenMagicReward");
    Play(2);
    TakePicture("pantry");
    auto level = [](int bottle) {
        return Scene::Find("MagicReward/view/gifts/list")->Get<RecyclingList>()->CellOf(bottle)->At<Image>("stand/liquid").FillAmount();
    };
    EXPECT_GT(level(0), level(2));
    EXPECT_EQ(level(0), level(1));
    EXPECT_GT(level(2), 0);
    EXPECT_EQ(level(3), 0);
}

TEST_F(RiddleTest, ANewPlayerIsTaughtAndCannotLose) {
    Store::SetInt(MagicEvent::kLesson, 0);
    event.run.Clear();
    Announce(55);
    Quiet();
    EXPECT_EQ(event.run->trueList.size(), 2u);
    event.Open();
    Play(2);
    TakePicture("lesson");
    const std::vector<int> choices = event.run->allList;
    for (int colour : choices) {
        TapOn("MagicDlg/view/choices/" + ToText(colour));
        Play(0.8f);
    }
    EXPECT_EQ(event.run->level, 2);
    EXPECT_EQ(event.run->guoshiNum, 3) << "the pot gives a newcomer's cherries back";
    Play(0.8f);
    // This tap falls into the payout and leaves the lesson at 2. The second one, after the pot has
    // settled, brings it to 3 with no decoy left.
    TapOn("MagicDlg/view/broom");
    Play(5);
    EXPECT_EQ(Store::Int(MagicEvent::kLesson), 2) << "whoever taps while the pot pays still learns about the broom";
    TakePicture("lesson2");
    TapOn("MagicDlg/view/broom");
    Play(2);
    EXPECT_EQ(event.run->errorNum, 0);
    EXPECT_EQ(Store::Int(MagicEvent::kLesson), 3);
}
