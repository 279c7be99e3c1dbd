/*
 * Tests the monthly pass from its first announcement to the settling of its end: levels and
 * surprises earned by points, the tasks of the day, the turns of the costumes, the sale, and how
 * its pages look. An announcement starts a run, tasks or AddPoints feed it, and BuyPass opens the
 * golden gifts. Pass and season are single instances shared by the tests, so one that needs a
 * second run first sets monthlyPassInfo to null. Time moves with Clock::Shift, and Enter or Meet
 * then lets the events notice it.
 */
#include "PassTest.h"
#include "engine/core/Lists.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "game/core/rows/SeasonRewardInfo.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/net/Purchases.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/QuestionDlg.h"
#include "game/ui/RewardTrack.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"
#include "tests/game/net/TestStore.h"
#include "tests/game/play/Readable.h"
#include "tests/game/ui/TestPanel.h"

namespace {
class MonthlyPassTest : public PassTest {
protected:
    // Removes the other announcements, so that this pass stands alone for 28 days. It leaves a run
    // that has already begun as it is.
    void Begin(int id = MonthlyPass::kId) {
        CommondInfo::activityDic.Clear();
        Announce(id, 0, "28");
    }
    // Needs a run, since it dereferences the pointer. Where there may be none, the tests ask
    // pass.Run() and compare with null.
    MonthlyPassInfo& Run() { return *pass.state->monthlyPassInfo; }
    std::vector<int> Today() {
        std::vector<int> ids;
        for (const auto& task : Run().monthlyPassTaskStates)
            ids.push_back(task->id);
        return ids;
    }
};
}

TEST_F(MonthlyPassTest, PointsPassManyLevelsAndThenBringSurprises) {
    Begin();
    Run().curlevel = 39;
    // 5000 less the 360 of the last level leaves 4640. That makes four surprises at 1000 each and
    // 640 points over, and each surprise counts as a level too: 40 + 4 = 44. The 4640 beyond the
    // last level are what the week's limit is measured by.
    pass.AddPoints(5000);  // 360 for the last level
    EXPECT_EQ(Run().curlevel, 44);
    EXPECT_EQ(Run().rewardtimes, 4);
    EXPECT_EQ(Run().curscore, 640);
    EXPECT_EQ(Run().maxscoreuse, 4640);
    // Close to the limit only one of the two 300s counts: 640 + 300 = 940. The new week lifts the
    // limit but keeps those points, so 60 more fill the thousand for the fifth surprise.
    Run().maxscoreuse = 9999;
    pass.AddPoints(300);
    pass.AddPoints(300);
    EXPECT_EQ(Run().curscore, 940) << "a week has its limit";
    Hooks::newWeek();
    pass.AddPoints(60);
    EXPECT_EQ(Run().rewardtimes, 5);
}

TEST_F(MonthlyPassTest, ItSaysWhenItIsNewWhatIsDoneTodayAndWhatGoesOn) {
    Begin();
    Quiet();
    for (bool isNew : {true, false})
        for (const char* language : {"en", "dy"}) {
            Speak(language);
            // The late state is a finished pass: 40 levels and four surprises. Tasks 0 and 3 are
            // marked as done, and the fourth one's mark is checked below.
            Run().curlevel = isNew ? 0 : 44;
            Run().rewardtimes = isNew ? 0 : 4;
            for (size_t task : {0, 3})
                Run().monthlyPassTaskStates[task]->iscomplete = !isNew;
            Object* dialog = pass.Open();
            ASSERT_NE(dialog, nullptr);
            Play(1.2f);
            TakePicture(std::string(isNew ? "pass-new-" : "pass-late-") + language);
            // Compared with !isNew, so the text has to be there late in the pass and has to be
            // missing in a new one.
            EXPECT_EQ(dialog->At<Label>("view/goal/last/text").GetText() == Texts::Of(8134), !isNew);
            EXPECT_EQ(dialog->Find("view/tasks")->ChildAt(3)->Find("done")->Active(), !isNew);
            LooksRight(*dialog);
            dialog->Destroy();
            Play(3);
        }
    // The language is shared with whatever runs next, so it goes back to English.
    Speak("en");
}

TEST_F(MonthlyPassTest, ItsButtonShowsThePointsOfThisMonthAndTakesThem) {
    for (int id : {4001, 4003}) {
        pass.state->monthlyPassInfo = nullptr;
        Begin(id);
        Meet();
        auto points = SideButtons::Of("monthlypassbtn")->Find("points");
        EXPECT_EQ(points->Get<Image>()->PictureName(), "itemIcon/pass" + ToText(id));
        EXPECT_EQ(points->tag, pass.PointsId());
    }
}

TEST_F(MonthlyPassTest, TheRunSaysWhichPassItIs) {
    Begin();
    // An activityid that doesn't fit the run is saved and read back. Levels and config must still
    // be found, so they have to depend on the run and not on this field.
    pass.state->activityid = 4;
    pass.state.Save();
    pass.state.Read();
    EXPECT_EQ(pass.Levels().size(), size_t(MonthlyPass::kLevels));
    EXPECT_NE(pass.Config(), nullptr);
}

TEST_F(MonthlyPassTest, ATrialIsTheFirstPassAndNobodysTurn) {
    // A trial shows the first pass, 3001, but leaves no entry in monthlyOpenTimes. So it uses up
    // nobody's turn.
    Begin(MonthlyPass::kTrial);
    ASSERT_NE(pass.Run(), nullptr);
    EXPECT_EQ(Run().actid, 3001);
    EXPECT_TRUE(pass.state->monthlyOpenTimes.empty());
}

TEST_F(MonthlyPassTest, EachCostumeComesWithItsAvatar) {
    Table<MontyLyConfig> passes("montyLyConfigs", "acitivtyExcel");
    // The costumes are handed out first and the hook runs once for them together. Then each row's
    // avatar must be both in the player's list and among the pictures.
    for (const auto& config : passes.Rows())
        player().AddDressId(config->dressId);
    Hooks::addAvatars();
    for (const auto& config : passes.Rows())
        EXPECT_TRUE(HeadModel::Instance().stateInfo->IsInHeardList(config->rewardicon) && Pictures::Find("UIIcon/" + config->rewardicon))
            << config->activityid;
}

TEST_F(MonthlyPassTest, FriendsTakeTurnsUntilAllCostumesAreWon) {
    for (int turn = 0; turn < 16; ++turn) {
        Begin();
        ASSERT_NE(pass.Run(), nullptr);
        // Turns 0 to 13 go through 3001 to 3014. Then the round starts again, but 3001 has been
        // won, so turn 14 brings 3002 and turn 15 brings 3003.
        EXPECT_EQ(Run().actid, turn < 14 ? 3001 + turn : turn == 14 ? 3002 : 3003);
        // Gifts are counted from zero, so the costume of level 40 is claimed as 39, and the golden
        // one is meant.
        if (Run().actid == 3001)
            Run().curlevel = 40, pass.Claim(39, true);
        pass.state->monthlyPassInfo = nullptr;
    }
    // With every turn marked as complete, the usual pass has nobody left and doesn't begin. A pass
    // with its own number, such as 4002, still does.
    for (const auto& turn : pass.state->monthlyOpenTimes)
        turn->iscomplete = true;
    Begin();
    EXPECT_EQ(pass.Run(), nullptr);
    Begin(4002);
    ASSERT_NE(pass.Run(), nullptr);
    EXPECT_EQ(pass.Config()->dressId, 1460);
    EXPECT_EQ(pass.GiftOf(39, true).at(0).itemId, Wardrobe::kCostumes + 1460);
    // Owning the costume must not change the gift of the run in which it was won. Only the next
    // run of the same pass replaces it with 2139.
    player().AddDressId(1460);
    EXPECT_EQ(pass.GiftOf(39, true).at(0).itemId, Wardrobe::kCostumes + 1460) << "what was won in it stays";
    pass.state->monthlyPassInfo = nullptr;
    Begin(4002);
    EXPECT_EQ(pass.GiftOf(39, true).at(0).itemId, 2139) << "and when it comes again there is something else";
}

TEST_F(MonthlyPassTest, TasksOfTheDay) {
    Begin();
    EXPECT_EQ(Today(), (std::vector<int>{10, 20, 30, 60}));
    // The task gives its points in parts: 50 after the first 150 stamina, and 40 more by the
    // second. That is 90, just the price of level 1, so the score is back at 0.
    Hooks::monthlyPassTask(MonthlyTask::Stamina, 150);
    EXPECT_EQ(Run().curscore, 50) << "two stars";
    Hooks::monthlyPassTask(MonthlyTask::Stamina, 150);
    EXPECT_EQ(Run().curlevel, 1);  // for 90
    EXPECT_EQ(Today(), (std::vector<int>{20, 30, 60, 70})) << "merges take the place of the first that is done";
    // The coins add nothing here. 80 merges make twice ten, which gives the 20 expected below.
    Hooks::monthlyPassTask(MonthlyTask::Coins, 9999);
    for (int i = 0; i < 80; ++i)
        Hooks::monthlyPassTask(MonthlyTask::Merges, 1);
    EXPECT_EQ(Run().curscore, 20) << "ten for every forty";
    // Reported twice, but it counts once: 20 + 50 = 70.
    for (int i = 0; i < 2; ++i)
        Hooks::monthlyPassTask(MonthlyTask::DailyList, 1);
    EXPECT_EQ(Run().curscore, 70);

    Run().payviprewardStates = {2, 3};
    // A new day sets up new tasks and takes level 3 off the list of golden gifts taken, while
    // level 2 stays on it. Only the first three tasks are compared.
    Hooks::newDay();
    std::vector<int> today = Today();
    EXPECT_EQ((std::vector<int>{today[0], today[1], today[2]}), (std::vector<int>{10, 40, 50}));
    EXPECT_EQ(Run().payviprewardStates, std::vector<int>{2}) << "the stamina of level 3 comes anew";
    EXPECT_FALSE(pass.StaminaWaits()) << "nobody has bought the pass";
    pass.BuyPass();
    // Waiting stamina needs both the bought pass and the level at which it is given.
    Run().curlevel = MonthlyPass::kStaminaLevel;
    EXPECT_TRUE(pass.StaminaWaits());
}

TEST_F(MonthlyPassTest, NewsOfATaskWaitForTheOpenMap) {
    Begin();
    Quiet();
    Object* page = pass.Open();
    ASSERT_NE(page, nullptr);
    Play(1);
    // The news object is made at once, but its view stays hidden while the page is open, here for
    // six seconds. Once the page is gone, half a second is enough.
    Hooks::monthlyPassTask(MonthlyTask::Stamina, 60);
    Play(6);
    auto news = Scene::Find("MonthlypassNewTask");
    ASSERT_TRUE(news);
    EXPECT_FALSE(news->Find("view")->Active());
    page->Destroy();
    Play(0.5f);
    EXPECT_TRUE(news->Find("view")->Active());
}

TEST_F(MonthlyPassTest, ADailyListThatIsDoneCountsForAPassThatBeginsLater) {
    // The flag is set before the pass begins. The new run must pick it up by itself, with the same
    // 50 points as when the list is finished during the pass.
    DailyTaskModel::Instance().dailyStateInfo->_taskAllComplete = true;
    Begin();
    EXPECT_EQ(Run().curscore, 50);
    EXPECT_FALSE(Holds(Today(), 60)) << "merges have taken its place";
}

TEST_F(MonthlyPassTest, WhatIsPaidForAndEarnedOutlivesAnything) {
    Begin();
    Quiet();
    pass.AddPoints(180);
    constexpr int kSurprises = 3;
    // Written past AddPoints, so the state is saved by hand before the game is entered again.
    Run().rewardtimes = kSurprises;
    pass.state.Save();
    Clock::Shift(28 * kDay);
    Enter();
    ASSERT_TRUE(pass.IsOver());
    Ledger before = Owned();
    pass.BuyPass();
    Enter();
    Meet();
    Ledger now = Owned();
    EXPECT_EQ(pass.Run(), nullptr);
    EXPECT_EQ(now["1970"] - before["1970"], 2);
    EXPECT_EQ(now["1980"] - before["1980"], 2);
    // Some of the surprise items are also ordinary gifts. The count starts at -2 to take out the
    // two of level 2, so five items found would mean three surprises.
    int surprises = -2;  // of the second level's golden gift
    for (int item : MonthlyPass::Surprises())
        surprises += now[ToText(item)] - before[ToText(item)];
    EXPECT_EQ(surprises, kSurprises);
}

// What it promised until then is over; it is sold for the gifts that were reached, and never for none.
TEST_F(MonthlyPassTest, WhenTimeIsUpItIsSoldForWhatWasReached) {
    for (int reached : {0, 2}) {
        SCOPED_TRACE(reached);
        TestStore store;
        Begin();
        Quiet();
        pass.AddPoints(90 * reached);
        Object* dialog = pass.Open();
        Play(1);
        dialog->Send("OpenJQPanel");
        Play(1);
        ASSERT_NE(Scene::Find("MonthlyPassBuyDlg"), nullptr);
        for (auto [extra, level] : {std::pair("9984", "Level 3"), {"9985", "Level 6"}, {"9983", "Level 40"}})
            EXPECT_EQ(Scene::Find("MonthlyPassBuyDlg/view/extras/" + std::string(extra))->At<Label>("level").GetText(), level);
        // The purchase starts while the pass is running, and its payment is reported after the
        // end, further down. What it buys then depends on how much was reached.
        Purchases::Buy("9.99", "monthlyPass");
        Clock::Shift(28 * kDay);
        Play(2);
        EXPECT_EQ(Scene::Find("MonthlyPassBuyDlg"), nullptr);
        EXPECT_FALSE(dialog->Find("view/tasks")->Active());
        dialog->Send("OpenJQPanel");
        Play(2);
        auto sale = Scene::Find("MonthlyPassBuyDlg");
        // With nothing reached no sale opens, which counts as 0. With two levels it shows two
        // gifts.
        EXPECT_EQ(sale ? sale->Find("view/reached")->ChildCount() : 0, reached);
        TakePicture("passOver" + ToText(reached));
        store.Pay("late" + ToText(reached), "p", "9.99");
        EXPECT_EQ(pass.HasPass(), reached > 0);
        Quiet();
        pass.state->monthlyPassInfo = nullptr;
        Begin();
        // With two levels reached the payment went to the old pass, so the next one begins without
        // it. With none reached it was kept, and the next one begins as bought.
        EXPECT_EQ(pass.HasPass(), reached == 0) << "then it is for the next one";
        pass.state->monthlyPassInfo = nullptr;
    }
}

TEST_F(MonthlyPassTest, ItsPageOpensAtTheFirstGiftThatCanBeTaken) {
    Begin();
    Quiet();
    pass.AddPoints(90 * 25);
    pass.BuyPass();
    pass.PayAll();
    // PayAll has emptied the track, so after the new day the stamina of a much lower level is what
    // waits. The page must open there and not at the level reached.
    Hooks::newDay();
    ASSERT_TRUE(pass.StaminaWaits());
    pass.Open();
    Play(2);
    auto track = Scene::FindAll<RewardTrack>().at(0);
    // ShownGift counts from zero, as the claims do, while the level constant counts from one.
    EXPECT_TRUE(track->ShownGift(MonthlyPass::kStaminaLevel - 1, true)) << "far behind the level at which they are";
    const int stamina = player().tiLi;
    track->TakeAll();
    Play(2);
    EXPECT_EQ(player().tiLi, stamina + 30);
    EXPECT_TRUE(track->ShownGift(pass.LevelsReached() - 1, true)) << "and then they see how far they are";
}

TEST_F(MonthlyPassTest, AShortOneDoesntBeginAgain) {
    // Begin would announce 28 days, so this one is announced directly with two. After its end the
    // announcement still stands, and a second look a minute later must not start another run.
    Announce(MonthlyPass::kId, 0, "2");
    ASSERT_NE(pass.Run(), nullptr);
    Later(2 * kDay);
    Later(60);
    EXPECT_EQ(pass.Run(), nullptr);
}

TEST_F(MonthlyPassTest, BuildingIsFasterUntilItEnds) {
    Begin();
    EXPECT_EQ(GameData::Instance().GetBuildTime(100), 100);
    // The item cuts building time by a quarter, from 100 to 75. It ends by the clock, 28 days
    // later, without being taken away by hand.
    Rewards::Grant({{MonthlyPass::kFasterBuilding, 1}});
    EXPECT_EQ(GameData::Instance().GetBuildTime(100), 75);
    Later(28 * kDay);
    EXPECT_EQ(GameData::Instance().GetBuildTime(100), 100);
}

namespace {
// All passes and seasons on three screens and in three languages. With LOOK=FOLDER each leaves its picture there.
class PassLooks : public MonthlyPassTest, public testing::WithParamInterface<int> {
protected:
    void SetUp() override {
        // The width is set before the base class sets up, so that anything laid out there already
        // has this screen's size.
        width = GetParam();
        MonthlyPassTest::SetUp();
    }
    void Look(TimedEvent& event, const std::string& name) {
        for (const char* language : {"en", "dy", "ry"}) {
            SCOPED_TRACE(name + " " + language);
            Speak(language);
            Object* dialog = event.Open();
            ASSERT_NE(dialog, nullptr);
            Play(1.2f);
            LooksRight(*dialog);
            // Each language is checked on each screen, but pictures are fewer: three at 1334 and
            // one at the other widths, five for each name. The std::string makes this a comparison
            // of text and not of pointers.
            if (width == 1334 || language == std::string("dy"))
                TakePicture(name + "_" + std::to_string(width) + language);
            dialog->Destroy();
            Frames(2);
        }
        Speak("en");
    }
};
}
INSTANTIATE_TEST_SUITE_P(Screens, PassLooks, testing::Values(1334, 1624, 1000));

TEST_P(PassLooks, Passes) {
    // Goes from 3001 to 3014 and jumps to 4001 to 4004, eighteen passes. The first fourteen can't
    // be asked for by number; they come by turns as the usual pass begins again, so the order has
    // to match the names of the pictures.
    for (int id = 3001; id <= 4004; id = id == 3014 ? 4001 : id + 1) {
        Begin(id > 4000 ? id : MonthlyPass::kId);
        Quiet();
        // Spreads the levels between 0 and 36. 3001 leaves 5 when divided by 7 and gets level 30,
        // and 3003 leaves 0 and looks like a new pass.
        Run().curlevel = id % 7 * 6;
        Run().curscore = 50;
        Run().normallevelRewardStates = {1, 2, 3, 4, 5};
        Hooks::monthlyPassTask(MonthlyTask::Stamina, 150);
        Look(pass, ToText(id));
        pass.state->monthlyPassInfo = nullptr;
    }
}

TEST_P(PassLooks, Seasons) {
    for (int stage = 1; stage <= 7; ++stage) {
        season.seasonInfo.Clear();
        CommondInfo::activityDic.Clear();
        // Begun so long ago that the wanted stage is the current one: for stage 3 that is 56 days,
        // the length of the two before it.
        Announce(Season::kId, (stage - 1) * 28 * kDay, "28,28,28,28,28,28,28");
        season.seasonInfo->seasonRewardList = {season.Row()->itemList[0], season.Row()->itemList[1]};
        Quiet();
        Look(season, "season" + ToText(stage));
    }
}

TEST_F(MonthlyPassTest, TestersMayRemoveItAndAreAskedFirst) {
    TestPanel tester;
    Enter();
    Begin();
    ASSERT_TRUE(pass.HasRun());
    TestPanel::Press(18);
    Frames(40);
    ASSERT_TRUE(Scene::Find<QuestionDlg>());
    Scene::Find<QuestionDlg>()->ClickNo();
    Frames(40);
    EXPECT_TRUE(pass.HasRun());
    TestPanel::Press(18);
    Frames(40);
    TakePicture("remove-pass");
    Scene::Find<QuestionDlg>()->ClickOk();
    Frames(40);
    EXPECT_FALSE(pass.HasRun());
    // Reads the state again, so that the pass is gone from what was saved and not just from
    // memory.
    pass.state.Read();
    EXPECT_FALSE(pass.HasRun());
}
