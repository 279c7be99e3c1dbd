/*
 * Plays the game through scripted touches, waits and direct events, and compares what the board,
 * the player's record and the open dialogs show before and after. Most tests take stock first,
 * then act, let frames run until animations and queued dialogs have had their turn, and look
 * again. Many call Enter() in between, which stands for closing the game and starting it again, so
 * what they find afterwards must have come from saved progress. Objects belong to one such run, so
 * those needed after Enter() are looked up anew, while item ids and cells stay good. The board,
 * the models and the clock are shared by all steps of a test, which makes the order of setting a
 * value, saving it and entering matter.
 */
#include <iostream>
#include <set>

#include "engine/core/Random.h"
#include "EagerPlayer.h"
#include "game/board/MergeRule.h"
#include "game/core/BoxModel.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/PlayerRows.h"
#include "game/core/rows/SeasonRows.h"
#include "game/core/rows/SeasonUnLockInfo.h"
#include "game/core/rows/StoryRows.h"
#include "game/land/HaidaoCloudItem.h"
#include "game/life/people/OpenRoleDialog.h"
#include "game/story/Stories.h"
#include "game/ui/FlyingReward.h"

// Each drag uses up what the one before has made: 60 becomes 70, 70 becomes 80, and 80 becomes the
// friend, item 10. So one 10 and none of the three lower kinds must remain.
TEST_F(PlayTest, ThreeMergesBringTheFirstFriendAndARestartKeepsThem) {
    Drag({-3, -1}, {-2, -2});
    Drag({-2, -2}, {-3, -3});
    Drag({-3, -3}, {-1, -3});
    const auto counts = Counts();
    EXPECT_EQ(counts.at("10"), 1);
    for (const char* merged : {"60", "70", "80"})
        EXPECT_FALSE(counts.contains(merged)) << merged;
    EXPECT_EQ(GameData::Instance().playInfo->roleLevel, 1);
    // Coins are booked in playInfo at once, while UIInfo holds the number on show and lags behind
    // it. After 120 frames the two must agree, and a restart must not pay the coins again.
    int gold = GameData::Instance().playInfo->gold;
    EXPECT_GT(gold, 0);
    EXPECT_LT(GameData::Instance().UIInfo.gold, gold) << "icons are on their way";
    Frames(120);
    EXPECT_EQ(GameData::Instance().UIInfo.gold, gold);
    Enter();
    EXPECT_EQ(Counts(), counts);
    EXPECT_EQ(GameData::Instance().playInfo->gold, gold);
}

TEST_F(PlayTest, WhoWaitsSeesWhatToDoNext) {
    // Watches 660 frames and gathers, by kind of item, the cells of those that were ever stretched
    // above 1.1 of their height. A set of cells is kept, so an item that hops many times counts
    // once.
    auto hopping = [] {
        std::map<std::string, std::set<std::string>> cells;
        for (int i = 0; i < 11 * 60; ++i) {
            Frames(1);
            for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
                if (Object* item = ItemCreateManager::Instance()->GetItemByLocal(key); item && item->LocalScale().y > 1.1f)
                    cells[tile->itemId].insert(key);
        }
        return cells;
    };
    auto three = hopping();
    ASSERT_EQ(three.size(), 1u);
    EXPECT_EQ(three.begin()->second.size(), 3u);

    // With all that can be merged gone, the hint has to fall back on something else: a single kind
    // again, this time one of kindType 22.
    for (Object* item : ItemCreateManager::Instance()->GetMergeable())
        item->Send("DestroyItem");
    Frames(2);
    auto tree = hopping();
    ASSERT_EQ(tree.size(), 1u);
    EXPECT_EQ(ItemRows::GetItemInfoById(tree.begin()->first)->kindType, 22);

    // The finger is never lifted here, so it is down during all the frames that hopping() watches,
    // and no hint may come.
    Input::Press(0, View::ToScreen(Grid::Centre({0, 5})));
    EXPECT_TRUE(hopping().empty()) << "a finger is at work";
}

// Whatever the finger does, items come and go only as merges say.
TEST_F(PlayTest, NothingIsLostOrDoubled) {
    std::vector<Cell> cells;
    // The cells are listed once, before anything is opened. Lands that open later add none, so the
    // play stays on the cells of the start.
    for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
        cells.push_back(Cell::Of(key));
    auto pick = [&] { return cells[size_t(Random::Range(0, int(cells.size())))]; };
    // Draws until a cell lies within the view, since a finger can let go only on the screen. The
    // camera has to be set on the starting cell first: then at least that one is in view and the
    // loop comes to an end.
    auto pickSeen = [&] {
        Cell cell = pick();
        while (!View::ShownNow().Holds(Grid::Centre(cell).XY()))
            cell = pick();
        return cell;
    };
    int warnings = WarningCount();
    for (int i = 0; i < 10000; ++i) {
        if (i % 1000 == 999)
            Enter();
        // Fresh items every 50 rounds keep merges possible over all 10000, which would otherwise
        // use up the board.
        if (i % 50 == 0)
            ItemCreateManager::Instance()->CreateItemByPosition("320", Grid::Centre(pick()));
        Celebrate();
        // Taken after the new item and after Celebrate(), so that neither is mistaken for an
        // effect of the drag that follows.
        auto before = Counts();
        size_t lands = player().openMapTypeList.size();
        const Cell from = pick();
        View::Main()->Owner().SetPosition(Grid::Centre(from));
        const Cell to = pickSeen();
        if (from == to)
            continue;
        // Happens in rounds 100, 300, 500 and so on. The finger is down and has moved but was not
        // released, so the restart must find each item where it was counted. The same drag is then
        // done in full below.
        if (i % 200 == 100) {  // killed with an item in the hand
            Input::Press(0, View::ToScreen(Grid::Centre(from)));
            Frames(2);
            Input::Move(0, View::ToScreen(Grid::Centre(to)));
            Frames(2);
            Enter();
            EXPECT_EQ(Counts(), before);
        }
        Drag(from, to);
        auto after = Counts();
        // Nothing to check where no merge came about. Where a land was opened, its own items are
        // in the counts as well, and the rule for merges can't explain those.
        if (before == after || player().openMapTypeList.size() > lands)  // the clouds' button may lie under the finger
            continue;
        // One kind became fewer, its next more, by the rule.
        std::string old, made;
        for (const auto& [id, count] : before)
            if (after[id] < count)
                old = id;
        // The kind that became fewer names its successor. Reading after[id] above adds a zero for
        // a kind that is gone, which is why before and after were compared earlier than that.
        made = ItemRows::GetItemInfoById(old)->composeId;
        // A wildcard takes the place of one item of the kind, so the numbers of old and made no
        // longer fit the plain rule.
        bool wild = after[ItemIds::wildcard] < before[ItemIds::wildcard];
        if (wild)
            continue;
        int joined = before[old] - after[old];
        bool fits = false;
        // How many lay together can't be seen, only how many went, as some may be left over. So
        // each size from 3 to 29 is tried: it fits if its size less its leftovers equals what is
        // gone and MadeOf gives what was gained. Five gone and two gained, for example, fit at
        // size 5 if that leaves none over.
        for (int count = 3; count < 30; ++count)
            fits |= count - MergeRule::LeftOf(count) == joined && MergeRule::MadeOf(count) == after[made] - before[made];
        EXPECT_TRUE(fits) << joined << " of " << old << " gave " << after[made] - before[made] << " of " << made;
    }
    EXPECT_EQ(WarningCount(), warnings);
    EXPECT_GT(GameData::Instance().playInfo->playerLevel, 3) << "there was something to merge all the time";
}

// The friend and the new level are announced in one go, and their dialogs must come one after the
// other. What exceeds the need of level 1 is carried over, here 5 points.
TEST_F(PlayTest, ANewLevelPaysOnceAndOpensLand) {
    auto& game = GameData::Instance();
    game.playInfo->curExp = 25;
    game.playInfo->roleLevel = 1;
    EventManager::dispatchEvent(EventType::COMPOSEROLEISOK, ItemRows::GetItemInfoById("10"));
    game.playInfoCtl.AddExp(25);
    Frames(120);
    ASSERT_TRUE(Scene::Find<OpenRoleDialog>()) << "the friend is seen first";
    Scene::Find<OpenRoleDialog>()->ClickBtnEvent();
    Frames(120);
    ASSERT_NE(Scene::Find("LevelDialog"), nullptr);
    // Read while the level's dialog is already open, so the 75 coins that follow are those which
    // Celebrate() collects there, and no earlier ones.
    int gold = game.playInfo->gold;
    Celebrate();
    EXPECT_EQ(game.playInfo->playerLevel, 2);
    EXPECT_EQ(game.playInfo->curExp, 5);
    EXPECT_EQ(game.playInfo->gold, gold + 75);
    Frames(60);
    auto open = Scene::Find("level2/open");
    ASSERT_NE(open, nullptr);
    size_t cells = GlobalManager::mainMapCtl().m_openDic.Count();
    Tap(open->Position());
    // After 28 frames the clouds are still parting, yet the cells must be open and the sign gone.
    // The restart below relies on this: the land is opened and saved first, and the show comes
    // after.
    Frames(28);
    EXPECT_GT(GlobalManager::mainMapCtl().m_openDic.Count(), cells);
    EXPECT_EQ(Scene::Find("level2"), nullptr);
    auto opened = Counts();
    Enter();  // killed while the clouds part
    EXPECT_EQ(Counts(), opened);
}

// With SEED=NUMBER in the environment another life
static void SeedLife() {
    // Without SEED the random numbers stay as the fixture has set them. A text that is no number
    // gives seed 0, as atoi returns 0 for it.
    if (const char* seed = std::getenv("SEED"))
        Random::Seed(unsigned(std::atoi(seed)));
}

// The lands of the first evening. A person needs some three seconds a step. With
// LOOK=FOLDER there is a picture of every minute and, up to level 20, of the whole land at each level.
TEST_F(EagerPlayer, AlwaysFindsAWayOn) {
    SeedLife();
    // A run that takes pictures goes on to 14 lands instead of 10, and the limit of minutes at the
    // end grows with it.
    const size_t kLands = LookFolder() ? 14 : 10;
    auto& player = *GameData::Instance().playInfo;
    std::map<std::string, int> done;
    // The order is one of rank: a step takes the first way that finds something to do, so felling
    // is tried only where all the others have failed.
    const std::pair<const char*, bool (*)()> kWays[]{
        {"fogs", LiftFog}, {"dug", DigOut}, {"taps", Collect}, {"sites", Build}, {"producers", Produce}, {"merges", MergeWell}, {"felled", Fell}};
    // Does one thing and counts it under its name. The comparison with 0 after the increment is
    // true each time and merely turns the count into the result. False means that no way has led
    // anywhere, which ends the play.
    auto step = [&] {
        if (GlobalManager::mainMapCtl().ManyCellsLeft() < 25 && MergeWell())  // or what is made finds no room
            return ++done["merges"] > 0;
        for (auto [name, way] : kWays)
            if (way())
                return ++done[name] > 0;
        return false;
    };
    // Minutes are steps / 20, after three seconds a step. The bound of 8000 steps is thus 400
    // minutes, well beyond the 180 that are allowed below, so a slow life ends in a message and
    // not in an endless loop.
    int level = 1, steps = 0, minutesToLevelFive = 0, levelOfFirstOrder = 0;
    auto tell = [&] {
        std::cout << "level " << level << " after " << steps / 20 << " minutes, stamina used up " << m_visits << " times, lands "
                  << player.openMapTypeList.size() << ", friends " << player.roleLevel << ", free cells "
                  << GlobalManager::mainMapCtl().ManyCellsLeft() << ", energy " << player.nengLiang << ", coins " << player.gold;
        for (const auto& [name, count] : done)
            std::cout << ", " << name << " " << count;
        std::cout << std::endl;
    };
    // Parts come by luck, and the statue with them.
    auto goesOn = [&] { return player.openMapTypeList.size() < kLands || !StatueModel::Instance().StatueHasComplete("390"); };
    for (; steps < 8000 && goesOn() && step(); ++steps) {
        if (steps % 20 == 0)
            TakePlayersPicture(steps / 20);
        Celebrate();
        // Zero means that no order has been seen yet, so the level is noted once, at the first
        // one.
        if (levelOfFirstOrder == 0 && !GameData::Instance().orderInfoList.empty()) {
            levelOfFirstOrder = player.playerLevel;
            std::cout << "the first order after " << steps / 20 << " minutes" << std::endl;
        }
        // exchange stores the new level and hands back the old one. Equal values mean that nothing
        // has changed; from here on, level is the one just reached.
        if (std::exchange(level, player.playerLevel) == player.playerLevel)
            continue;
        if (level == 5)
            minutesToLevelFive = steps / 20;
        tell();
        // Two digits keep the pictures in order by name: level 7 gives 107, and without its first
        // digit "land07".
        TakeLandPicture("land" + ToText(100 + level).substr(1));
    }
    tell();
    EXPECT_GE(player.openMapTypeList.size(), kLands);
    EXPECT_LE(minutesToLevelFive, 30);
    EXPECT_TRUE(StatueModel::Instance().StatueHasComplete("390")) << "the first statue";
    EXPECT_LE(steps / 20, LookFolder() ? 300 : 180) << "minutes";
    EXPECT_LE(levelOfFirstOrder, 6);
}

// Whatever is drawn can be done by playing before the day is over, and pays what it shows.
TEST_F(EagerPlayer, FinishesTheTasksOfSevenDaysInARow) {
    SeedLife();
    // Plays until the condition holds or 3000 steps are over, and asks it once more at the end, so
    // the caller learns which of the two it was. The condition may do work of its own, as the one
    // for a day's tasks does, and is asked before each step.
    auto play = [](auto&& until) {
        static constexpr bool (*kWays[])(){LiftFog, Collect, Merge, Fell, Build, Unload, Merge, Produce, CatchSun};
        for (size_t steps = 0; steps < 3000 && !until(); ++steps) {  // each way has its turn
            constexpr int kForTheShop[]{94003, 94004, 94010, 94011};  // also for chests
            constexpr int kServeFriends = 94006, kMergeInTheZoo = 94017, kTakeItsGifts = 94018;
            // Errands for tasks come before the usual ways, but only while such a task wants them.
            // The shop has its chance in steps 1, 41, 81 and so on, so that it doesn't take all
            // the time. After a visit the step is over.
            if (steps % 40 == 1 && std::ranges::any_of(kForTheShop, Wants) && Shop())
                continue;
            if ((Wants(kMergeInTheZoo) || Wants(kTakeItsGifts)) && VisitZoo())
                continue;
            // Friends are served in every fourth step at most. Otherwise the ways are tried in a
            // circle that begins one further each step: step 10 starts with the second of the nine
            // and goes on until one succeeds. So none can starve the others, unlike with a fixed
            // order.
            if (!(steps % 4 == 2 && Wants(kServeFriends) && Serve()))
                for (size_t i = 0; i < std::size(kWays) && !kWays[(steps + i) % std::size(kWays)](); ++i) {}
            Celebrate();
        }
        return until();
    };
    m_pause = 200;
    auto& daily = DailyTaskModel::Instance();
    // The days can only be counted once there are daily tasks, and the play up to level 6 brings
    // them.
    ASSERT_TRUE(play([] { return player().playerLevel >= 6 && DailyTaskModel::Instance().GetTotalTaskNum() > 0; }));
    int first = daily.CurrentChest();  // a day may have been done on the way here
    for (int day = 0; day < 7; ++day) {
        SCOPED_TRACE(day);
        const int64_t midnight = Clock::Now() + CommonUtils::GetDayFreshLeft();
        std::string undone;  // as long as the day lasts: after it there are others
        play([&] {
            // Leaves undone as it was at the last look before midnight. Clearing it first would
            // lose the list of what the day has left open, and the check below would pass.
            if (Clock::Now() >= midnight)
                return true;
            undone.clear();
            // Notes each task that still runs, with its progress, as in "2/5; ". An empty text is
            // both the sign to stop and what the check expects; any other text tells at once what
            // was missed.
            for (const auto& goal : daily.InOrder())
                if (goal->isReward == Goal::Running)
                    undone += Texts::Of(daily.TextOf(*goal)) + " " + ToText(goal->completeNum) + "/" + ToText(goal->needNum) + "; ";
            return undone.empty();
        });
        ASSERT_EQ(undone, "");
        Frames(120);
        // All rewards are added up before the comparison, so two tasks that pay in the same item
        // are both counted.
        Ledger expected = Owned();
        for (const auto& goal : daily.InOrder()) {
            auto [item, count] = Goals::RewardOf(*goal);
            expected[ToText(item)] += count;
            EXPECT_TRUE(daily.Claim(*goal, {}));
        }
        EXPECT_EQ(Owned(), expected);
        // The chests go round in a row. Begun at chest 5 of seven, for instance, day 3 has (5 + 3)
        // % 7 = 1. After seven days the row is back at first.
        int chest = (first + day) % DailyStateInfo::chests;
        EXPECT_EQ(daily.CurrentChest(), chest);
        // Asked before the chest is taken, so that what comes out is compared with what was
        // promised.
        const std::string gift = ToText(daily.GiftOf(chest).itemId);  // pet cards, while there is an album
        EXPECT_EQ(daily.TakeChest(chest), gift);
        // Moves to eight hours after the day has turned. From three hours before it, that is 3 + 8
        // = 11 hours.
        Clock::Shift(CommonUtils::GetDayFreshLeft() + 8 * 3600);
        Enter();
        Frames(90);
    }
    EXPECT_EQ(daily.dailyStateInfo->rewardDay, first) << "after the seventh chest the row starts again";
    m_pause = 3600;
}

// Killed on the page, while it fades, and when all is in the air
TEST_F(EagerPlayer, WhatAChestHeldComesOnceWheneverTheGameIsKilled) {
    // The numbers are frames between the tap on the button and the end of the game, from at once
    // to when all has landed.
    for (int frames : {0, 30, 75, 90, 96, 102, 120}) {
        SCOPED_TRACE(frames);
        Clock::Shift(60);
        Object* chest = ItemCreateManager::Instance()->CreateItemByPosition("1720", Grid::Centre({0, 0}));
        Frames(60);
        // What has to be there in the end: all that was on the board, without the chest, plus each
        // thing from inside it.
        auto expected = Counts();
        expected.erase("1720");
        LookAt(chest->Position());
        Tap(chest);
        PlayTest::Tap(Scene::Find("OpenBoxDlgNew/view/openBtn")->Position());
        ASSERT_EQ(BoxModel::Instance().m_boxList.size(), 1u);
        const auto inside = BoxModel::Instance().m_boxList[0]->dropList;
        EXPECT_FALSE(inside.empty());
        for (const std::string& id : inside)
            ++expected[id];
        Frames(frames);
        Enter();
        // Killed early, the chest is still there and must hold the same as before, not a new draw;
        // a tap then hands it out. Killed later, the things are on the board already. Both ways
        // have to end in the same counts.
        if (Object* open = ItemCreateManager::Instance()->GetItemByItemId("1720")) {
            EXPECT_EQ(BoxModel::Instance().m_boxList[0]->dropList, inside);
            LookAt(open->Position());
            Tap(open);
            Frames(60);
        }
        EXPECT_EQ(Counts(), expected);
        EXPECT_TRUE(BoxModel::Instance().m_boxList.empty());
        // Takes the things away again, so that the next round finds room for its chest and what it
        // holds.
        for (const std::string& id : inside)
            ItemCreateManager::Instance()->RemoveItemById(id);
    }
}

// Two free cells take two things, and at least three must stay in the chest, so this needs one
// that holds five or more.
TEST_F(EagerPlayer, AChestKeepsWhatFindsNoRoom) {
    auto& map = GlobalManager::mainMapCtl();
    auto& board = *ItemCreateManager::Instance();
    Object* chest = board.CreateItemByPosition("1740", Grid::Centre({0, 0}));
    // All are asked for at the same place and spread to the cells that are free. The loop stops at
    // two, with the chest keeping its own cell.
    while (map.ManyCellsLeft() > 2)
        board.CreateItemByPosition("2110", Grid::Centre({0, 0}));
    Frames(60);
    LookAt(chest->Position());
    Tap(chest);
    Tap(Scene::Find("OpenBoxDlgNew/view/openBtn"));
    Frames(120);
    TakePicture("chest");
    EXPECT_EQ(map.ManyCellsLeft(), 0);
    ASSERT_EQ(BoxModel::Instance().m_boxList.size(), 1u);
    auto left = BoxModel::Instance().m_boxList[0]->dropList;
    ASSERT_GE(left.size(), 3u);

    // It waits, also when it is moved and beyond a restart, and gives the rest without another question.
    const Cell from = Cell::Of(chest->Get<BaseMoveCtl>()->Tile()->localPos);
    // Makes exactly one cell free, which is then the first in idleList and the place to which the
    // chest is moved.
    board.GetItemByItemId("2110")->Send("DestroyItem");
    Frames(30);
    Drag(from, Cell::Of(map.idleList[0]->localPos));
    EXPECT_NE(Cell::Of(chest->Get<BaseMoveCtl>()->Tile()->localPos), from);
    Enter();
    EXPECT_EQ(BoxModel::Instance().m_boxList[0]->dropList, left);
    auto before = Counts();
    // Room for all that is left, so that one tap empties the chest. The number of free cells has
    // to follow at once, as no frame passes inside the loop.
    while (map.ManyCellsLeft() < int(left.size()))
        ItemCreateManager::Instance()->GetItemByItemId("2110")->Send("DestroyItem");
    Frames(30);
    chest = ItemCreateManager::Instance()->GetItemByItemId("1740");
    LookAt(chest->Position());
    Tap(chest);
    auto after = Counts();
    for (const std::string& id : left)
        ++before[id];
    // The 2110 only filled the board and were partly destroyed since the count, and the chest goes
    // once it is empty. Neither says anything about what was handed out.
    before.erase("2110"), after.erase("2110"), before.erase("1740");
    EXPECT_EQ(after, before);
    EXPECT_TRUE(BoxModel::Instance().m_boxList.empty());
}

TEST_F(EagerPlayer, ATreeIsFelledStepByStepAlsoWhileNobodyLooks) {
    auto& player = GameData::Instance().playInfo;
    // Looked up at every use, because the restart in the second step replaces the object.
    auto find = [] { return ItemCreateManager::Instance()->GetItemByItemId("1250"); };
    auto info = [&] { return KanFaModel::Instance().GetKanFaStateInfo(find()->Get<BaseMoveCtl>()->Tile()->localPos); };
    int stamina = player->tiLi, trees = Counts()["1250"];
    for (int step = 1; step <= 3; ++step) {
        LookAt(find()->Position());
        Tap(find());
        Tap(find()->Find("CaiJiTips/view/btn"));
        // Lowers the expected value along with the check, so that the three steps cost 4 each and
        // 12 together.
        EXPECT_EQ(player->tiLi, stamina -= 4);
        EXPECT_EQ(GameData::Instance().playInfoCtl.GetFreeWorkNum(), 1);
        Clock::Shift(60);
        // In the second step the minute passes without anybody watching: the state must be the
        // same as when the frames are played.
        if (step == 2)
            Enter();
        else
            Frames(240);
        ASSERT_EQ(info()->state, KanFaStateInfo::Done);
        EXPECT_EQ(info()->step, step);
        EXPECT_EQ(GameData::Instance().playInfoCtl.GetFreeWorkNum(), 2);
        auto drops = info()->dropList;
        ASSERT_FALSE(drops.empty());
        // Both are read after the work is done but before the tap, so the tap itself must bring
        // the things and the experience. Only the third step takes the tree away.
        int before = Counts()[drops[0]], experience = player->curExp;
        LookAt(find()->Position());
        Tap(find());
        EXPECT_GT(Counts()[drops[0]], before);
        EXPECT_GT(player->curExp, experience);
    }
    EXPECT_EQ(Counts()["1250"], trees - 1);
}

// Closed after every step, and between a merge and the next step too.
TEST_F(PlayTest, TheFirstLessonLeadsToTheFirstFriendWhateverHappens) {
    Store::SetInt("GuideId", 0);
    for (const char* next : {"70", "80", "10"}) {
        Enter();
        Frames(120);
        ASSERT_NE(Scene::Find("Canvas/guideDlg"), nullptr);
        auto before = Counts();
        // A move that the lesson doesn't ask for must leave the board alone, or the items for its
        // next step could be scattered.
        Carry({-2, -3}, {-1, -2});
        EXPECT_EQ(Counts(), before) << "nothing goes where it doesn't merge";
        FollowLesson();
        EXPECT_GE(Counts()[next], 1);
        // Sets the stored step back although the first merge is done, as if the game had ended
        // before it was noted. The lesson then has to go on from what lies on the board, or it
        // would ask for a merge that is no longer possible.
        if (std::string(next) == "70")
            Store::SetInt("GuideStep", 0);
    }
    Frames(90);
    EXPECT_EQ(Counts()["10"], 1);
    EXPECT_EQ(Scene::Find("Canvas/guideDlg"), nullptr);
    EXPECT_EQ(Store::Int("GuideId"), 1);
}

// Two stories are asked for in a row. Both must be through in the end, with 50 the last one noted,
// and no dialog may be left standing.
TEST_F(PlayTest, AStoryWithoutLinesDarkensNothing) {
    EventManager::dispatchEvent(EventType::PLAYSTORY, 2311);
    EventManager::dispatchEvent(EventType::PLAYSTORY, 50);
    Frames(90);
    Celebrate();
    Frames(90);
    EXPECT_EQ(Scene::Find("StroyDialogNew"), nullptr);
    EXPECT_EQ(GameData::Instance().playInfo->storyList.back(), 50);
}

// Without its lines nothing leads there.
TEST_F(PlayTest, EachStoryThatOpensAnotherPlaceIsWritten) {
    constexpr int kZoo = 2310, kIslands = 2390, kPlots = 2590, kCove = 2600, kTown = 10001, kValley = 79999;
    for (int story : {kZoo, kIslands, kPlots, kCove, kTown, kValley})
        EXPECT_TRUE(Stories::IsWritten(story)) << story;
}

TEST_F(PlayTest, WhoComesBackIsToldOfTheLatestLandAndOfWhatHandsOutATask) {
    // Set and saved before Enter(), as the greeting is put together from what was stored.
    GameData::Instance().playInfo->openMapTypeList = {1, 2, 3, 4, 5};
    GameData::Instance().playInfo.Save();
    Enter();
    auto queue = Scene::Find<PopupQueue>();
    std::set<int> told;
    // Asks the queue for every story there is, so one too many would be found as surely as one
    // that is missing.
    for (const auto& line : StoryRows::listStory())
        if (queue->IsInDlg(MainUI::kStory, line->id))
            told.insert(line->id);
    EXPECT_EQ(told, (std::set<int>{30, 50, 70}));
}

namespace {
// Opens a land the way that starts its lesson, for all the tests below.
class LessonTest : public PlayTest {
protected:
    // Waiting dialogs are cleared away first, as they would hold the lesson back. OpenMapByType
    // opens the cells, and the event then tells the rest of the game about it. The 420 frames give
    // the lesson time to begin.
    void OpenLand(int mapType) {
        Frames(120);
        Celebrate();
        Scene::Find<GridManager>()->OpenMapByType(mapType);
        EventManager::dispatchEvent(EventType::OPENYUNEVENT, LandRows::GetMainUnLock(mapType));
        Frames(420);
    }
};
}

TEST_F(LessonTest, EachNewLandTeachesOnItsOwnItems) {
    OpenLand(4);
    ASSERT_EQ(GameData::Instance().guidId, 101);
    int made = Counts()["330"];
    Celebrate();
    EXPECT_EQ(Counts()["330"], made + 2) << "five make two";
    // When a lesson is over, the number of the next one is stored: 101 leaves 102, and 103 leaves
    // 104 below.
    EXPECT_EQ(Store::Int("GuideId"), 102);

    OpenLand(6);
    ASSERT_EQ(GameData::Instance().guidId, 103);
    made = Counts()["360"];
    int crystals = Counts()["2110"];
    Celebrate();
    EXPECT_EQ(Counts()["360"], made + 1) << "the crystal stands for the third";
    EXPECT_EQ(Counts()["2110"], crystals);
    EXPECT_EQ(Store::Int("GuideId"), 104);
}

// Also when the player has reached a new level meanwhile.
TEST_F(LessonTest, ALessonFollowsTheStoryOfItsLand) {
    constexpr int kStoryOfLand = 190;
    PopupQueue::GreetAgain();
    // An open dialog keeps the story and the lesson waiting together, so that their order shows
    // once it is gone.
    Object* other = DialogManager::Open("SettingDlg");
    EventManager::dispatchEvent(EventType::PLAYSTORY, int{kStoryOfLand});
    OpenLand(4);
    other->Destroy();
    Frames(90);
    EXPECT_NE(Scene::Find("StroyDialogNew"), nullptr);
    EXPECT_EQ(Scene::Find("Canvas/guideDlg"), nullptr);
    // Enough for exactly one level, given while the story is on. So three things want the screen
    // now: the story, the lesson and the level.
    const int level = player().playerLevel, need = PlayerRows::GetLevelUpInfo(level)->needExp;
    player().curExp += need;
    GameData::Instance().playInfoCtl.AddExp(need);
    while (auto story = Scene::Find("StroyDialogNew")) {
        Touch(story->Position());
        Frames(60);
    }
    // The lesson comes right after its story, and the level has to wait until the first
    // Celebrate() has finished the lesson. Only the second one collects it.
    EXPECT_NE(Scene::Find("Canvas/guideDlg"), nullptr);
    EXPECT_EQ(Scene::Find("LevelDialog"), nullptr);
    Celebrate();
    EXPECT_EQ(Store::Int("GuideId"), 102);
    Frames(60);
    Celebrate();
    EXPECT_EQ(player().playerLevel, level + 1) << "then it comes";
}

TEST_F(LessonTest, WhoHasSeenFiveGiveTwoIsNotToldAgain) {
    constexpr int kFiveGiveTwo = 372;
    // Declared before the listener and thus destroyed after it, since the hook writes to this
    // counter by reference.
    int told = 0;
    Living listener;
    Hooks::showTip.Add(&listener, [&](int text) { told += text == kFiveGiveTwo; });
    // Each round gets a fresh life through TearDown() and SetUp(). In the first the lesson is left
    // by the restart, in the second it is followed to its end.
    for (bool learns : {false, true}) {
        SCOPED_TRACE(learns);
        TearDown();
        SetUp();
        OpenLand(4);
        if (learns)
            Celebrate();
        Enter();
        // Cleared right before the merge, so that a tip shown during the lesson isn't counted. A
        // merge of three must then tell of five once, or not at all if the lesson was learned.
        told = 0;
        Drag({-3, -1}, {-2, -2});
        EXPECT_EQ(Counts()["70"], 3);
        EXPECT_EQ(told, learns ? 0 : 1);
    }
}

TEST_F(LessonTest, NoOpenPanelLiesOverWhatItIsAbout) {
    Frames(120);
    Celebrate();
    Object* item = ItemCreateManager::Instance()->GetItemByLoacl({-3, -1});
    ASSERT_TRUE(item && ItemPanel::Toggle("CollectUI", item));
    OpenLand(4);
    ASSERT_NE(Scene::Find("Canvas/guideDlg"), nullptr);
    EXPECT_EQ(Scene::Find<ItemPanel>(), nullptr);
}

// Newcomers touch with a second finger, go back with the first, and swipe.
TEST_F(LessonTest, OnlyAMergeLeadsOnHoweverClumsyTheHandIs) {
    Store::SetInt("GuideId", 0);
    Enter();
    Frames(180);
    auto press = [](int finger, Vec3 place) {
        Input::Press(finger, View::ToScreen(place));
        Frames(2);
    };
    // Waits long enough for a merge to be noted before it returns the step, so a step that comes
    // too early or too late shows.
    auto letGo = [](int finger) {
        Input::Release(finger);
        Frames(90);
        return GameData::Instance().guidStep;
    };
    const Vec3 home = Grid::Stand({-3, -1}), others = Grid::Centre({-2, -2});
    press(0, home);
    Input::Move(0, View::ToScreen(others));
    Frames(10);
    // The second finger comes and goes while the first still holds the item over its goal. That
    // must not count as letting go, and neither does bringing the item home afterwards.
    press(1, others);
    EXPECT_EQ(letGo(1), 0);
    Input::Move(0, View::ToScreen(home));
    EXPECT_EQ(letGo(0), 0);

    FollowLesson();
    ASSERT_EQ(GameData::Instance().guidStep, 1);
    // The finger moves only 0.25 and 0.18 between the two points. As the border of the cells lies
    // between them, it has to count as a move to the neighbour.
    press(0, others + Vec3(0.14f, -0.16f));
    Input::Move(0, View::ToScreen(others + Vec3(0.39f, -0.34f)));  // just across the border
    Frames(2);
    EXPECT_EQ(letGo(0), 2);
    EXPECT_EQ(Counts()["80"], 3);
}

// The finger carries an item to where it doesn't merge.
TEST_F(LessonTest, TheHandShowsTheWayAgainWhenAMoveGoesWrong) {
    Store::SetInt("GuideId", 0);
    Enter();
    Frames(180);
    auto hand = Scene::Find("Canvas/guideDlg")->Find("hand");
    EXPECT_TRUE(hand->Active());
    // The hand hides for a while after a wrong move. It is still away 140 frames after the second
    // one, though the first is twice as long ago, so each attempt starts the wait again. By 200
    // frames it is back.
    for (int attempt : {1, 2}) {
        SCOPED_TRACE(attempt);
        Carry({-3, -1}, {-3, 0});
        EXPECT_FALSE(hand->Active());
        Frames(140);
        EXPECT_FALSE(hand->Active());
    }
    Frames(60);
    EXPECT_TRUE(hand->Active());

    // The thumb that holds the phone has come to lie on the glass.
    Carry({-3, -1}, {-3, 0});
    // Finger 7 just stays where it is. It must not pass for somebody who is busy, or the hand
    // would never return.
    Input::Press(7, {60, 60});
    Frames(200);
    EXPECT_TRUE(hand->Active());
    Input::Release(7);
}

TEST_F(LessonTest, ItsLightFollowsWhenAPhoneIsFolded) {
    Store::SetInt("GuideId", 0);
    Enter();
    Frames(180);
    const Veil& light = *Scene::Find("Canvas/guideDlg/dark")->Get<Veil>();
    for (int width : {422, 1334, 500, 1624}) {
        // From narrower than high to more than twice as wide. After each change, both the item and
        // its goal must lie in the bright part again within three frames.
        Window::Resize(width, 750);
        Frames(3);
        for (Cell cell : {Cell{-3, -1}, Cell{-2, -2}})
            EXPECT_TRUE(light.InHole(ItemCreateManager::Instance()->GetItemByLoacl(cell)->Position())) << width << ": " << cell.Key();
    }
}

TEST_F(LessonTest, NobodyIsHeldByWhatTheyCantFollow) {
    Store::SetInt("GuideId", 0);
    Enter();
    Frames(180);
    // Takes the camera to where the item of the lesson can't be seen. Without a way back the
    // player would face a dark screen with nothing to touch.
    EventManager::dispatchEvent(EventType::MOVECAMERA, Vec3(20, 20));
    Frames(50);
    ASSERT_FALSE(View::ShownNow().Holds(Grid::Centre({-3, -1}).XY()));
    Frames(180);
    EXPECT_TRUE(View::ShownNow().Holds(Grid::Centre({-3, -1}).XY())) << "it leads back";

    // Worked out after the camera is back, as a point on the canvas lies elsewhere in the world
    // once the camera has moved.
    const Vec3 dark = Scene::Find("Canvas")->ToWorld({600, 200});
    auto tapDark = [=] { Touch(dark); };
    // Each step of the lesson can be skipped by tapping the dark, with three tries in a row: a tap
    // that comes too early does nothing, a touch of 480 frames does nothing either, and the short
    // tap after that does the merge itself, which brings one more of the next kind.
    for (const char* next : {"70", "80", "10"}) {
        auto before = Counts();
        tapDark();
        Frames(90);
        EXPECT_EQ(Counts(), before) << "who reads has time";
        Input::Press(0, View::ToScreen(dark));
        Frames(480);
        Input::Release(0);
        Frames(90);
        EXPECT_EQ(Counts(), before) << "that was a thumb which lay there";
        tapDark();
        Frames(90);
        EXPECT_EQ(Counts()[next], before[next] + 1);
    }
    EXPECT_EQ(Store::Int("GuideId"), 1);
}

TEST_F(LessonTest, ARedWorkerEndsAWaitAndComesBackWithTheRestOfHisHour) {
    OpenLand(9);
    ASSERT_EQ(GameData::Instance().guidId, 105);
    Celebrate();
    EXPECT_EQ(Store::Int("GuideId"), 106);
    EXPECT_TRUE(BuildModel::Instance().m_buildList.empty());
    auto worker = [] { return GameData::Instance().playInfo->redWorkList.at(0); };
    EXPECT_EQ(worker()->localPos, "-2,7,0");
    // The site took 120 seconds, which he gave from his hour: 3600 - 120 = 3480 are left.
    EXPECT_EQ(worker()->leftTime, 3600 - 120);
    EXPECT_FALSE(worker()->inworking);

    // Closed while he works, the game has lost and doubled nothing: first he has time left, then only his cap is.
    Object* site = ItemCreateManager::Instance()->GetItemByLocal("-2,6,0");
    Rec<ItemInfo> palace = site->Get<BaseMoveCtl>()->Info();
    int caps = Counts()["2111"];
    // The site needs 120 seconds. With 500 he finishes it and keeps 380. With 60 he is used up,
    // turns into one cap, and the site still has 120 - 60 = 60 to go.
    for (int budget : {500, 60}) {
        worker()->leftTime = budget;
        // Saved before the restart, or it would bring back the time he had before.
        GameData::Instance().playInfo.Save();
        BuildModel::Instance().CreateBuildInfo(*palace, "-2,6,0");
        Enter();
        Drag(Cell::Of(worker()->localPos), {-2, 6});
        Enter();
        const auto& workers = GameData::Instance().playInfo->redWorkList;
        ASSERT_EQ(workers.size(), budget > 120 ? 1u : 0u);
        EXPECT_EQ(Counts()["2115"], int(workers.size()));
        if (budget > 120) {
            EXPECT_EQ(worker()->leftTime, budget - 120);
            EXPECT_FALSE(worker()->inworking);
            EXPECT_TRUE(BuildModel::Instance().m_buildList.empty());
        }
    }
    // Compared with the count before both rounds, so the first must not have left a cap.
    EXPECT_EQ(Counts()["2111"], caps + 1);
    // A few seconds of tolerance, because the clock runs on during the frames that have been
    // played.
    EXPECT_NEAR(BuildModel::Instance().m_buildList.at(0)->Left(), 60, 3);
}

TEST_F(LessonTest, WhoIsQuickerThanTheLessonIsNotHeldUp) {
    OpenLand(9);
    Carry({-2, 7}, {-2, 6});  // before he was tapped
    Frames(120);
    EXPECT_EQ(Scene::Find("Canvas/guideDlg"), nullptr);
    EXPECT_EQ(Store::Int("GuideId"), 106);

    OpenLand(6);
    Carry({-7, 0}, {-6, -1});
    Frames(30);
    // Sends what taking up an item would send, while the lesson is still on its way to the next
    // step. It has to arrive at step 1 all the same.
    Scene::Find("Canvas/guideDlg")->Send("HideHandGuide");  // the next crystal is taken up already
    Frames(60);
    EXPECT_EQ(GameData::Instance().guidStep, 1);
}

TEST_F(LessonTest, ASiteThatIsFinishedMeanwhileHoldsNobodyUp) {
    OpenLand(9);
    FollowLesson();
    FollowLesson();
    ASSERT_EQ(GameData::Instance().guidStep, 2);
    // Empties the list behind the lesson's back, as if the time had run out. The move it asks for
    // then has no site to help, and the lesson must still close.
    BuildModel::Instance().m_buildList.Clear();
    Carry({-2, 7}, {-2, 6});
    Frames(240);
    EXPECT_EQ(Scene::Find("Canvas/guideDlg"), nullptr);
}

TEST_F(LessonTest, WhoLeavesOneAtAnyStepPlaysOnFreely) {
    // The second number is how many steps the lesson of that land has. Leaving after 0, 1 or more
    // of them makes 2 + 2 + 3 = 7 cases, each with a life of its own.
    for (auto [land, steps] : {std::pair(4, 2), std::pair(6, 2), std::pair(9, 3)})
        for (int done = 0; done < steps; ++done) {
            SCOPED_TRACE("land " + ToText(land) + " after " + ToText(done));
            TearDown();
            SetUp();
            OpenLand(land);
            for (int i = 0; i < done; ++i)
                FollowLesson();
            ASSERT_EQ(GameData::Instance().guidStep, done);
            Enter();
            Frames(120);
            EXPECT_EQ(Scene::Find("Canvas/guideDlg"), nullptr);
            // No dialog is not enough: the lesson could still refuse moves. So an item is dragged
            // to a free cell that no lesson asks for, and must arrive there.
            Object* crystal = ItemCreateManager::Instance()->GetItemByItemId(ItemIds::wildcard);
            Cell from = Cell::Of(crystal->Get<BaseMoveCtl>()->Tile()->localPos);
            Cell to = Cell::Of(GlobalManager::mainMapCtl().idleList[0]->localPos);
            Drag(from, to);
            EXPECT_EQ(GlobalManager::mainMapCtl().GetMapTileInfoByLocal(to.Key())->itemId, ItemIds::wildcard);
        }
}

TEST_F(EagerPlayer, ASiteWaitsForAWorkerAndIsDoneWhenItsTimeIsOver) {
    auto find = [] { return ItemCreateManager::Instance()->GetItemByItemId("250"); };
    for (int i = 0; i < 3; ++i)
        ItemCreateManager::Instance()->CreateItemByPosition("240", Grid::Centre({0, 0}));
    Frames(60);
    // Merges until one of them brings a site. That one waits for a worker, and only the tap on its
    // button sets the time running.
    while (BuildModel::Instance().m_buildList.empty())
        ASSERT_TRUE(Merge());
    Object* site = find();
    auto info = BuildModel::Instance().m_buildList[0];
    int gold = GameData::Instance().playInfo->gold;
    Frames(60);
    Tap(site->Find("JianZaoUi/view/btn"));
    EXPECT_EQ(info->state, BuildInfo::Running);
    EXPECT_FALSE(site->Get<BaseMoveCtl>()->IscanCompos);

    // It goes on while the game is closed, and where it is carried.
    Enter();
    // The old pointer belongs to the run that has ended.
    site = find();
    Drag(Cell::Of(site->Get<BaseMoveCtl>()->Tile()->localPos), Cell::Of(GlobalManager::mainMapCtl().idleList[0]->localPos));
    EXPECT_EQ(GameData::Instance().playInfo->gold, gold);
    // One of two workers is still busy after the restart and the move. The coins are paid only
    // when the minute is over, and once.
    EXPECT_EQ(GameData::Instance().playInfoCtl.GetFreeWorkNum(), 1);
    Clock::Shift(60);
    Frames(60);
    EXPECT_TRUE(BuildModel::Instance().m_buildList.empty());
    EXPECT_EQ(GameData::Instance().playInfoCtl.GetFreeWorkNum(), 2);
    EXPECT_EQ(GameData::Instance().playInfo->gold, gold + site->Get<BaseMoveCtl>()->Info()->addCoin);
    EXPECT_TRUE(site->Get<BaseMoveCtl>()->IscanCompos);
}

TEST_F(EagerPlayer, ATaskPaysOnceAndBringsTheNext) {
    TaskModel::Instance().CreateTaskInfo(2060);  // open a magic chest
    GameData::Instance().playInfoCtl.AddStoryId(12020);  // which hands it out
    GameData::Instance().playInfo.Save();
    Enter();
    ASSERT_NE(Scene::Find("PrefabmainPanel/tasks/2060"), nullptr);
    Object* chest = ItemCreateManager::Instance()->CreateItemByPosition("1720", Grid::Centre({0, 0}));
    Frames(60);
    LookAt(chest->Position());
    Tap(chest);
    Tap(Scene::Find("OpenBoxDlgNew/view/openBtn"));
    Frames(240);
    ASSERT_NE(Scene::Find("TaskCompDlg"), nullptr);
    EXPECT_TRUE(Scene::Find("PrefabmainPanel/tasks/2060/bar"));
    EXPECT_FALSE(Scene::Find("PrefabmainPanel/tasks/2060/go")) << "there is nothing to find any more";
    // Ends the game with the reward on show but not taken, so the dialog has to come up again by
    // itself.
    Enter();
    Frames(120);
    auto claim = Scene::Find("TaskCompDlg/view/okBtn");
    ASSERT_NE(claim, nullptr) << "a reward that wasn't claimed waits";
    int gems = GameData::Instance().playInfo->zuanShi;
    Tap(claim);
    EXPECT_EQ(GameData::Instance().playInfo->zuanShi, gems + 2);
    EXPECT_FALSE(TaskModel::Instance().taskStateDic.Has(2060));
    Enter();  // before the story has had its turn
    Frames(120);
    ASSERT_NE(Scene::Find("StroyDialogNew"), nullptr);
    Celebrate();
    EXPECT_TRUE(TaskModel::Instance().taskStateDic.Has(6010));
    // The last restart makes sure that a task which was paid stays done: no dialog, and the gems
    // remain at two more than before.
    Enter();
    Frames(120);
    EXPECT_EQ(Scene::Find("TaskCompDlg"), nullptr);
    EXPECT_EQ(GameData::Instance().playInfo->zuanShi, gems + 2);
}

TEST_F(EagerPlayer, WhatHasGrownOfTheNextPointOfStaminaIsKept) {
    const int step = GameData::Instance().GetTiliLeftTime();
    GameData::Instance().playInfoCtl.CostTiLi(10);
    const int stamina = player().tiLi;
    for (int points : {1, 2}) {
        // With a step of 300 seconds, say, 450 bring one point and leave 150 over. Another 150
        // must then be enough for the second. If the rest were dropped at each refresh, that one
        // would be missing.
        Clock::Shift(points == 1 ? step * 3 / 2 : step / 2);
        MainUI::RefreshLeftTime();
        EXPECT_EQ(player().tiLi, stamina + points);
    }
}

TEST_F(EagerPlayer, EndlessStaminaRunsOnWhileTheGameIsClosed) {
    auto& game = GameData::Instance();
    Object* watch = ItemCreateManager::Instance()->CreateItemByPosition("2084", Grid::Centre({0, 0}));
    Frames(60);
    LookAt(watch->Position());
    Tap(watch);
    EXPECT_EQ(game.playInfo->infiniteTiliTime, 0) << "asked first";
    Frames(30);
    EXPECT_TRUE(FlyingReward::GetTagetIcon("2081")) << "it flies to the stamina that it makes endless";
    Tap(Scene::Find("WuxianTili/view/yesBtn"));
    EXPECT_EQ(ItemCreateManager::Instance()->GetItemByItemId("2084"), nullptr);
    int stamina = game.playInfo->tiLi;
    game.playInfoCtl.CostTiLi(10);
    EXPECT_EQ(game.playInfo->tiLi, stamina);
    // The watch lasts 4 * 300 = 1200 seconds. At 1190 any amount is still enough, and at 1210 it
    // is over, with a restart before each look.
    Clock::Shift(4 * 300 - 10);
    Enter();
    EXPECT_TRUE(game.playInfoCtl.GetTiLiIsEnough(10000));
    Clock::Shift(20);
    Enter();
    EXPECT_EQ(game.playInfo->infiniteTiliTime, 0);
    EXPECT_FALSE(game.playInfoCtl.GetTiLiIsEnough(10000));
}

TEST_F(PlayTest, AFriendsThingsTurnToCoinsWhenTheFriendIsHere) {
    auto& board = *ItemCreateManager::Instance();
    auto changed = [](const char* id) {
        return ItemCreateManager::ChangeItemInfo(*ItemRows::GetItemInfoById(id));
    };
    EXPECT_EQ(changed("90"), "90");
    Object* card = board.GetItemByItemId("90");
    // The cell is kept and not the object, since the item is exchanged for another in the same
    // place.
    std::string cell = card->Get<BaseMoveCtl>()->Tile()->localPos;
    GameData::Instance().playInfo->roleLevel = 2;
    EventManager::dispatchEvent(EventType::COMPOSEROLEISOK);
    Frames(2);
    EXPECT_EQ(Counts()["90"], 0);
    EXPECT_EQ(GlobalManager::mainMapCtl().GetMapTileInfoByLocal(cell)->itemId, "1959");
    // What appears after the friend has come must be changed as it is made, not only what lay on
    // the board at that moment.
    Object* dropped = board.CreateItemByPosition("100", {});
    EXPECT_EQ(dropped->Get<BaseMoveCtl>()->Tile()->itemId, changed("100"));
    EXPECT_NE(changed("100"), "100");
    EXPECT_EQ(changed("371"), "371") << "the eleventh friend is far away";
}

TEST_F(PlayTest, WhatAnEventLeavesIsWorthSomething) {
    // Each item with what it has to turn into. Where both are the same, it has to be left alone.
    struct Thing { const char *id, *becomes; };
    for (Thing thing : {Thing{"11021", "1959"}, {"11025", "1970"}, {"11036", "1980"}, {"11047", "1990"},  // for no one
                        {"10023", "10023"}, {"10118", "10118"}, {"10217", "10217"}, {"10418", "10418"}, {"11431", "11431"},
                        {"12113", "12113"}, {"20001", "20001"}})  // chests that were earned
        EXPECT_EQ(ItemCreateManager::ChangeItemInfo(*ItemRows::GetItemInfoById(thing.id)), thing.becomes) << thing.id;
}

TEST_F(PlayTest, WhatOneWasToDoForAFriendIsDoneWhenTheFriendComes) {
    GameData::Instance().playInfo->roleLevel = 1;
    GameData::Instance().playInfo.Save();
    TaskModel::Instance().CreateTaskInfo(2090);  // make two white rabbits, who lead to Alice
    // Once the friend is here the task is done, but its dialog holds back. In the first round a
    // tap on the task calls it up within 60 frames, in the second it comes by itself within the 35
    // * 60 = 2100 that follow.
    for (bool taps : {true, false}) {
        GameData::Instance().playInfo->roleLevel = 1;
        Enter();
        Frames(120);
        Tap(View::ShownNow().Centre());
        ASSERT_EQ(Scene::Find("TaskCompDlg"), nullptr);
        GameData::Instance().playInfo->roleLevel = 2;
        EventManager::dispatchEvent(EventType::COMPOSEROLEISOK);
        Frames(120);
        EXPECT_EQ(Scene::Find("TaskCompDlg"), nullptr) << "enough has been told for now";
        if (taps)
            Scene::Find("PrefabmainPanel/tasks/2090")->Get<Button>()->Click();
        Frames(taps ? 60 : 35 * 60);
        EXPECT_NE(Scene::Find("TaskCompDlg"), nullptr) << (taps ? "whoever taps needn't wait" : "others play on meanwhile");
    }
}

TEST_F(PlayTest, NobodyWishesForABarnThatStandsAlready) {
    // The barn stands before the task exists, so no event will ever report it as built. Entering
    // the game has to notice that the task is already fulfilled.
    LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId("1120")->state = LivesFarmsStateInfo::Built;
    LivesFarmsModel::Instance().Save();
    GameData::Instance().updateTuJianReward("1120", 1, {});
    TaskModel::Instance().CreateTaskInfo(31120);
    Enter();
    Frames(120);
    EXPECT_NE(Scene::Find("TaskCompDlg"), nullptr);
}

TEST_F(PlayTest, OneSeesWhatWaitsInALandThatCanBeOpened) {
    auto& player = *GameData::Instance().playInfo;
    player.roleLevel = 1;
    player.playerLevel = 2;
    EventManager::dispatchEvent(EventType::UPDATELEVELUP);
    Frames(2);
    // What is shown ahead carries a name that starts with "waiting" and isn't part of Count().
    // When the land opens, each of them must become a real item, so the count rises by exactly
    // that number.
    auto waiting = [] {
        const auto& items = ItemCreateManager::Instance()->Owner().Children();
        return int(std::count_if(items.begin(), items.end(), [](Object* item) { return item->Name().starts_with("waiting"); }));
    };
    int shown = waiting(), before = ItemCreateManager::Instance()->Count();
    EXPECT_GT(shown, 10);
    Counts();
    Scene::Find("level2")->Send("OnClickEvent");
    Frames(2);
    EXPECT_EQ(waiting(), 0);
    EXPECT_EQ(ItemCreateManager::Instance()->Count(), before + shown);
    Counts();
}

TEST_F(PlayTest, AHiddenGroveOpensAsAWhole) {
    Scene::Find<GridManager>()->OpenMapByType(6);
    auto& map = GlobalManager::mainMapCtl();
    std::vector<Rec<MapTileInfo>> grove;
    for (const auto& [key, tile] : map.m_openDic)
        if (tile->limit)
            grove.push_back(tile);
    ASSERT_GT(grove.size(), 3u);
    Counts();
    std::string guard;
    // Looks on the four sides of every cell of the grove for the item 1290 that borders on it.
    // Cells beyond the land have no tile, hence the check for null.
    for (Cell edge : {Cell{1, 0}, Cell{-1, 0}, Cell{0, 1}, Cell{0, -1}})
        for (const auto& tile : grove)
            if (auto next = map.GetMapTileInfoByLocal((Cell::Of(tile->localPos) + edge).Key()); next && next->itemId == "1290")
                guard = next->localPos;
    ASSERT_FALSE(guard.empty());
    // Opening at the guard must reach all of the grove, also cells that don't touch it, and the
    // ground has to show their open picture.
    map.OpenAllNear(guard);
    for (const auto& tile : grove) {
        EXPECT_FALSE(tile->limit) << tile->localPos;
        EXPECT_EQ(*Scene::Find("Grid/ground")->Get<TileMap>()->Tile(Cell::Of(tile->localPos)), tile->openIcon);
    }
    Counts();
}

TEST_F(PlayTest, SpentGemsOpenThePiratesIslandCellByCell) {
    auto& game = GameData::Instance();
    Scene::Find<GridManager>()->OpenMapByType(GridManager::pirateBay);
    Frames(2);
    const auto& plots = LandRows::GetZsDikuaiList();
    auto open = [&](int i) { return GlobalManager::mainMapCtl().m_openDic.Has(plots[size_t(i)]->post); };
    game.playInfo->zuanShi = 100;
    // One gem short of the first plot, so nothing opens yet. The next payment brings the sum to
    // both prices plus 2: (first - 1) + (second + 3). That opens two plots at once, and the 2 left
    // over stay in useZuanshi for the third.
    game.playInfoCtl.AddPlayInfoDiamond(1 - plots[0]->needZs);
    EXPECT_FALSE(open(0));
    game.playInfoCtl.AddPlayInfoDiamond(-plots[1]->needZs - 3);
    EXPECT_TRUE(open(0) && open(1));
    EXPECT_FALSE(open(2));
    EXPECT_EQ(game.playInfo->useZuanshi, 2);
    Enter();
    EXPECT_TRUE(open(1));
    // One cloud for each plot that is still closed.
    EXPECT_EQ(Scene::FindAll<HaidaoCloudItem>().size(), plots.size() - 2);
    Counts();
}

TEST_F(PlayTest, SeasonLandOpensCellByCell) {
    auto cloud = SeasonRows::GetCurOpenSeason();
    ASSERT_TRUE(cloud);
    EventManager::dispatchEvent(EventType::OPENSEASONTILE, cloud);
    // The same question gives the following cell as soon as one is opened, so only one cell at a
    // time can be had.
    auto next = SeasonRows::GetCurOpenSeason();
    ASSERT_TRUE(next);
    EXPECT_EQ(next->index, cloud->index + 1);
    // The first visit is the running game, the second is after a restart, which must neither close
    // the cell nor open the next.
    for (int visit : {1, 2}) {
        EXPECT_TRUE(GlobalManager::mainMapCtl().m_openDic.Has(cloud->positionStr)) << visit;
        EXPECT_FALSE(GlobalManager::mainMapCtl().m_openDic.Has(next->positionStr)) << visit;
        Counts();
        Enter();
    }
}
