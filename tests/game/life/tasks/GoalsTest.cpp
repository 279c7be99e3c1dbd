/*
 * Plays through the tasks of the day, the week and the first steps, and checks where "Find" leads
 * for a task or a wish. The fixture starts a game at level 6, and its helpers lay chosen things on
 * the land and turn the cell that a task leads to into an item id. Progress is mostly reported
 * through Hooks, and what is claimed is compared with a ledger of what the player owns. Enter
 * serves as a restart: whatever a test expects after it has to have been saved. The tests share
 * singleton models and static hooks, so a replaced hook is put back at the end.
 */
#include <algorithm>
#include <ctime>
#include <numeric>
#include <set>

#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Glyphs.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/Pictures.h"
#include "engine/input/Collider.h"
#include "engine/widgets/Slider.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/FellingItem.h"
#include "game/board/ThreeAlike.h"
#include "game/board/Workers.h"
#include "game/calendar/EventItems.h"
#include "game/core/BoxModel.h"
#include "game/core/BuildModel.h"
#include "game/core/CommonUtils.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/StoryInfo.h"
#include "game/core/rows/StoryRows.h"
#include "game/core/rows/TaskInfo.h"
#include "game/core/rows/TaskRows.h"
#include "game/land/ClearView.h"
#include "game/land/FeiJIItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaModel.h"
#include "game/land/MoreRoom.h"
#include "game/land/SunManager.h"
#include "game/life/people/Orders.h"
#include "game/life/producers/CastleModel.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/life/producers/StatueModel.h"
#include "game/life/tasks/DailyTaskBtn.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/life/tasks/NewbieTaskModel.h"
#include "game/life/tasks/TaskDialog.h"
#include "game/life/tasks/TaskItem.h"
#include "game/life/tasks/TasksComp.h"
#include "game/life/tasks/Ways.h"
#include "game/life/tasks/WeeklyTaskModel.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/shop/goods/DialogShop.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"
#include "tests/game/play/MapTest.h"

namespace {
// A player of the sixth level, who has just come to the tasks of the day and the week.
class GoalsTest : public MapTest {
protected:
    // The level, the friends and the opened functions are set and saved before Enter, which begins
    // from the saved game. The frames after it let the map settle before a test taps on anything.
    void SetUp() override {
        MapTest::SetUp();
        player().playerLevel = 6;
        player().roleLevel = 1;
        player().UpdateOpenFunList();
        GameData::Instance().playInfo.Save();
        Enter();
        Frames(90);
    }
    // Taps at the button's position instead of calling its handler, so the tap goes through the
    // input like a finger's.
    static void Press(const std::string& path) {
        auto button = Scene::Find(path);
        ASSERT_NE(button, nullptr) << path;
        Tap(button->Position());
    }
    // Nothing lies on the land but these, each kind on cells of its own. A row lies side by side, all others apart.
    static void PutAlone(const std::vector<std::pair<std::string, int>>& kinds, const std::string& row = "") {
        auto& board = *ItemCreateManager::Instance();
        // Things on tiles with a limit stay where they are. The two frames afterwards let the
        // others leave the board, so that their cells are already idle when the free ones are
        // listed.
        for (Object* item : board.Where([](const MapTileInfo& tile, const ItemInfo&) { return !tile.limit; }))
            item->Send("DestroyItem");
        Frames(2);
        std::vector<Cell> free, taken;
        for (const auto& cell : GlobalManager::mainMapCtl().idleList)
            free.push_back(Cell::Of(cell->localPos));
        const auto put = [&](const std::string& id, Cell cell) {
            board.CreateItemByIdLocal(id, cell.Key());
            taken.push_back(cell);
        };
        // A row needs a free cell with two more free ones to its right. It is looked for even when
        // no row is wanted, so the land must have such a place in any case.
        const auto start = std::ranges::find_if(free, [&](Cell cell) { return Holds(free, cell + Cell{1, 0}) && Holds(free, cell + Cell{2, 0}); });
        ASSERT_NE(start, free.end());
        for (int i : {1, 0, 2})  // the middle one is the first on the board
            if (!row.empty())
                put(row, *start + Cell{i, 0});
        // Compares the steps along both axes. A cell is refused if it is taken or shares a side
        // with a taken one; a diagonal neighbour has a distance of 1 + 1 = 2 and is accepted.
        // Things laid out this way are not side by side and do not form a row by chance.
        const auto isApart = [&](Cell cell) {
            return std::ranges::none_of(taken, [=](Cell other) { return std::abs(cell.x - other.x) + std::abs(cell.y - other.y) < 2; });
        };
        for (const auto& [id, count] : kinds)
            for (int i = 0; i < count; ++i) {
                // The search begins at the front each time. Cells that are already used need not
                // be removed from the list, since their distance of 0 rules them out.
                const auto place = std::ranges::find_if(free, isApart);
                ASSERT_NE(place, free.end());
                put(id, *place);
            }
        Frames(2);
    }
    // Gives "" for a cell without a tile, and so also for the empty cell of a task that leads
    // nowhere. Tests can compare with "" for both.
    static std::string KindAt(const std::string& cell) {
        auto tile = GlobalManager::mainMapCtl().m_openDic.Get(cell);
        return tile ? tile->itemId : "";
    }
    static std::string GoalOf(int task) { return KindAt(TaskDialog::GoalOf(*TaskModel::RowOf(task))); }
    // Makes a tree or a rock whose work is at a given point. The returned cell is the key under
    // which its state can be fetched and changed later.
    static std::string PutWork(const std::string& id, int state, std::vector<std::string> drops = {}) {
        const std::string cell = ItemCreateManager::Instance()->CreateItemByPosition(id, {})->Get<BaseItem>()->Tile()->localPos;
        auto work = KanFaModel::Instance().GetKanFaStateInfo(cell);
        work->state = state;
        // Done work has one step behind it and any other state has none, as a bool becomes 1 or 0
        // here.
        work->step = state == KanFaStateInfo::Done;
        work->dropList = std::move(drops);
        return cell;
    }
    // Reports exactly as much as each task needs. The hook goes by task id, so tasks that share an
    // id are counted more than once, which does no harm as counting goes on past the goal.
    static void DoAll(const std::vector<Rec<DailyTaskInfo>>& tasks) {
        for (const auto& task : tasks)
            Hooks::dailyTask(task->taskId, task->needNum);
    }
    DailyTaskModel& daily = DailyTaskModel::Instance();
    WeeklyTaskModel& weekly = WeeklyTaskModel::Instance();
    NewbieTaskModel& newbie = NewbieTaskModel::Instance();
};
}

// A sitting a day. What is claimed is noted down, and in the end everything is there once.
TEST_F(GoalsTest, SevenDaysPayWhatTheyPromise) {
    Ledger expected = Owned();
    // Adds to the ledger what a claim should bring. It is called once for a reward even where the
    // button is then clicked twice.
    auto promised = [&](int item, int count) { expected[ToText(item)] += count; };
    int chests = 0;
    for (int day = 0; day < 7; ++day) {
        SCOPED_TRACE(day);
        DoAll(daily.dailyStateInfo->m_dailyTaskList);
        // Loops over a copy, so that the list may change while the hook counts.
        for (const auto& task : std::vector(weekly.weeklyStateInfo->m_weeklyTaskList))
            if (day == 3)
                Hooks::weeklyTask(task->taskId, task->needNum);
        Frames(200);  // the notes have gone
        Press("goals/dailyTask");
        Frames(60);
        TakePicture("day" + ToText(day));
        for (int i = 0; i < daily.GetTotalTaskNum(); ++i) {
            auto item = Scene::Find("DailyTaskDlg")->Find("view/panel/daily/list/content")->ChildAt(i)->Get<TaskItem>();
            auto reward = Goals::RewardOf(*item->Info());
            promised(reward.itemId, reward.itemNum);
            // The second click comes at once and must not pay again.
            item->ClickComplete();
            item->ClickComplete();
            // Lets a varying number of frames pass after one of the claims. On day 4 that is i =
            // 1, as 4 % 3 is 1, and four frames; on day 0 there are none. Claims so fall at
            // different moments of what is still moving.
            if (i == day % 3)
                Frames(day);
        }
        int chest = daily.CurrentChest();
        promised(ToInt(daily.dailyStateInfo->dailyRewards[size_t(chest)]), 1);
        auto cell = Scene::Find("DailyTaskDlg")->Find("view/panel/daily/gifts/list/content/" + ToText(chest) + "/free");
        Tap(cell->Position());
        EXPECT_EQ(daily.TakeChest(chest), "") << "it is empty now";
        ++chests;
        // The week is claimed on one day in the middle. Its gifts are promised as well, although
        // the test taps none of them: claiming the rows has to be enough to bring them.
        if (day == 3) {
            for (const auto& task : weekly.weeklyStateInfo->m_weeklyTaskList) {
                auto reward = Goals::RewardOf(*task);
                promised(reward.itemId, reward.itemNum);
            }
            const WeeklyStateInfo& week = *weekly.weeklyStateInfo;
            for (int gift = 0; gift < WeeklyStateInfo::gifts; ++gift)
                promised(ToInt(week.weeklyRewards[size_t(gift)]), week.weeklyRewardNum[size_t(gift)]);
            Press("DailyTaskDlg/view/panel/tabs/tab1");
            Frames(60);
            auto rows = Scene::Find("DailyTaskDlg")->Find("view/panel/weekly/list/content");
            // The children are copied first, since a claim may change the list that is being
            // walked through.
            for (Object* item : std::vector(rows->Children()))
                item->Get<TaskItem>()->ClickComplete();
            TakePicture("week");
        }
        // Compared before and after the restart. The first shows that a claim is booked at once
        // and not when its picture arrives; the second shows that it was saved and is not paid
        // again.
        EXPECT_EQ(Owned(), expected);
        Enter();  // killed while the dialog is open and things are flying
        EXPECT_EQ(Owned(), expected);
        EXPECT_EQ(daily.GetRewardNum(), 0);
        // A chest that was taken is noted as 2, so after three days the sum is 6.
        EXPECT_EQ(std::accumulate(daily.dailyStateInfo->rewards.begin(), daily.dailyStateInfo->rewards.end(), 0), 2 * chests);
        Clock::Shift(86400);
        Enter();
        Frames(90);
        // The first day has the number 1, so after day 0 of the loop the next login is the second.
        EXPECT_EQ(Store::Int("loginDay"), day + 2);
        EXPECT_EQ(daily.GetCompleteNum(), 0) << "a new day";
        // Stamina has grown with the time that passed. It is copied from the player, so that the
        // ledger goes on checking the other goods.
        expected["2078"] = player().tiLi;  // rested
    }
    EXPECT_EQ(daily.dailyStateInfo->rewardDay, 0) << "the row of chests has started again";
    EXPECT_EQ(daily.dailyStateInfo->rewards, std::vector<int>(7));
}

TEST_F(GoalsTest, WhoHasFoundTheTasksIsNotLedToThem) {
    // Opening the tasks starts the guide to their button, and the restart comes before anybody has
    // tapped it. It has to be in the queue again then, and pressing the button takes it out.
    EventManager::dispatchEvent(EventType::OPENFUNEVENT, int{PlayInfo::Tasks});
    PopupQueue::GreetAgain();
    Frames(300);
    EXPECT_TRUE(Scene::Find("dailyMask"));
    Enter();
    Frames(90);
    const auto popups = Scene::Find<PopupQueue>();
    EXPECT_TRUE(popups->IsInDlgList(DailyTaskBtn::guide)) << "the game had ended while they were";
    Press("goals/dailyTask");
    EXPECT_FALSE(popups->IsInDlgList(DailyTaskBtn::guide));
}

TEST_F(GoalsTest, NothingCoversTheButtonThatFindPointsAt) {
    Ways({Way::Button("goals/dailyTask")}).Lead();
    Scene::Find<PopupQueue>()->OpenDiaogByName("news", 0, [] { return DialogManager::Open("SettingDlg"); });
    // After 150 frames the arrow is still up and the queued dialog waits. After 200 more it opens
    // without being asked for again, so the queue holds it back but does not drop it.
    Frames(150);
    EXPECT_TRUE(Scene::Find("Canvas/buttonArrow/arrow")->Shown());
    EXPECT_FALSE(DialogManager::IsOpen("SettingDlg"));
    Frames(200);
    EXPECT_TRUE(DialogManager::IsOpen("SettingDlg"));
}

TEST_F(GoalsTest, TwoListsThatAskForTheSamePraiseItOnce) {
    // Two of the three events carry the same text, so two notices are expected, not three.
    for (int text : {300, 300, 790})
        EventManager::dispatchEvent(EventType::TASKCOMPLETETASK, std::pair(text, std::string("1250")));
    Frames(5);
    EXPECT_EQ(Scene::FindAll<TasksComp>().size(), 2u);
}

TEST_F(GoalsTest, WhoHasClaimedARewardIsNotPraisedForItLater) {
    Press("goals/dailyTask");
    Frames(60);
    // A copy, since the list is read again after claims and many frames.
    const auto tasks = daily.dailyStateInfo->m_dailyTaskList;
    for (size_t i : {0, 1})
        Hooks::dailyTask(tasks[i]->taskId, tasks[i]->needNum);
    // Claimed before its notice has had a frame in which to appear, so the notice has to be
    // dropped. The second task is finished but not claimed and must still be praised.
    daily.Claim(*tasks[0], {});
    Scene::Find("DailyTaskDlg")->Get<BaseDialog>()->CloseAction();
    std::set<std::string> told;
    // A notice stands only for a while, so the texts are gathered in each of 180 frames. A single
    // look at the end could miss one.
    for (int i = 0; i < 180; ++i) {
        Frames(1);
        for (auto* praise : Scene::FindAll<TasksComp>())
            told.insert(praise->At<Label>("view/text").GetText());
    }
    const auto isTold = [&](size_t i) { return told.contains(Texts::WithSprites(daily.TextOf(*tasks[i]))); };
    EXPECT_FALSE(isTold(0));
    EXPECT_TRUE(isTold(1));
}

// What is done and forgotten comes by itself when the next day and week begin.
TEST_F(GoalsTest, WhatWasEarnedOutlastsMidnight) {
    Ledger expected = Owned();
    auto promised = [&](const ItemReawrdInfo& reward) { expected[ToText(reward.itemId)] += reward.itemNum; };
    // Today's chest is made the last of its row, so that the change of day also has to wrap
    // rewardDay round to 0.
    daily.dailyStateInfo->rewardDay = DailyStateInfo::chests - 1;
    DoAll(daily.dailyStateInfo->m_dailyTaskList);
    promised(daily.GiftOf(DailyStateInfo::chests - 1));
    for (const auto& task : std::vector(weekly.weeklyStateInfo->m_weeklyTaskList))
        Hooks::weeklyTask(task->taskId, task->needNum);
    for (int gift = 0; gift < WeeklyStateInfo::gifts; ++gift)
        promised(weekly.GiftOf(gift));
    // The casts give both models one type to loop over. With them the reward of every task in both
    // lists is expected, though the test claims none itself.
    for (const Goals* goals : {static_cast<Goals*>(&daily), static_cast<Goals*>(&weekly)})
        for (const auto& goal : goals->InOrder())
            promised(Goals::RewardOf(*goal));
    Clock::Shift(7 * 86400);
    Enter();
    Frames(300);
    expected["2078"] = player().tiLi;  // rested
    EXPECT_EQ(Owned(), expected);
    // The shown gold has caught up with the real one, so no payment is still on its way to the
    // display.
    EXPECT_EQ(GameData::Instance().UIInfo.gold, player().gold);
    EXPECT_EQ(daily.dailyStateInfo->rewards, std::vector<int>(7));
    EXPECT_EQ(daily.dailyStateInfo->rewardDay, 0);
}

// Midnight comes while the list is open: the day turns once, and the list shows the new one.
TEST_F(GoalsTest, MidnightTurnsTheDayOnce) {
    // Far more than a task needs, so one is certainly done before midnight and the later count of
    // 0 means something.
    Hooks::dailyTask(daily.dailyStateInfo->m_dailyTaskList[0]->taskId, 10000);
    Press("goals/dailyTask");
    Frames(60);
    // Stops two seconds before the change of day and then goes on a second at a time. Midnight
    // falls early in the six steps; the others show that the day doesn't turn a second time.
    Clock::Shift(CommonUtils::GetDayFreshLeft() - 2);
    int day = int(Store::Int("loginDay"));
    for (int second = 0; second < 6; ++second) {
        Clock::Shift(1);
        Frames(62);
    }
    EXPECT_EQ(Store::Int("loginDay"), day + 1);
    EXPECT_EQ(daily.GetCompleteNum(), 0);
    auto rows = Scene::Find("DailyTaskDlg")->Find("view/panel/daily/list/content");
    // The open list has been filled anew: it has as many rows as the new day has tasks, and the
    // first row shows the first of them.
    ASSERT_EQ(rows->ChildCount(), daily.GetTotalTaskNum());
    EXPECT_EQ(rows->ChildAt(0)->Get<TaskItem>()->Info(), daily.InOrder()[0]);
}

TEST_F(GoalsTest, AClockThatIsPutBackBringsNoDayTwice) {
    // Begins one second after midnight, where a small step back already lands on the day before.
    Clock::Shift(CommonUtils::GetDayFreshLeft() + 1);
    Enter();
    Frames(5);
    int day = int(Store::Int("loginDay"));
    auto task = daily.dailyStateInfo->m_dailyTaskList[0];
    Hooks::dailyTask(task->taskId, task->needNum);
    // The shifts add up. From 1 s past midnight they lead to 4 s before it, 6 s past it, nearly
    // twelve hours before it and about one hour past it. The date changes to and fro, but the
    // login day must not count up and the finished task must stay.
    for (int shift : {-5, 10, -12 * 3600, 13 * 3600}) {
        SCOPED_TRACE(shift);
        Clock::SetNow(Clock::Now() + shift);
        Enter();
        Frames(5);
        EXPECT_EQ(Store::Int("loginDay"), day);
        EXPECT_GT(daily.GetCompleteNum(), 0) << "what waits to be claimed stays";
    }
    // So large a step back is not taken for a small correction. It begins one new day, where
    // otherwise the player would wait forty days for the next tasks.
    Clock::SetNow(Clock::Now() - 40 * 86400);  // it was wrong for long
    Enter();
    Frames(5);
    EXPECT_EQ(Store::Int("loginDay"), day + 1);
}

TEST_F(GoalsTest, AWeekBeginsOnMondayAlsoAtNewYear) {
    struct Case { std::tm date; bool isNew; };
    // Fills a tm as the C library wants it, with months from 0 and years from 1900. Noon keeps
    // clear of midnight, where an hour of summer time could change the date.
    auto at = [](int year, int month, int day) { return std::tm{.tm_hour = 12, .tm_mday = day, .tm_mon = month - 1, .tm_year = year - 1900}; };
    // 2026 begins on a Thursday.
    const std::pair<std::tm, bool> kDays[]{{at(2025, 12, 29), true}, {at(2025, 12, 30), false}, {at(2025, 12, 31), false},
                                           {at(2026, 1, 1), false},  {at(2026, 1, 4), false},   {at(2026, 1, 5), true},
                                           {at(2026, 1, 11), false}, {at(2026, 3, 2), true}};
    // The dates run forward and each is judged against the one before. The Monday 2025-12-29 opens
    // a week that lasts until Sunday 2026-01-04, so the first of January brings no new one
    // although the year changes.
    for (auto [date, isNew] : kDays) {
        SCOPED_TRACE(ToText(date.tm_mon + 1) + "-" + ToText(date.tm_mday));
        std::tm local = date;
        // With -1 mktime finds out by itself whether summer time applies on that date.
        local.tm_isdst = -1;
        int64_t before = weekly.weeklyStateInfo->lastFreshTime;
        Clock::SetNow(std::mktime(&local));
        Enter();
        Frames(5);
        EXPECT_EQ(weekly.weeklyStateInfo->lastFreshTime != before, isNew);
        EXPECT_GT(weekly.GetTotalTaskNum(), 4);
    }
}

TEST_F(GoalsTest, NobodyIsAskedForMoreDaysThanTheWeekStillHas) {
    constexpr int kWholeDays = 3, kMost = 5;
    player().playerLevel = 12;
    for (int day = 0; day < 7; ++day) {
        SCOPED_TRACE(day);
        // Year 126 is 2026, and the month is left at 0 for January, so day 0 is Monday the 5th.
        std::tm local{.tm_hour = 12, .tm_mday = 5 + day, .tm_year = 126, .tm_isdst = -1};  // from a Monday on
        Clock::SetNow(std::mktime(&local));
        int most = 0;
        // Tasks are drawn by chance, so one draw proves little. Sixty draws are made, and the
        // highest number of days that the task asks for is kept.
        for (int draw = 0; draw < 60; ++draw) {
            weekly.weeklyStateInfo->m_weeklyTaskList.clear();
            weekly.InitWeeklyList();
            for (const auto& task : weekly.weeklyStateInfo->m_weeklyTaskList)
                if (task->taskId == kWholeDays)
                    most = std::max(most, task->needNum);
        }
        // On Monday, Tuesday and Wednesday the limit is 5. On Thursday 7 - 3 = 4 days are left,
        // today included, and on Sunday just 1.
        EXPECT_EQ(most, std::min(kMost, 7 - day));
    }
}

TEST_F(GoalsTest, CountingGoesOnButIsToldOnce) {
    int told = 0;
    struct Listener : Living {
        int* told;
        void Hear(const EventData&) { ++*told; }
    } listener;
    listener.told = &told;
    // The listener is a Living and is registered by pointer; its counter points at the local told,
    // which outlives it.
    EventManager::addEventListener(EventType::TASKCOMPLETETASK, {&listener, &Listener::Hear});
    auto task = daily.dailyStateInfo->m_dailyTaskList[0];
    // The list may hold the same task id more than once. The hook then counts for each of them,
    // and each tells of its completion once.
    int twins = int(std::ranges::count(daily.dailyStateInfo->m_dailyTaskList, task->taskId, [](auto& t) { return t->taskId; }));
    // One short of the goal, so the task still runs and Claim refuses. Two reports of 5 follow,
    // which give needNum - 1 + 10 = needNum + 9. The count isn't cut off, yet the second report
    // tells nothing new.
    Hooks::dailyTask(task->taskId, task->needNum - 1);
    EXPECT_EQ(task->isReward, Goal::Running);
    EXPECT_FALSE(daily.Claim(*task, {}));
    Hooks::dailyTask(task->taskId, 5);
    Hooks::dailyTask(task->taskId, 5);
    EXPECT_EQ(task->completeNum, task->needNum + 9);
    EXPECT_EQ(told, twins);
    EXPECT_TRUE(daily.Claim(*task, {}));
    EXPECT_FALSE(daily.Claim(*task, {}));
}

// The button that leads there finds something for every task that is drawn.
TEST_F(GoalsTest, NothingIsDrawnThatCantBeDone) {
    for (int draw = 0; draw < 20; ++draw) {
        // Lead must find a target for every task that was drawn. As a week passes after each
        // round, twenty draws of both lists are tried.
        for (Goals* goals : {static_cast<Goals*>(&daily), static_cast<Goals*>(&weekly)})
            for (const auto& goal : goals->InOrder())
                EXPECT_TRUE(goals->Lead(*goal)) << goals->TextOf(*goal);
        int points = 0;
        // The points of the whole week are added up, since the week's gifts depend on them.
        for (const auto& task : weekly.weeklyStateInfo->m_weeklyTaskList)
            points += task->rewardPoint;
        EXPECT_GE(points, 200) << "all gifts can be reached";
        EXPECT_GE(daily.GetTotalTaskNum(), 5);
        Clock::Shift(7 * 86400);
        Enter();
        Frames(5);
    }
}

TEST_F(GoalsTest, AStatuesPresentsAreWishedForWhenItStands) {
    constexpr int kTakePresents = 16;
    player().playerLevel = 12;
    if (!ItemCreateManager::Instance()->GetItemByItemId("390"))
        ItemCreateManager::Instance()->CreateItemByPosition("390", Grid::Centre({0, 0}));
    // Draws the day's list up to twenty times and stops as soon as the task turns up. Before the
    // statue is built no draw may have it; afterwards one of twenty is enough.
    auto isDrawn = [&] {
        for (int draw = 0; draw < 20; ++draw) {
            daily.dailyStateInfo->m_dailyTaskList.clear();
            daily.InitDailyList();
            if (std::ranges::count(daily.dailyStateInfo->m_dailyTaskList, kTakePresents, [](auto& task) { return task->taskId; }))
                return true;
        }
        return false;
    };
    EXPECT_FALSE(isDrawn());
    // The statue lies on the land from the start of the test. What changes the draw is its state.
    StatueModel::Instance().GetStateInfoByType("390")->state = StatueStateInfo::CREATECOMPLETE;
    EXPECT_TRUE(isDrawn());
}

TEST_F(GoalsTest, AWishLeadsToWhatItLacks) {
    constexpr int kFountain = 30390, kShip = 30800, kShed = 31120, kThirdPig = 2070, kFifthFriend = 5450,
                  kSecondStatue = 30490, kThirdStatue = 30590;
    auto& board = *ItemCreateManager::Instance();
    auto goal = GoalOf;
    auto put = [&](const char* id, int count) {
        for (int i = 0; i < count; ++i)
            board.CreateItemByPosition(id, {});
    };
    EXPECT_EQ(goal(kShip), "") << "its land lies under clouds";
    // Clears away what could serve these wishes from the start. The checks below build on each
    // other: every put adds to what lies there, so their order matters.
    for (const char* id : {"320", "330", "340", "350", "360", "370", "380", "420", "430", "90", "100", "1090", "1250", "1270"})
        board.RemoveAllItemById(id);
    put("390", board.GetItemByItemId("390") ? 0 : 1);
    put("1120", board.GetItemByItemId("1120") ? 0 : 1);
    put("90", 2);
    put("370", 2);
    put("1250", 1);
    put("1270", 1);
    // Merging takes three, so two of 90 are no goal yet and the wish leads to a tree.
    EXPECT_EQ(goal(kThirdPig), "1250") << "two are too few, and oaks give more";
    EXPECT_EQ(goal(kFountain), "1270");
    EXPECT_EQ(goal(kShed), "1270");
    put("490", 1);
    EXPECT_EQ(goal(kSecondStatue), "1250") << "boulders have nothing for it yet, but oaks have something for the next friend";
    // The third one makes a merge possible, and the goal moves from the tree to the pieces
    // themselves.
    put("90", 1);
    EXPECT_EQ(goal(kSecondStatue), "90");
    player().roleLevel = 2;
    EXPECT_EQ(goal(kSecondStatue), "1270");
    put("590", 1);
    player().roleLevel = 3;
    EXPECT_EQ(goal(kThirdStatue), "590") << "friends are enough, but not the level";
    // The friends sufficed before but the level did not. Now that both do, the wish leads to the
    // rocks that give parts.
    player().playerLevel = 9;
    EXPECT_EQ(goal(kThirdStatue), "1270");
    put("370", 1);
    EXPECT_EQ(goal(kFountain), "370");
    // 380 is the part that the fountain takes. Two of them come before three of 370, which would
    // first have to be merged into one.
    put("380", 2);
    EXPECT_EQ(goal(kFountain), "380");
    // Removing a site changes m_buildList, so the loop goes over a copy.
    for (const auto& site : std::vector(BuildModel::Instance().m_buildList))
        BuildModel::Instance().RemoveBuildInfo(site);
    // A site needs an entry in the build model as well as the thing on the land. The entry is made
    // with the cell on which the thing was placed.
    auto putSite = [&](const char* id) {
        put(id, 1);
        BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById(id), board.GetItemByItemId(id)->Get<BaseItem>()->Tile()->localPos);
    };
    putSite("324");
    EXPECT_EQ(goal(kFifthFriend), "324") << "it wants a builder";
    put("326", 3);
    EXPECT_EQ(goal(kFifthFriend), "326") << "they are nearer to him";
    putSite("328");
    EXPECT_EQ(goal(kFifthFriend), "328");
    StatueModel::Instance().GetStateInfoByType("390")->state = StatueStateInfo::WAITCREATE;
    EXPECT_EQ(goal(kFountain), "390") << "it has all that it needs but a builder";
}

// Nothing gives parts of the fourth statue before the fourth friend has come.
TEST_F(GoalsTest, WhoeverWantsPartsOfAStatueIsToldWhoBringsThem) {
    constexpr int kBeanstalkYard = 18204, kFriendFirst = 90260;
    // What the town asks for is fixed to one item for this test. The old function is kept and put
    // back at the end, as it is static and would reach into other tests.
    const auto before = std::exchange(TaskDialog::townWants, [] { return std::string("670"); });
    TaskModel::Instance().CreateTaskInfo(kBeanstalkYard);
    for (int friends : {3, 4}) {
        SCOPED_TRACE(friends);
        player().roleLevel = friends;
        DialogManager::Open<TaskDialog>("taskdialog")->UpdateTaskInfo(kBeanstalkYard);
        Frames(60);
        // The two buttons exclude each other. With three friends the card offers "Find", which can
        // only name the friend who is missing; with four it offers the explanation.
        EXPECT_EQ(Scene::Find("taskdialog")->Find("view/xunzhao")->Active(), friends == 3);
        EXPECT_EQ(Scene::Find("taskdialog")->Find("view/shuoming")->Active(), friends == 4);
        if (friends == 3) {
            Press("taskdialog/view/xunzhao");
            auto tip = Scene::Find("PrefabUITips/Text");
            ASSERT_TRUE(tip);
            // The fourth friend's picture is put in the place of |role| in the text, so the hint
            // names whoever has to come next.
            const std::string whom = Texts::Sprite(CommonUtils::GetRoleItemIdByRoleLv(4));
            EXPECT_EQ(tip->Get<Label>()->GetText(), Replace(Texts::Of(kFriendFirst), "|role|", whom));
        } else {
            Scene::Find("taskdialog")->Get<BaseDialog>()->CloseAction();
        }
        Frames(60);
    }
    TaskDialog::townWants = before;
}

TEST_F(GoalsTest, WhoHasReadHowTheTownIsBuiltIsLedOn) {
    constexpr int kBeanstalkYard = 18204;
    const auto before = std::exchange(TaskDialog::townWants, [] { return std::string("670"); });
    TaskModel::Instance().CreateTaskInfo(kBeanstalkYard);
    player().roleLevel = 4;
    PutAlone({{"1250", 1}});
    // The only tree on the land, so an arrow has a single place to appear at.
    const Ref<Object> tree = ItemCreateManager::Instance()->GetItemByItemId("1250");
    for (bool travels : {true, false}) {
        SCOPED_TRACE(travels);
        DialogManager::Open<TaskDialog>("taskdialog")->UpdateTaskInfo(kBeanstalkYard);
        Frames(60);
        Press("taskdialog/view/shuoming");
        Frames(60);
        auto help = Scene::Find("FairytwonDesc");
        ASSERT_TRUE(help);
        // No arrow may show while the explanation is open. What follows depends on how it is left:
        // by the island's button the travel panel comes up, and by closing it the arrow appears on
        // the tree.
        EXPECT_FALSE(tree->Find("jianTou"));
        travels ? help->Send("ClickIsland") : help->Get<BaseDialog>()->CloseAction();
        Frames(60);
        EXPECT_EQ(bool(Scene::Find("ZooJumpPanel")), travels);
        EXPECT_EQ(bool(tree->Find("jianTou")), !travels);
        if (travels)
            Scene::Find("ZooJumpPanel")->Destroy();
        Frames(2);
    }
    TaskDialog::townWants = before;
}

TEST_F(GoalsTest, ThreeSideBySideComeFirstAndTheirFirstMergesWithTheOthers) {
    constexpr int kShellToWishOn = 2020;  // the very first card
    constexpr const char *kPail = "330", *kKey = "420";
    // True if some other thing of the same kind would merge when the one on this cell is moved to
    // it. The thing itself is left out, as it is in the list of its kind too.
    const auto merges = [](const std::string& cell) {
        const Object* thing = ItemCreateManager::Instance()->GetItemByLocal(cell);
        return std::ranges::any_of(ItemCreateManager::Instance()->GetItemListById(KindAt(cell)), [=](const Object* other) {
            return other != thing && !thing->Get<BaseMoveCtl>()->MergesWith(Cell::Of(other->Get<BaseItem>()->Tile()->localPos)).empty();
        });
    };
    EXPECT_EQ(GoalOf(kShellToWishOn), kPail);
    EXPECT_TRUE(merges(TaskDialog::GoalOf(*TaskModel::RowOf(kShellToWishOn))));
    // Three pails lie apart and three keys side by side. The keys have to be chosen.
    PutAlone({{kPail, 3}}, kKey);
    const Way way = Way::Mergeable();
    EXPECT_EQ(KindAt(way.cell()), kKey);
    for (int asked = 0; asked < 3; ++asked) {
        way.lead();
        Frames(60);
        EXPECT_TRUE(merges(Scene::Find("jianTou")->Parent()->Get<BaseItem>()->Tile()->localPos)) << "the middle one of three wouldn't";
    }
    Living somebody;
    // Marks the keys as wanted by someone for as long as somebody lives. The pails are then chosen
    // although they lie apart. Once they are gone the keys are taken all the same, so a mark
    // lowers the rank but doesn't exclude.
    BaseItem::marks.Add(&somebody, MapKind::Main, [=](const BaseItem& item, std::vector<std::string>& marks) {
        if (item.Info()->itemId == kKey)
            marks.push_back("test/wanted");
    });
    EXPECT_EQ(KindAt(way.cell()), kPail) << "somebody waits for the others";
    PutAlone({}, kKey);
    EXPECT_EQ(KindAt(way.cell()), kKey) << "there is nothing else";
}

// Until then no tree has any of them.
TEST_F(GoalsTest, WhatComesWithALaterLevelIsShownWithItAndTreesBringThatLevel) {
    constexpr int kCoral = 5110, kMermaid = 5170, kStreet = 18203, kThirdStatue = 30590;  // levels 8, 8, 9 and 9
    player().roleLevel = 4;
    PutAlone({{"260", 2}, {"590", 1}, {"1250", 1}});
    const auto before = std::exchange(TaskDialog::townWants, [] { return std::string("540"); });
    auto tip = [] {
        auto tip = Scene::Find("PrefabUITips/Text");
        return tip ? tip->Get<Label>()->GetText() : "";
    };
    // Each row has a task, the piece that the hint names, the level at which that piece comes, and
    // the kind that "Find" goes to. The statue's own wish leads to the statue and not to a tree,
    // and it awaits no level on its card.
    for (auto [task, piece, level, goal] : {std::tuple(kCoral, "260", 8, "1250"), {kMermaid, "260", 8, "1250"}, {kStreet, "520", 9, "1250"}, {kThirdStatue, "520", 9, "590"}}) {
        SCOPED_TRACE(task);
        EXPECT_EQ(GoalOf(task), goal);
        TaskDialog::Lead(*TaskModel::RowOf(task));
        EXPECT_EQ(tip(), Texts::Sprite(piece) + " Waiting for you at level " + ToText(level) + "!");
        EXPECT_EQ(TaskDialog::AwaitedLevel(*TaskModel::RowOf(task)), task == kThirdStatue ? 0 : level);
        Frames(60);
        constexpr float kTopOfArrow = 105;
        const Object& notice = *Scene::Find("PrefabUITips");
        // The lower edge of the notice, its centre minus half its height, must lie above the top
        // of the arrow, or the words would cover it.
        EXPECT_GT(notice.LocalPosition().y - notice.Size().y / 2, kTopOfArrow);
        // Time for the notice to go, so that the next round doesn't read an old text.
        Frames(180);
    }
    // With three of the piece a merge is possible at the present level, so no later level is
    // awaited. At level 9 two are too few again, but the tree is now a source of them and not just
    // a way to the level.
    PutAlone({{"260", 3}});
    EXPECT_EQ(GoalOf(kCoral), "260");
    EXPECT_EQ(TaskDialog::AwaitedLevel(*TaskModel::RowOf(kCoral)), 0) << "it can be begun";
    player().playerLevel = 9;
    PutAlone({{"260", 2}, {"1250", 1}});
    EXPECT_EQ(GoalOf(kCoral), "1250") << "it has some now";
    EXPECT_EQ(TaskDialog::AwaitedLevel(*TaskModel::RowOf(kCoral)), 0);
    TaskDialog::townWants = before;
}

TEST_F(GoalsTest, TreesBringTheLevelForLandWithTheFirstRocks) {
    constexpr int kRocks = 6010;
    // Below the level that the land asks for, the wish goes to a tree and the hint names level 3.
    // At level 3 there is nothing left to fetch, so no cell is given.
    player().playerLevel = 2;
    PutAlone({{"1250", 1}});
    EXPECT_EQ(GoalOf(kRocks), "1250");
    TaskDialog::Lead(*TaskModel::RowOf(kRocks));
    EXPECT_EQ(Scene::Find("PrefabUITips/Text")->Get<Label>()->GetText(), Texts::Sprite("1270") + " Waiting for you at level 3!");
    player().playerLevel = 3;
    EXPECT_EQ(GoalOf(kRocks), "") << "the clouds can part";
}

// What is full gives what was wanted when somebody worked there, and no worker can go to it.
TEST_F(GoalsTest, EachWishLeadsToTheTreeThatServesIt) {
    constexpr int kThreeRabbits = 2070;
    PutAlone({});
    // Both are trees of one kind. The full one holds nothing of the wish, so the fresh one is
    // better: a worker there may still bring it.
    const std::string full = PutWork("1280", KanFaStateInfo::Done, {"60", "1960"}), fresh = PutWork("1280", KanFaStateInfo::Idle);
    auto goal = [] { return TaskDialog::GoalOf(*TaskModel::RowOf(kThreeRabbits)); };
    EXPECT_EQ(goal(), fresh);
    // The state is shared with the model, so adding to its list here is enough for the next search
    // to see it.
    KanFaModel::Instance().GetKanFaStateInfo(full)->dropList.push_back("90");
    EXPECT_EQ(goal(), full) << "it holds one";
    // The same two trees are ranked differently by what is asked for. Any goods are nearest in the
    // full tree, while a task that counts work needs one to which a worker can be sent.
    EXPECT_EQ(Way::Kind(ItemInfo::Felling).cell(), full) << "who wants its goods, or the level that they bring";
    EXPECT_EQ(Way::Work().cell(), fresh) << "a worker's job counts";
    // The fresh tree is now busy for ten minutes. Emptying the full one takes a tap, so it becomes
    // the quicker place for work.
    KanFaModel::Instance().GetKanFaStateInfo(fresh)->state = KanFaStateInfo::Working;
    KanFaModel::Instance().GetKanFaStateInfo(fresh)->curTime = Clock::Now();
    KanFaModel::Instance().GetKanFaStateInfo(fresh)->leftTime = 600;
    EXPECT_EQ(Way::Work().cell(), full) << "one tap, and a worker can go there";
    const std::string rich = PutWork("1310", KanFaStateInfo::Idle);
    EXPECT_EQ(Way::Work().cell(), rich);
}

TEST_F(GoalsTest, AChestThatHasPartsComesAfterWhatMergesAndBeforeTreesAndRocks) {
    constexpr int kSecondStatue = 30490;
    constexpr const char *kBox = "2146", *kMagicChest = "1720", *kPart = "440", *kRock = "1270";
    player().roleLevel = 2;
    // The second chest kind can't give the part, so it is passed over for the rock. The box in the
    // next layout can.
    PutAlone({{"490", 1}, {kRock, 1}, {kMagicChest, 1}});
    EXPECT_EQ(GoalOf(kSecondStatue), kRock) << "the chest has no such thing";
    PutAlone({{"490", 1}, {kRock, 1}, {kBox, 1}});
    EXPECT_EQ(GoalOf(kSecondStatue), kBox);
    const std::string cell = ItemCreateManager::Instance()->GetItemByItemId(kBox)->Get<BaseItem>()->Tile()->localPos;
    // Until it has a state in the box model the box counts as a source of parts. From then on its
    // drop list decides: with a coin alone it is passed over, and with one part in it it is chosen
    // again.
    const auto open = std::make_shared<BoxStateInfo>(BoxStateInfo{cell, kBox, {"1960"}});
    BoxModel::Instance().AddToBoxList(open);
    EXPECT_EQ(GoalOf(kSecondStatue), kRock) << "all of them have come out";
    open->dropList.push_back(kPart);
    EXPECT_EQ(GoalOf(kSecondStatue), kBox) << "but for one";
    // Three parts that can be merged come before the box, although it was good enough without
    // them.
    PutAlone({{"490", 1}, {kBox, 1}, {kPart, 3}});
    EXPECT_EQ(GoalOf(kSecondStatue), kPart);
}

TEST_F(GoalsTest, ChestsAreSoughtOnTheLandThenAboardThePlaneAndThenInTheShop) {
    constexpr int kPeekIntoAChest = 2060, kOpenChests = 4;
    GameData::Instance().playInfoCtl.AddOpenFun(PlayInfo::Shop);
    SideButtons::Update();
    PutAlone({{"1720", 1}});
    // The land already has a chest; this reward is the one that waits aboard the plane.
    Rewards::Give({{1720, 1}});
    Frames(120);
    auto plane = Scene::Find<FeiJIItem>();
    ASSERT_TRUE(plane);
    DailyTaskInfo ofTheDay;
    ofTheDay.taskId = kOpenChests;
    for (bool story : {true, false}) {
        SCOPED_TRACE(story);
        auto lead = [&] {
            // The arrow is switched off first, so an active one afterwards can come only from this
            // call. void() gives both branches the same type, since the daily Lead returns a
            // result.
            plane->Owner().Find("jianTou")->SetActive(false);
            story ? TaskDialog::Lead(*TaskModel::RowOf(kPeekIntoAChest)) : void(daily.Lead(ofTheDay));
            return plane->Owner().Find("jianTou")->Active();
        };
        EXPECT_FALSE(lead());
        Object* chest = ItemCreateManager::Instance()->GetItemByItemId("1720");
        EXPECT_TRUE(chest->Find("jianTou"));
        // With the land's chest gone the plane is next. A new one is laid out afterwards, so that
        // the daily task starts the second round as the story did the first.
        chest->Send("DestroyItem");
        Frames(2);
        EXPECT_TRUE(lead()) << "it costs no gems";
        ItemCreateManager::Instance()->CreateItemByPosition("1720", {});
        Frames(2);
    }
}

TEST_F(GoalsTest, WhoLooksForTheZoosPresentsIsShownTheWayThere) {
    player().playerLevel = 10;
    Way::Zoo().lead();
    Frames(90);
    ASSERT_TRUE(Scene::Find("ZooJumpPanel"));
    EXPECT_TRUE(Scene::Find("ZooJumpPanel/zooMask")) << "to its card alone";
}

// First what is ready, then what is ready next
TEST_F(GoalsTest, FindLeadsToWhatIsReady) {
    auto& board = *ItemCreateManager::Instance();
    // Uses the thing if the land already has one and makes it otherwise, so that a search finds a
    // single thing of each of these kinds.
    auto put = [&](const char* id) {
        Object* item = board.GetItemByItemId(id);
        return (item ? item : board.CreateItemByPosition(id, {}))->Get<BaseItem>()->Tile()->localPos;
    };
    const std::string fountain = put("390"), clock = put("490"), ruin = put("1540"), mill = put("1510");
    // Zero seconds make a statue that is ready, and more make one that rests. The job is begun in
    // both cases, so no old time is left over from the last call.
    auto rest = [](const char* id, int seconds) {
        auto statue = StatueModel::Instance().GetStateInfoByType(id);
        statue->state = seconds ? StatueStateInfo::INCD : StatueStateInfo::CREATECOMPLETE;
        StatueStateInfo::JobOf(statue).Begin(seconds);
    };
    rest("390", 14400);
    rest("490", 0);
    EXPECT_EQ(Way::Statue().cell(), clock);
    // Now both rest, 14400 s and 20000 s, and the shorter time wins.
    rest("490", 20000);
    EXPECT_EQ(Way::Statue().cell(), fountain) << "it rests for a shorter time";
    rest("390", 0);
    rest("490", 0);
    // Each statue in turn is full of presents while the other is ready. The ready one is chosen
    // both times, so the result doesn't hang on their order on the land.
    for (const auto& [full, other] : {std::pair("390", clock), {"490", fountain}}) {
        StatueModel::Instance().GetStateInfoByType(full)->state = StatueStateInfo::INREWARD;
        EXPECT_EQ(Way::Statue().cell(), other) << "its presents have to be taken first";
        rest(full, 0);
    }
    auto workshop = CastleModel::Instance().GetCastleStateInfo(mill);
    EXPECT_EQ(Way::Kind(ItemInfo::Workshop).cell(), mill) << "the other is a ruin";
    workshop->state = CastleStateInfo::INJIANZAO;
    CastleStateInfo::JobOf(workshop).Begin(600);
    EXPECT_EQ(Way::Kind(ItemInfo::Workshop).cell(), mill) << "it is ready next";

    for (const char* orb : {"1900", "1910", "1920", "1930", "1940", "1950"})
        board.RemoveAllItemById(orb);
    // Looks the goal up as an item row, or gives null when there is none. The kind of thing can
    // then be compared as well as its id.
    auto goal = [](const std::vector<Way>& ways) {
        auto tile = GlobalManager::mainMapCtl().m_openDic.Get(Ways(ways).Goal());
        return tile ? ItemRows::GetItemInfoById(tile->itemId) : nullptr;
    };
    const auto toOrbs = Way::ToMore(ItemRows::GetComposeChain("1900"));
    // Four orbs, but no three alike: one 1950, one 1940 and two 1900. The way to more therefore
    // leads to a tree or rock until a third 1900 lies there.
    for (const char* orb : {"1950", "1940", "1900", "1900"})
        board.CreateItemByPosition(orb, {});
    ASSERT_TRUE(goal(toOrbs));
    EXPECT_EQ(goal(toOrbs)->kindType, ItemInfo::Felling) << "one alone merges with nothing";
    board.CreateItemByPosition("1900", {});
    EXPECT_EQ(goal(toOrbs)->itemId, "1900");

    // With the chests gone from the land and the shop open, the day's task has to point at the
    // shop's button.
    while (Object* chest = board.GetItemByKindType(ItemInfo::Chest))
        board.RemoveItemById(chest->Get<BaseItem>()->Info()->itemId);
    Frames(2);
    GameData::Instance().playInfoCtl.AddOpenFun(PlayInfo::Shop);
    SideButtons::Update();
    DailyTaskInfo openChests;
    openChests.taskId = 4;
    EXPECT_TRUE(daily.Lead(openChests));
    EXPECT_TRUE(Scene::Find("buttonArrow")) << "the shop has one for nothing";
}

TEST_F(GoalsTest, WhoWasLedToAllOfAKindInVainIsLedToSmallerPieces) {
    constexpr const char *kFiner = "1910", *kSmaller = "1900";
    PutAlone({{kFiner, 3}, {kSmaller, 3}});
    // One Ways object is kept for all the rounds, and Goal is asked before each Lead. Both must
    // name the same thing.
    const Ways toOrbs(Way::ToMore(ItemRows::GetComposeChain(kSmaller)));
    // Three leads to the finer pieces bring no merge, so the next three go to the smaller ones.
    // After those the finer ones have their turn again.
    for (const char* kind : {kFiner, kFiner, kFiner, kSmaller, kSmaller, kSmaller, kFiner}) {
        EXPECT_EQ(KindAt(toOrbs.Goal()), kind);
        EXPECT_TRUE(toOrbs.Lead());
        EXPECT_EQ(Scene::Find("jianTou")->Parent()->Get<BaseItem>()->Info()->itemId, kind);
        // Four seconds at 60 frames a second between two leads, so that the arrow of one is gone
        // before the next is looked at.
        Frames(4 * 60);
    }
}

// Two lay at one end of the land and the third at the other: "Find" went to and fro between them, with hundreds of stamina unspent.
TEST_F(GoalsTest, WhoWasLedToTheOnlyMergeInVainIsLedToMoreOfThem) {
    constexpr const char* kOrb = "1900";
    PutAlone({{kOrb, 3}, {"1250", 1}});
    const Ways toOrbs(Way::ToMore(ItemRows::GetComposeChain(kOrb)));
    // The one possible merge is shown three times and nothing is merged. The fourth search gives
    // it up for the tree.
    for (int shown = 0; shown < 3; ++shown) {
        EXPECT_EQ(KindAt(toOrbs.Goal()), kOrb);
        toOrbs.Lead();
        Frames(4 * 60);
    }
    EXPECT_EQ(KindAt(toOrbs.Goal()), "1250");
    // Without stamina the tree is no way out, so the merge is offered once more.
    player().tiLi = 0;
    EXPECT_EQ(KindAt(toOrbs.Goal()), kOrb) << "nobody can begin there";
}

// "Tap to send a worker", nine times of nine
TEST_F(GoalsTest, WhoHasSeenASiteIsLedToMergesBeforeTheyAreLedThereAgain) {
    constexpr const char *kSite = "328", *kPiece = "326";
    PutAlone({{kPiece, 3}});
    const std::string cell = GlobalManager::mainMapCtl().idleList[0]->localPos;
    // The site is entered in the build model and then placed on the same idle cell, the first in
    // the list.
    BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById(kSite), cell);
    ItemCreateManager::Instance()->CreateItemByIdLocal(kSite, cell);
    const Ways toFriend(Way::ToMore(ItemRows::GetComposeChain(kSite)));
    // A site is shown once and not three times like a merge: after it come three leads to the
    // pieces, and then the site again.
    for (const char* kind : {kSite, kPiece, kPiece, kPiece, kSite, kPiece}) {
        EXPECT_EQ(KindAt(toFriend.Goal()), kind);
        toFriend.Lead();
        Frames(4 * 60);
    }
    // Forgets the earlier leads, so the next choice depends only on the workers, who are all made
    // busy here.
    ThreeAlike::BeginAnew();
    for (const auto& worker : player().workers)
        worker->state = 1;
    EXPECT_EQ(KindAt(toFriend.Goal()), kPiece) << "nobody is free to build";
    // Leaves two pieces, which no longer merge. The site comes first again even with its workers
    // away and with a single piece added as a way.
    ItemCreateManager::Instance()->GetItemByItemId(kPiece)->Send("DestroyItem");
    Frames(2);
    std::vector<Way> ways = Way::ToMore(ItemRows::GetComposeChain(kSite));
    ways.push_back(Way::Item(kPiece));
    EXPECT_EQ(KindAt(Ways(ways).Goal()), kSite) << "two pieces don't help, and there they see who is done first";
}

TEST_F(GoalsTest, WhoWasShownAPageInPlaceOfAMergeIsLedToTheMergeAgain) {
    constexpr const char* kPiece = "326";
    PutAlone({{kPiece, 3}});
    ThreeAlike::BeginAnew();
    // The second way always applies but has no cell, like a page that opens. An empty goal
    // therefore means that it was chosen.
    const Ways ways({Way::Three(kPiece), Way{[] { return true; }, [] {}}});
    // Three leads to the merge, one to the page, and then the merge is offered again instead of
    // the page for good.
    for (bool isMerge : {true, true, true, false, true}) {
        EXPECT_EQ(!ways.Goal().empty(), isMerge);
        ways.Lead();
    }
}

TEST_F(GoalsTest, WhoIsLedToAMergeIsntAskedToTapTheOrbAway) {
    auto& board = *ItemCreateManager::Instance();
    for (int i = 0; i < 3; ++i)
        board.CreateItemByPosition("1900", {});
    Frames(60);
    // The line of text under the map, read afresh for each check.
    auto says = [] { return Scene::Find("PrefabmainPanel/itemInfo/hint")->Get<Label>()->GetText(); };
    const std::string merge = Texts::WithSprites(90271, "1910"), tap = Texts::Of(Texts::tapToCollect);
    Way::Three("1900").lead();
    EXPECT_EQ(says(), merge);
    Frames(60);
    const Vec3 orb = Scene::Find("jianTou")->Parent()->Position();
    // The finger stays down while the text is compared, as a press could otherwise replace the
    // hint about merging with the one about tapping.
    Input::Press(0, View::ToScreen(orb));
    Frames(2);
    EXPECT_EQ(says(), merge) << "nothing changes under the finger";
    Input::Move(0, View::ToScreen(orb + Vec3(0, 0.1f)));
    Input::Release(0);
    Way::Pickup(FamilyIds::orbs).lead();
    EXPECT_TRUE(says().starts_with(tap)) << "this task wants it";
}

// Whoever follows it doesn't begin one after the other.
TEST_F(GoalsTest, FindLeadsBackToTheRockThatIsBegun) {
    constexpr int kOneCrystalRock = 2132, kTwoBoulders = 6010;
    auto& board = *ItemCreateManager::Instance();
    for (auto [task, kind] : {std::pair(kOneCrystalRock, "1290"), {kTwoBoulders, "1270"}}) {
        SCOPED_TRACE(task);
        board.RemoveAllItemById(kind);
        std::set<std::string> rocks;
        for (int i = 0; i < 3; ++i)
            rocks.insert(board.CreateItemByPosition(kind, {})->Get<BaseItem>()->Tile()->localPos);
        auto goal = [&] { return TaskDialog::GoalOf(*TaskModel::RowOf(task)); };
        // Each of the three rocks is the one begun in turn, so a search that just takes the first
        // on the land would fail in some round.
        for (const std::string& cell : rocks) {
            auto rock = KanFaModel::Instance().GetKanFaStateInfo(cell);
            rock->state = KanFaStateInfo::Working;
            rock->curTime = Clock::Now();
            rock->leftTime = 60;
            // The comparison has to be true for one task and false for the other. Who wants one
            // rock is sent back to it, and who wants two is sent to another, as long as a worker
            // is free.
            EXPECT_EQ(goal() == cell, task == kOneCrystalRock) << "who wants two begins the second meanwhile";
            for (const auto& worker : player().workers)
                worker->state = 1;
            EXPECT_EQ(goal(), cell) << "nobody is free for a second";
            for (const auto& worker : player().workers)
                worker->ResetState();
            // The work has stopped but a step of it is done, and that alone has to draw the search
            // back to this rock. The step is cleared again for the next round.
            rock->state = KanFaStateInfo::Idle;
            rock->step = 1;
            EXPECT_EQ(goal(), cell);
            rock->step = 0;
        }
    }
}

// At what the arrow stands then, and what is said
static std::pair<Object*, std::string> ShownBy(const std::function<void()>& find) {
    while (auto arrow = Scene::Find("jianTou"))
        arrow->Destroy();
    while (auto tip = Scene::Find("Canvas/PrefabUITips"))
        tip->Destroy();
    find();
    Frames(2);
    const auto arrow = Scene::Find("jianTou"), tip = Scene::Find("Canvas/PrefabUITips");
    return {arrow ? arrow->Parent() : nullptr, tip ? tip->At<Label>("Text").GetText() : ""};
}

TEST_F(GoalsTest, WhileAllWorkersBuildFindLeadsToTheOneWhoIsDoneFirst) {
    auto& board = *ItemCreateManager::Instance();
    const auto putSite = [&] {
        const std::string cell = board.Map().idleList[0]->localPos;
        board.Sites().CreateBuildInfo(*ItemRows::GetItemInfoById("859"), cell);
        return board.CreateItemByIdLocal("859", cell);
    };
    Object* first = putSite();
    // The first site gets its worker five seconds before the others, so its worker is surely done
    // first. More sites are begun until nobody is free, whatever the number of workers, and one is
    // left waiting.
    first->Send("StartJianZao");
    Clock::Shift(5);
    while (board.Staff().AnyFree())
        putSite()->Send("StartJianZao");
    Object* waiting = putSite();
    Frames(90);
    // What each refused search must show: the arrow at the first site and the words that the
    // workers are busy.
    const std::pair refused(first, Texts::Of(Texts::workersAreBusy));
    EXPECT_EQ(ShownBy(Way::Work().lead), refused) << "no tree";
    Frames(60);
    TakePicture("all-workers-build");
    EXPECT_EQ(ShownBy(EventItems::LeadToWork), refused) << "nor one that an event means";
    EXPECT_EQ(ShownBy(Way::Unbuilt().lead), refused) << "nor another site";
    // A red worker changes the answer for building alone. The waiting site can be begun, so no
    // hint is given, while work on trees is still refused.
    board.CreateItemByPosition(ItemIds::redWorker, {});
    EXPECT_EQ(ShownBy(Way::Unbuilt().lead), std::pair(waiting, std::string())) << "a red worker can go there";
    EXPECT_EQ(ShownBy(Way::Work().lead), refused) << "but fells nothing";
}

TEST_F(GoalsTest, OnAFullLandFindLeadsToWhatMakesRoomForWhatATapBrings) {
    constexpr const char *kOak = "1250", *kChest = "1720", *kRubble = "2110", *kPail = "330", *kOrb = "1900", *kFriend = "20", *kStatue = "390";
    player().fufeidaoGuid = 1;  // an island was offered today
    auto& board = *ItemCreateManager::Instance();
    PutAlone({{kChest, 1}, {kOrb, 1}, {kPail, 3}, {kFriend, 1}});
    PutWork(kOak, KanFaStateInfo::Done, {kOrb});
    Object* statue = board.CreateItemByPosition(kStatue, {});
    StatueModel::Instance().GetStateInfoByType(kStatue)->state = StatueStateInfo::CREATECOMPLETE;
    GameData::Instance().orderInfoList = {std::make_shared<OrderInfo>(OrderInfo{.state = OrderInfo::complete, .roleId = kFriend})};
    Orders::changed();
    // Pairs of a search and the thing that it leads to while the land has room.
    const std::vector<std::pair<std::function<void()>, const char*>> finds{
        {Way::Work().lead, kOak}, {EventItems::LeadToWork, kOak}, {[&] { EventItems::LeadTo(board.GetItemByItemId(kOak)); }, kOak},
        {Way::Kind(ItemInfo::Chest).lead, kChest}, {Way::Customer().lead, kFriend}};
    // Runs the searches with one expectation. Null stands for a land with room: each finds its own
    // thing and says nothing. Otherwise all of them must lead to the thing that makes room, with
    // the words that the land is full.
    const auto expectAll = [&](const char* makesRoom) {
        for (const auto& [find, full] : finds) {
            // Repeated leads to the same merge would make the search turn to something else, so
            // each starts with none behind it.
            ThreeAlike::BeginAnew();
            const auto [shown, told] = ShownBy(find);
            EXPECT_EQ(shown ? shown->Get<BaseItem>()->Info()->itemId : "", makesRoom ? makesRoom : full);
            EXPECT_EQ(told, makesRoom ? Texts::Of(Texts::boardIsFull) : "");
        }
    };
    expectAll(nullptr);
    // Fills the land until no cell is left and the creation returns null.
    while (board.CreateItemByPosition(kRubble, {}))
        ;
    expectAll(kPail);
    EXPECT_EQ(ShownBy(Way::Statue().lead), std::pair(statue, std::string())) << "its presents wait in it at first";
    ThreeAlike::BeginAnew();
    // After three leads to the merge the orb is offered once, since collecting it makes room too,
    // and then the merge again.
    for (const char* shown : {kPail, kPail, kPail, kOrb, kPail})
        EXPECT_EQ(ShownBy(Way::Work().lead).first->Get<BaseItem>()->Info()->itemId, shown) << "who can't bring them together collects something";
    EXPECT_EQ(ShownBy([] { EventItems::Place("2290"); }).second, Texts::Of(Texts::boardIsFull));
    EXPECT_TRUE(Scene::Find("jianTou")) << "where there is no room for what an event begins with";
    Scene::Find<SunManager>()->Send(0, SunItem::Gift);
    EXPECT_EQ(ShownBy(Way::Sun().lead).second, Texts::Of(Texts::boardIsFull)) << "nor for what a little sun drops";
    // Takes one pail away and fills its cell with rubble. The land stays full, but two pails can't
    // merge, so the orb is what is left.
    board.GetItemByItemId(kPail)->Send("DestroyItem");
    board.CreateItemByPosition(kRubble, {});
    expectAll(kOrb);
    Frames(60);
    const auto tip = Scene::Find("Canvas/PrefabUITips");
    // A spot one unit below the hint's centre. It doesn't count as in view while the words are
    // there, and does once they are gone.
    const std::vector under{tip->Position() + Vec3(0, -1)};
    EXPECT_FALSE(ClearView().Shows(under)) << "the words would lie over an arrow there";
    tip->Destroy();
    Frames(2);
    EXPECT_TRUE(ClearView().Shows(under));
}

TEST_F(GoalsTest, RoomIsMadeOfWhatNobodyWaitsForFirst) {
    constexpr const char *kWanted = "330", *kOther = "60", *kCoin = "1960", *kClock = "2081", *kRubble = "2110";
    Living somebody;
    BaseItem::marks.Add(&somebody, MapKind::Main, [](const BaseItem& item, std::vector<std::string>& marks) {
        if (item.Info()->itemId == kWanted)
            marks.emplace_back("recycle/wanted");
    });
    struct Case {
        std::vector<std::pair<std::string, int>> things;
        std::string led;
    };
    // In the first case both kinds could merge, and the unmarked one is taken. Without it the coin
    // comes before the marked pieces. A clock is not offered: next to it the marked ones are
    // chosen, and alone it gives no arrow.
    for (const Case& c : {Case{{{kWanted, 3}, {kCoin, 1}, {kOther, 3}}, kOther}, {{{kWanted, 3}, {kCoin, 1}}, kCoin},
                          {{{kWanted, 3}, {kClock, 1}}, kWanted}, {{{kClock, 1}}, ""}}) {
        PutAlone(c.things);
        while (ItemCreateManager::Instance()->CreateItemByPosition(kRubble, {}))
            ;
        const Object* shown = ShownBy(MoreRoom::Lead).first;
        EXPECT_EQ(shown ? shown->Get<BaseItem>()->Info()->itemId : "", c.led);
    }
}

// A card says "0/1" for days, but never looks as it did yesterday.
TEST_F(GoalsTest, AWishsCardFillsWithEachStepPartAndHouse) {
    constexpr int kRock = 2132, kStatue = 30390, kShed = 31120, kStreet = 18201;
    for (int task : {kRock, kStatue, kShed, kStreet})
        TaskModel::Instance().CreateTaskInfo(task);
    Object* rock = ItemCreateManager::Instance()->CreateItemByPosition("1290", {});
    auto& town = FairytownDataCtl::Instance();
    // The town, its first area and its first part are opened by hand, so that the wish for a house
    // there can make progress.
    town.fairytownData->isopen = true;
    town.fairytownData->AddFairytownAreaInfo(1)->mapisopen = true;
    town.fairytownData->curactivityarea = town.fairytownData->curactivitypart = 1;
    EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
    // Gives the bar's value for a task after a second of frames, and checks that the number beside
    // it still reads "0/1". Progress must show in the bar alone.
    auto filled = [](int task) {
        Frames(60);
        Object& bar = Scene::Find("PrefabmainPanel/tasks")->At<Object>(ToText(task) + "/bar");
        EXPECT_EQ(bar.At<Label>("text").GetText(), "0/1");
        return bar.Get<Slider>()->Value();
    };
    for (int task : {kRock, kStatue, kShed, kStreet})
        EXPECT_EQ(filled(task), 0);
    rock->Get<FellingItem>()->ClickCaiJi();
    Clock::Shift(60);
    Frames(240);
    rock->Get<FellingItem>()->ClickPrefaItem();
    // One round of work with its harvest fills a sixteenth.
    EXPECT_FLOAT_EQ(filled(kRock), 1 / 16.f);
    auto statue = StatueModel::Instance().GetStateInfoByType("390");
    auto shed = LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId(ItemIds::cowShed);
    statue->state = StatueStateInfo::WAITOPEN;
    shed->state = LivesFarmsStateInfo::Collecting;
    // The parts make four of five equal steps and the builder is the fifth, so with all of them
    // the bar stands at 4/5 and not at the end. The statue and the shed are counted alike.
    for (int part = 1; part <= 4; ++part) {
        StatueModel::Instance().AddPart(statue);
        LivesFarmsModel::Instance().AddPart(shed);
        for (int task : {kStatue, kShed})
            EXPECT_FLOAT_EQ(filled(task), float(part) / 5) << "the builder is still missing";
    }
    town.PickUpItemPart(340);
    town.BuildPartCompete(1, 1);
    EXPECT_FLOAT_EQ(filled(kStreet), 1 / 3.f);
}

TEST_F(GoalsTest, FindLeadsToWhatATapReaches) {
    auto& board = *ItemCreateManager::Instance();
    // Several chests are laid out, so that there is another one to lead to when the chosen one is
    // covered.
    for (int i = 0; i < 3; ++i)
        ASSERT_TRUE(board.CreateItemByPosition("1730", {}));
    Frames(60);
    const std::string chest = Way::Kind(ItemInfo::Chest).cell();
    Object* bubble = Layouts::Create("FellingProgress", board.GetItemByKindType(ItemInfo::Felling));
    bubble->SetPosition(board.GetItemByLocal(chest)->Position() + Vec3(0, 0.25f));
    EXPECT_NE(Way::Kind(ItemInfo::Chest).cell(), chest) << "a tree's bubble hangs before it";
    // Moved far away, the bubble covers nothing and the first chest is chosen again. That shows it
    // was the bubble that kept the search away.
    bubble->SetPosition({50, 50});
    EXPECT_EQ(Way::Kind(ItemInfo::Chest).cell(), chest);
    Object* balloon = Object::Create("balloon");
    balloon->SetPosition(board.GetItemByLocal(chest)->Position());
    balloon->Add<Sprite>().SetLayer(Layer::feiji);
    // The balloon needs a collider, as what matters is whether a tap on the chest would hit
    // something else. Its small box sits a little above the chest's own position.
    balloon->Add<Collider>().SetBox({-0.1f, 0.15f, 0.2f, 0.2f});
    EXPECT_NE(Way::Kind(ItemInfo::Chest).cell(), chest) << "something floats before it";
}

TEST_F(GoalsTest, WhoLooksForAliceSeesTheHoleFirstAndThenWhatMakesMoreOfThem) {
    constexpr int kHelpAlice = 2140;
    // Notes where the camera is sent last, which tells where a search went.
    struct Camera : Living {
        void Goes(const EventData& event) { place = event.data.To<Vec3>(); }
        Vec3 place;
    } camera;
    EventManager::addEventListener(EventType::MOVECAMERA, {&camera, &Camera::Goes});
    auto& board = *ItemCreateManager::Instance();
    Object* hole = board.CreateItemByPosition("130", {});
    for (int i = 0; i < 3; ++i)
        board.CreateItemByPosition("120", {});
    Frames(60);
    auto isLedToIt = [&] {
        TaskDialog::Lead(*TaskModel::RowOf(kHelpAlice));
        return camera.place == hole->Position();
    };
    // The hole is shown once. After that the search goes to what can be merged into more of them,
    // also the third time.
    for (bool isHole : {true, false, false})
        EXPECT_EQ(isLedToIt(), isHole);
    // What has been seen is kept for one player. A change of player forgets it, and the hole is
    // shown first again.
    Hooks::playerChanged();
    EXPECT_TRUE(isLedToIt()) << "somebody else plays, who hasn't seen it";
}

TEST_F(GoalsTest, WhoLacksAChestIsLedToNewLandAsSoonAsItCanBeCleared) {
    constexpr int kPeekIntoAChest = 2060;
    // Takes away the chests on the land and then the shop, which would be the other place for one.
    // What is left is new land.
    for (const char* chest : {"1720", "1730", "1740"})
        ItemCreateManager::Instance()->RemoveAllItemById(chest);
    std::erase(player().openFunList, PlayInfo::Shop);
    const auto goal = [] { return TaskDialog::GoalOf(*TaskModel::RowOf(kPeekIntoAChest)); };
    EXPECT_EQ(goal(), "") << "it lies under the next clouds";
    // At level 6 the land could be opened at once and no cell is given. At level 1 the level is
    // still missing, so the search gives a place that brings it.
    player().playerLevel = 1;
    EXPECT_NE(goal(), "") << "trees bring the next level";
}

TEST_F(GoalsTest, WhoeverLooksForTheRedWorkerLearnsWhatHeDoes) {
    WeeklyTaskInfo task;
    task.taskId = 17;
    EXPECT_FALSE(weekly.Lead(task)) << "there is none";
    ItemCreateManager::Instance()->CreateItemByPosition(ItemIds::redWorker, {});
    EXPECT_TRUE(weekly.Lead(task));
    EXPECT_TRUE(DialogManager::IsOpen("redworkerTip"));
}

TEST_F(GoalsTest, WhoeverLooksForAGemChestSeesItsShelf) {
    player().openFunList.push_back(PlayInfo::Shop);
    // Uses up what the shop gives for nothing until there is none. Otherwise the page could be
    // opened for that and not for the chest.
    while (auto free = ShopModel::Instance().GetFreeInfo())  // it lies on the same page
        ShopModel::Instance().AddBuyTime(*free);
    WeeklyTaskInfo task;
    task.taskId = 2;
    EXPECT_TRUE(weekly.Lead(task));
    EXPECT_EQ(Scene::Find<DialogShop>()->currentPage, DialogShop::Others);
}

TEST_F(GoalsTest, AStorysWishThatCantBeMetAnyMoreCountsAsMet) {
    constexpr int kOpenLand = 7080, kCrackRocks = 2132;
    auto isComplete = [](int task) { return TaskModel::Instance().IsComplete({task, 0}); };
    auto& board = GlobalManager::mainMapCtl();
    EXPECT_FALSE(isComplete(kOpenLand) || isComplete(kCrackRocks)) << "some are still under clouds";
    // Opens the land that has a needRole of 0 or more and leaves the rest closed. The wish has to
    // count as met without those others.
    for (const auto& area : LandRows::mainUnLockList())
        if (area->needRole >= 0)
            player().openMapTypeList.push_back(area->mapType);
    EXPECT_TRUE(isComplete(kOpenLand));
    for (const auto& [area, tiles] : LandRows::MainMapTypeTileDic())
        for (const auto& tile : tiles)
            if (tile->itemId == "1290" && Holds(player().openMapTypeList, area)) {
                // The tile is copied before its item is taken away. The one in the table describes
                // the land itself and must stay as it is; just the copy goes onto the board.
                auto cleared = std::make_shared<MapTileInfo>(*tile);
                cleared->itemId = "";
                board.m_openDic[tile->localPos] = cleared;
            }
    EXPECT_TRUE(isComplete(kCrackRocks)) << "nobody has to buy an island for the last ones";
    // One such rock on any open cell is enough to make the wish possible again, so it no longer
    // counts as met.
    board.m_openDic.begin()->second->itemId = "1290";
    EXPECT_FALSE(isComplete(kCrackRocks)) << "there is one again";

    constexpr int kBuildBarn = 31230, kBuilt = 15;
    TaskModel& tasks = TaskModel::Instance();
    tasks.CreateTaskInfo(kBuildBarn);
    // The shed is counted first and the barn second. The check stands before each count, so in the
    // second round it shows that the shed changed nothing, and after the loop the barn has met the
    // wish.
    for (const char* farm : {"1120", "1230"}) {
        EXPECT_FALSE(tasks.IsComplete(*tasks.taskStateDic.Get(kBuildBarn))) << "a coop is no barn";
        tasks.Count(kBuilt, farm);
    }
    EXPECT_TRUE(tasks.IsComplete(*tasks.taskStateDic.Get(kBuildBarn)));
}

TEST_F(GoalsTest, TheFirstStepsEndWithOneGift) {
    // Empties the list and fills it for a player of the given level, as if the game began there.
    auto beginAt = [&](int level) {
        newbie.newbieStateInfo->m_newbieTaskList.clear();
        player().playerLevel = level;
        newbie.InitNewbieList();
    };
    beginAt(6);
    EXPECT_TRUE(newbie.taskAllComplete()) << "nobody needs them later on";
    beginAt(1);
    EXPECT_EQ(newbie.GetTotalTaskNum(), 30);
    TaskModel::Instance().CreateTaskInfo(2020);
    EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
    constexpr int kComeBack = 94025;
    // One task can't lead anywhere, as it asks for nothing but coming back. It is told apart by
    // its text.
    for (const auto& goal : newbie.InOrder())
        EXPECT_TRUE(newbie.Lead(*goal) || newbie.TextOf(*goal) == kComeBack) << newbie.TextOf(*goal);
    // Reports far more than needed for each of the types 1 to 26, which finishes the tasks on
    // closed pages too. Four can be claimed at level 1, and all thirty once level 7 has opened the
    // other pages.
    for (int type = 1; type <= 26; ++type)
        Hooks::newbieTask(type, 1000);
    EXPECT_EQ(newbie.GetRewardNum(), 4) << "the other pages are closed";
    player().playerLevel = 7;
    EXPECT_EQ(newbie.GetRewardNum(), 30);
    Ledger expected = Owned();
    for (const auto& goal : newbie.InOrder()) {
        // The big gift is not due while a task is still unclaimed, so this is asked before each
        // claim.
        EXPECT_FALSE(newbie.SetTaskCom());
        auto reward = Goals::RewardOf(*goal);
        expected[ToText(reward.itemId)] += reward.itemNum;
        newbie.Claim(*goal, {});
    }
    EXPECT_EQ(newbie.GetRewardNum(), 1) << "the gift";
    DialogManager::Open("NewbieReward");
    Frames(180);
    Press("NewbieReward/view/okBtn");
    for (auto [item, count] : {std::pair("2078", 200), {"2015", 100}, {"2075", 20}, {"1740", 2}, {"1753", 1}})
        expected[item] += count;
    // The restart comes right after the button, so the gift has to be booked before its pictures
    // arrive, and the steps must stay finished.
    Enter();
    EXPECT_EQ(Owned(), expected);
    EXPECT_TRUE(newbie.taskAllComplete());
}

// Fourteen evenings by the fire, and every one has a tale of its own.
TEST_F(GoalsTest, PussTellsAnotherTaleEveryDay) {
    std::set<std::string> told;
    for (int day = 0; day < 14; ++day) {
        Object* dialog = DialogManager::Open("DailyTaskDlg");
        Frames(10);
        told.insert(dialog->At<Label>("view/tale/said/text").GetText());
        // A tale also names two pictures, and both have to exist; the tale's text is printed if
        // one doesn't.
        for (const char* picture : {"view/tale/who", "view/tale/shadow/picture"})
            EXPECT_NE(Pictures::Find(dialog->At<Image>(picture).PictureName()), nullptr) << *told.rbegin();
        dialog->Destroy();
        // Moves the login day on by itself, without the clock, since the tale goes by that number.
        Store::SetInt("loginDay", Store::Int("loginDay") + 1);
    }
    EXPECT_EQ(told.size(), 14u);
}

// "Claim" never turns into "Find" under a finger that taps on.
TEST_F(GoalsTest, TasksStayWhereTheyAreUntilThePageIsOpenedAgain) {
    const auto& tasks = daily.dailyStateInfo->m_dailyTaskList;
    // Leaves the last task undone, so that claimed and open ones are in the list together.
    for (const auto& task : tasks)
        if (task != tasks.back())
            Hooks::dailyTask(task->taskId, task->needNum);
    auto open = [] {
        Object* dialog = DialogManager::Open("DailyTaskDlg");
        Frames(60);
        return dialog;
    };
    auto rowsOf = [](const Object* dialog) { return dialog->Find("view/panel/daily/list/content"); };
    Ref<Object> dialog = open();
    const float plate = dialog->Find("view/panel")->Size().y, size = dialog->Find("view/tale/shadow")->LocalScale().x;
    for (size_t i = 0; i + 1 < tasks.size(); ++i) {
        // Three taps on one spot with half a second between them. The first claims; if the list
        // moved up, the others would claim the next task or press its "Find", which would close
        // the dialog. Exactly one more may be claimed each time.
        auto claim = rowsOf(dialog)->ChildAt(int(i))->Find("open/claim");
        const Vec3 place = claim->Position();
        for (int taps = 0; taps < 3; ++taps) {
            Tap(place);
            Frames(30);
        }
        EXPECT_EQ(daily.ClaimedNum(), int(i) + 1);
        // The Ref turns false once its object is gone, so this catches a dialog that has closed as
        // well as one that is closing.
        ASSERT_TRUE(dialog && !dialog->Get<BaseDialog>()->Closing());
    }
    TakePicture("claimed");
    dialog->Get<BaseDialog>()->CloseAction();
    Frames(60);
    dialog = open();
    TakePicture("claimed-again");
    // Opening the page again is when the order may change. The open task has moved to the front,
    // and its row is higher than that of a claimed one.
    const auto rows = rowsOf(dialog)->Children();
    EXPECT_EQ(rows.front()->Get<TaskItem>()->Info(), tasks.back()) << "what is left comes first";
    EXPECT_GT(rows.front()->Size().y, rows.back()->Size().y);
    EXPECT_LT(dialog->Find("view/panel")->Size().y, plate) << "one sees the camp";
    // The visible part is at least as high as the rows in it, so nothing has to be scrolled to.
    EXPECT_GE(rowsOf(dialog)->Parent()->Size().y, rowsOf(dialog)->Size().y) << "but no task is hidden for that";
    auto hat = dialog->Find("view/tale/hat");
    EXPECT_FALSE(hat->Active());
    // Finishing the last task while the page is open changes the camp at once: the shadow is
    // larger than at the start and the hat can be seen.
    Hooks::dailyTask(tasks.back()->taskId, tasks.back()->needNum);
    Frames(120);
    EXPECT_GT(dialog->Find("view/tale/shadow")->LocalScale().x, size);
    EXPECT_TRUE(hat->Active()) << "his listener wears it";
}

TEST_F(GoalsTest, EveryTaleHasRoomInEveryLanguage) {
    Object* dialog = DialogManager::Open("DailyTaskDlg");
    // The two kinds of text alternate: even numbers from 151242 are told, and odd ones from 151243
    // are the truth behind them. Steps of 2 up to 151280 so give 19 texts for each label.
    for (auto [path, first] : {std::pair("view/tale/said/text", 151242), {"view/tale/truth/text", 151243}}) {
        auto label = dialog->Find(path)->Get<Label>();
        for (const char* language : {"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"}) {
            GameData::Instance().currentLanguage = language;
            Glyphs::SetLanguage(language);
            for (int text = first; text < 151280; text += 2) {
                label->SetText(Texts::Of(text));
                Vec2 size = label->TextSize(), room = label->Owner().Size();
                // The label may shrink a text to make it fit, but not below 17. Its size may
                // exceed the room by one unit for rounding.
                EXPECT_TRUE(label->ShownSize() >= 17 && size.x <= room.x + 1 && size.y <= room.y + 1) << language << ": " << label->GetText();
            }
        }
    }
    Glyphs::SetLanguage("en");
}

// On the card beside the map, and in the dialog with the reason for it
TEST_F(GoalsTest, PagesAreGoneToAndThingsAreLookedFor) {
    struct Card { int task, button, reason; };
    for (auto [task, button, reason] : {Card{18010, 66, 0}, {2060, 70, 91261}, {18203, 70, 18503}}) {
        TaskModel::Instance().CreateTaskInfo(task);
        auto dialog = DialogManager::Open<TaskDialog>("taskdialog");
        dialog->UpdateTaskInfo(task);
        auto shows = [&](const char* path) { return dialog->At<Label>(path).GetText(); };
        EXPECT_EQ(shows("view/xunzhao/row/text"), Texts::Of(button)) << task;
        // Zero means that the card has no reason to check; the button's text is compared in every
        // case.
        if (reason) {
            EXPECT_EQ(shows("view/wish/text"), Texts::Of(reason)) << task;
        }
        dialog->Owner().Destroy();
        Frames(2);
    }
}

TEST_F(GoalsTest, EveryWishHasRoomInEveryLanguage) {
    auto canvas = Scene::Find("Canvas");
    struct Place { const char *layout, *path; };
    // The same wish is shown in places of different sizes, so each layout is made on its own and
    // filled with all the texts that can come there.
    for (auto [layout, path] : {Place{"taskItem", "text"}, {"taskdialog", "view/descTf"}, {"taskdialog", "view/wish/text"}}) {
        Object* widget = Layouts::Create(layout, canvas);
        auto label = widget->Find(path)->Get<Label>();
        for (const char* language : {"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"}) {
            GameData::Instance().currentLanguage = language;
            Glyphs::SetLanguage(language);
            auto fits = [&](const std::string& text) {
                label->SetText(Texts::WithSprites(ToInt(text)));
                Vec2 size = label->TextSize(), room = label->Owner().Size();
                EXPECT_TRUE(label->ShownSize() >= 16 && size.x <= room.x + 1 && size.y <= room.y + 1)
                    << layout << " " << language << ": " << label->GetText();
            };
            // The dialog's wish line takes its texts from the story, and there just those lines
            // whose apperaType is "2". The other two places show the names of the tasks. void()
            // merely gives the skipped lines a branch.
            if (std::string(path) == "view/wish/text")
                for (const auto& line : StoryRows::listStory())
                    line->apperaType == "2" ? fits(line->story) : void();
            else
                for (const auto& [id, task] : TaskRows::taskDic())
                    fits(task->namestr);
        }
        widget->Destroy();
        Frames(1);
    }
    Glyphs::SetLanguage("en");
}
