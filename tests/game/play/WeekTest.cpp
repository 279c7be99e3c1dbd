/*
 * Plays seven days through the game's own windows and keeps a ledger of what should have come and
 * gone. SetUp takes a first count with Everything. After that the helpers note in the book what an
 * action is to pay or cost, and Astray counts anew and names the differences. What a helper does
 * without noting it, or notes without its happening, shows up at the next Astray, so that has to
 * be asked often enough to tell which step went wrong.
 */
#include <algorithm>
#include <set>

#include "MapTest.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/core/CommondInfo.h"
#include "game/core/Hooks.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/PlayerRows.h"
#include "game/core/rows/StoryRows.h"
#include "game/events/signin/SignInEvent.h"
#include "game/land/GridManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/people/OrderDialog.h"
#include "game/life/people/OrderItem.h"
#include "game/life/people/OrderLesson.h"
#include "game/life/people/Orders.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/life/tasks/TaskItem.h"
#include "game/life/tasks/WeeklyTaskModel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/story/BaseStoryDialog.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PayButton.h"

namespace {
// Somebody with two friends who plays for a while every day. Whatever is promised, paid or spent goes into a book, and
// the book must agree with what is there.
class WeekTest : public MapTest {
protected:
    // The book is opened last, after Enter and Answer, so that what the start brings by itself is
    // part of the first count.
    void SetUp() override {
        CommondInfo::activityDic.Clear();  // no event of an earlier test's calendar puts its things on the map
        MapTest::SetUp();
        Scene::Find<GridManager>()->OpenMapByType(2);
        for (const char* id : {"10", "20"})
            ItemCreateManager::Instance()->CreateItemByIdLocal(id, GlobalManager::mainMapCtl().GetDropTitle({0, 0})->localPos);
        player().playerLevel = 8;
        player().roleLevel = 2;
        player().tiLi = 5000;  // so much that none comes back by itself
        player().zuanShi = 2000;
        player().openFunList = {PlayInfo::Orders, PlayInfo::Tasks};
        player().isOpenCollectTips = 0;
        player().storyList.push_back(190);  // which brings the gifts of the first days
        GameData::Instance().playInfo.Save();
        TaskModel::Instance().CreateTaskInfo(2080);
        Enter();
        Frames(90);
        Answer();
        // Called for what it puts into told. Stories told by now are already in the count below,
        // and without this the first Astray would note their rewards a second time.
        NotePaidStories();
        book = Everything();
        // Answer and NotePaidStories have counted tasks of the start, which are not part of the
        // week.
        done = 0;
    }
    static Ledger Everything() {
        // Things in the bag and in the zoo get a prefix of their own, so an item that moves from
        // the map to the bag shows as one missing and one too many.
        Ledger all = Owned();
        all["1955"] = player().nengLiang;
        all["2077"] = player().curExp;
        // What the passed levels took is added back, so experience only grows in the book. At
        // level 10 with 30 points it is the needs of levels 8 and 9 plus 30. The 8 must be the
        // level that SetUp gives.
        for (int level = 8; level < player().playerLevel; ++level)
            all["2077"] += PlayerRows::GetLevelUpInfo(level)->needExp;
        for (const auto& [cell, tile] : GlobalManager::mainMapCtl().m_openDic)
            if (!tile->itemId.empty())
                ++all[tile->itemId];
        for (const auto& [id, count] : GameData::Instance().bagDic)
            all["bag " + id] += count;
        for (const std::string& id : RoleData::Instance().mainSceneItems)
            ++all["zoo " + id];
        std::erase_if(all, [](const auto& entry) { return entry.second == 0; });
        return all;
    }
    // What there is too much or too little of.
    std::string Astray() {
        // Stories may have paid since the last look, so they are noted before the count is
        // compared.
        NotePaidStories();
        std::string text;
        // What is left after the subtraction is the difference: "1720: 2" means two more than
        // noted, and a negative number means that something is missing, even if the count has no
        // such id at all.
        Ledger all = Everything();
        for (const auto& [id, count] : book)
            all[id] -= count;
        for (const auto& [id, count] : all)
            if (count != 0)
                text += id + ": " + ToText(count) + " ";
        return text;
    }
    void Note(const std::string& id, int count) {
        if ((book[id] += count) == 0)
            book.erase(id);
    }
    void Note(const ItemReawrdInfo& reward) { Note(ToText(reward.itemId), reward.itemNum); }

    // What comes by itself: stories, new levels, tasks that are done.
    void Answer() {
        // Ends after two quiet rounds in a row, with 60 frames after each, because one window can
        // bring the next a little later. Whatever is answered sets the count back to 0.
        for (int quiet = 0; quiet < 2; Frames(60)) {
            auto canvas = Scene::Find("Canvas");
            auto story = Scene::Find<BaseStoryDialog>();
            auto task = canvas->Find("TaskCompDlg") ? canvas->Find("TaskCompDlg") : canvas->Find("OpenRoleDialog");
            auto level = canvas->Find("LevelDialog");
            ++quiet;
            if (story)
                story->OnClickStep();
            else if (task)
                Claim(*task);
            else if (level) {
                // The rewards and their numbers are two lists side by side, where number i belongs
                // to reward i.
                const LevelInfo& row = *PlayerRows::GetLevelUpInfo(player().playerLevel);
                for (size_t i = 0; i < row.rewardList.size(); ++i)
                    Note(row.rewardList[i], ToInt(row.rewardNumList[i]));
                level->Send("ClickBtnEvent");
            } else {
                // The children are copied, as closing a dialog may change the list that is being
                // walked. These dialogs pay nothing that is noted.
                for (Object* part : std::vector(canvas->Children()))
                    if (auto dialog = part->Get<BaseDialog>(); dialog && !dialog->Closing())
                        dialog->CickBtnCloseEvent();
                // Skips the reset below, so this round stays quiet. The 60 frames still run, since
                // they are the loop's own step.
                continue;
            }
            quiet = 0;
        }
    }
    // Who has woken a friend, told their name or chosen a face before a story asks for it, or for what leads to the friend, is paid when it
    // has been told.
    void NotePaidStories() {
        // Tasks of these kinds can be done before their story asks for them. The others are noted
        // by Claim, and counting them here as well would note them twice.
        static constexpr int kOnceForAll[] = {TaskInfo::Make, TaskInfo::MeetFriend, 25, 26};
        for (const auto& line : StoryRows::listStory()) {
            // The insert comes last on purpose: a story that isn't told yet must not be marked, or
            // its rewards would never be noted. Once marked it is passed over.
            if (line->sortId != 1 || !Holds(player().storyList, line->id) || !told.insert(line->id).second)
                continue;
            for (const std::string& id : Split(line->taskIds, ',')) {
                const Rec<TaskInfo> task = TaskModel::RowOf(ToInt(id));
                if (!task || !Holds(kOnceForAll, task->taskType) || !TaskModel::Instance().IsComplete({task->taskId}))
                    continue;
                for (const ItemReawrdInfo& reward : TaskModel::RewardsOf(task->taskId))
                    Note(reward);
                ++done;
            }
        }
    }
    static std::set<int> LiveTasks() {
        std::set<int> tasks;
        for (const auto& [taskId, state] : TaskModel::Instance().taskStateDic)
            tasks.insert(taskId);
        return tasks;
    }
    // Finds out what was claimed by comparing the live tasks before and after the click. If 5 and
    // 6 were live and now 6 and 7 are, 5 has been paid, and 7, which has just begun, counts for
    // nothing.
    void Claim(Object& dialog) {
        std::set<int> before = LiveTasks();
        dialog.Send("ClickBtnEvent");
        for (int taskId : LiveTasks())
            before.erase(taskId);
        for (int taskId : before)
            for (const ItemReawrdInfo& reward : TaskModel::RewardsOf(taskId))
                Note(reward);
        done += int(before.size());
    }

    // Does what the story asks for today.
    static void WorkOnStory() {
        for (const auto& [taskId, state] : TaskModel::Instance().taskStateDic) {
            Rec<TaskInfo> row = TaskModel::RowOf(taskId);
            // One call for each step that is still open: a task at 2 of 5 gets three.
            for (int i = state->completeTime; i < row->jindu; ++i)
                Hooks::mainTask(row->taskType, Listed(row->canshu)[0]);
        }
    }

    // Takes one order from its card to the eaten meal: buy what is missing, cook, let the time
    // pass, serve, eat. The book is compared after the cooking, the serving and the eating, so a
    // wrong number points to its step.
    void Serve(const std::string& roleId) {
        Rec<OrderInfo> order = GameData::Instance().GetOrderByRoleId(roleId);
        ASSERT_TRUE(order) << roleId;
        Object* window = DialogManager::Call("OpenOrderDlg", roleId);
        Frames(40);
        // Looks for the card at each call, so that a window which has made its cards anew in
        // between gives the present one.
        auto card = [&] {
            auto cards = window->AllDown<OrderItem>();
            return *std::ranges::find_if(cards, [&](OrderItem* card) { return card->Order() == order; });
        };
        if (order->state == OrderInfo::materialNotEnough) {
            // Noted before the purchase, since afterwards nothing is missing. Four missing pieces
            // add 4 to the bag and take 12 of 2075.
            for (size_t i = 0; i < order->materialList.size(); ++i) {
                Note("bag " + order->materialList[i], Orders::Missing(*order, i));
                Note("2075", -3 * Orders::Missing(*order, i));
            }
            OrderLesson::GoTo(OrderLesson::Over);  // in it nobody pays
            card()->OnClickZhiZuoBtn();
            Frames(40);
            Scene::Find("BuyDialog/view/ways/buyBtn")->Get<PayButton>()->ClickPay();
            Frames(40);
        }
        // The whole need is taken, bought pieces included: with 1 in the bag and 5 needed, 4 came
        // in above and 5 go now.
        for (size_t i = 0; i < order->materialList.size(); ++i)
            Note("bag " + order->materialList[i], -ToInt(order->materialNumList[i]));
        card()->OnClickZhiZuoBtn();
        window->Get<BaseDialog>()->CloseAction();
        EXPECT_EQ(Astray(), "") << order->iconId << " is on the fire";

        Clock::Shift(order->leftTime);
        Enter();  // nobody waits for it
        Frames(90);
        // Fetched again, as Enter may have put another record in the place of the one held so far.
        order = GameData::Instance().GetOrderByRoleId(roleId);
        ItemCreateManager::Instance()->GetItemByItemId(roleId)->Send("ClickPrefaItem");
        Note(order->iconId, 1);
        EXPECT_EQ(Astray(), "") << order->iconId << " is served";
        ItemCreateManager::Instance()->GetItemByItemId(order->iconId)->Send("ClickPrefaItem");
        Frames(2);
        // The friend's click laid the meal on the map as an item, and the click on the meal takes
        // it away again and pays the order.
        Note(order->iconId, -1);
        for (size_t i = 0; i < order->rewardList.size(); ++i)
            Note(order->rewardList[i], ToInt(order->rewardNumList[i]));
        if (!order->yuandiId.empty())
            Note(order->yuandiId, 1);
        EXPECT_EQ(Astray(), "") << order->iconId << " is eaten";
    }

    // Takes up the coins and orbs that lie about.
    void TidyUp() {
        // An item that is picked up turns into what its drop row lists, so the book loses one item
        // and gains those. Its info is read before the click that removes it.
        for (Object* item : ItemCreateManager::Instance()->GetItemListByKindType(ItemInfo::Pickup)) {
            Rec<ItemInfo> info = item->Get<BaseItem>()->Info();
            Note(info->itemId, -1);
            for (const auto& [id, count] : DropRows::GetDropItemList(info->dropId))
                Note(id, count);
            item->Send("ClickPrefaItem");
        }
        Frames(2);
    }

    void DoTheDaysTasks(bool andTheWeeks) {
        auto& daily = DailyTaskModel::Instance();
        auto& weekly = WeeklyTaskModel::Instance();
        // A single report of the full number finishes a task. The lists are copied, so that the
        // loop doesn't depend on what the hooks do to them.
        for (const auto& task : std::vector(daily.dailyStateInfo->m_dailyTaskList))
            Hooks::dailyTask(task->taskId, task->needNum);
        for (const auto& task : std::vector(weekly.weeklyStateInfo->m_weeklyTaskList))
            if (andTheWeeks)
                Hooks::weeklyTask(task->taskId, task->needNum);
        Object* window = DialogManager::Open("DailyTaskDlg");
        Frames(40);
        auto claimAll = [&](const char* list) {
            for (Object* row : std::vector(window->Find(list)->Children())) {
                auto item = row->Get<TaskItem>();
                // Each row is clicked, but only one that is done is noted. If a click on another
                // paid something, Astray would show it.
                if (item->Info()->isReward == Goal::Done)
                    Note(Goals::RewardOf(*item->Info()));
                item->ClickComplete();
            }
        };
        claimAll("view/panel/daily/list/content");
        // The index names both the reward and the button, so it is read once, before the tap can
        // move it on.
        int chest = daily.CurrentChest();
        Note(daily.dailyStateInfo->dailyRewards[size_t(chest)], 1);
        Tap(window->Find("view/panel/daily/gifts/list/content/" + ToText(chest) + "/free")->Position());
        if (andTheWeeks) {
            const WeeklyStateInfo& week = *weekly.weeklyStateInfo;
            // The week's gifts are noted without a tap of their own: claiming the weekly tasks is
            // expected to bring them.
            for (int gift = 0; gift < WeeklyStateInfo::gifts; ++gift)
                Note(week.weeklyRewards[size_t(gift)], week.weeklyRewardNum[size_t(gift)]);
            Tap(window->Find("view/panel/tabs/tab1")->Position());
            Frames(40);
            claimAll("view/panel/weekly/list/content");
        }
        EXPECT_EQ(Astray(), "");
        window->Get<BaseDialog>()->CloseAction();
        Frames(40);
    }

    Ledger book;
    std::set<int> told;  // stories
    int done = 0;        // their tasks
};
}

TEST_F(WeekTest, SevenDaysInARowAndEveryCoinIsAccountedFor) {
    SignInEvent& gifts = SignInEvent::Instance();
    for (int day = 0; day < 7; ++day) {
        SCOPED_TRACE("day " + ToText(day));
        Answer();
        EXPECT_EQ(Astray(), "") << "in the morning";
        ASSERT_TRUE(gifts.Claim(day));
        // The last day's gift is the costume, which no ledger counts. It is looked for at the end
        // instead.
        if (day < SignInEvent::kLast)
            Note(SignInEvent::RewardOf(day));
        // A failed ASSERT leaves only the function it stands in, so without this wrapper the day
        // would go on after a failed Serve.
        for (const char* roleId : {"10", "20"})
            ASSERT_NO_FATAL_FAILURE(Serve(roleId));
        WorkOnStory();
        Frames(120);
        Answer();
        DoTheDaysTasks(day == 5);
        Answer();
        TidyUp();
        EXPECT_EQ(Astray(), "") << "in the evening";
        Enter();
        EXPECT_EQ(Astray(), "") << "after a kill";
        if (day == 3)
            Clock::Shift(-3600);  // the device's clock is put right
        // To the next change of day and twelve hours on, which is well inside the new day. It is
        // asked after the clock was put back, so that hour is made up for and no day is left out
        // or played twice.
        Clock::Shift(CommonUtils::GetDayFreshLeft() + 12 * 3600);
        Enter();
        Frames(90);
    }
    EXPECT_TRUE(player().HasDressId(SignInEvent::kCostume));
    // Keeps the week from passing when the story asked for next to nothing and there was little to
    // account for.
    EXPECT_GE(done, 12);
}
