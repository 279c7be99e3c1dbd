// An island's people and what they want: the two traders, the main tasks, the statue and the bag.

#include "IslandVisit.h"
#include "engine/draw/Label.h"
#include "game/island/LandNpcItem.h"

namespace {

// The helpers work on whatever island the test has entered. None of them checks that a task is
// done or paid; that is left to the test, which can then end the game between two steps.
class LandPeopleTest : public IslandVisit {
protected:
    // Reads the story that is told to its end.
    void Listen() {
        // Twelve taps are the limit, so a story that never closes fails the expectation below
        // instead of hanging the test. The 40 frames before each tap let the dialog appear or move
        // on.
        for (int tap = 0; tap < 12; ++tap) {
            Frames(40);
            if (Object* story = Scene::Find("StroyDialogNew"))
                story->Send("OnClickStep");
        }
        EXPECT_FALSE(Scene::Find("StroyDialogNew"));
    }
    // Puts on the board what a trader wants.
    void Bring(int trader) {
        // The needs are looked up through the task the trader has at this moment. Call this before
        // the trade, since a paid trader moves on to another task.
        for (const auto& need : data.GetLandExchangTaskInfo(data.Island()->TaskOf(trader)->taskid)->GetNeedItems())
            Make(ToText(need.itemId), need.itemNum);
    }
    // Does what a task asks for.
    void Do(const LandMainTaskState& task) {
        if (task.taskType == LandMainTaskState::Trade) {
            // Done() is asked before each exchange, so a task that is complete already gets no
            // further one.
            while (!task.Done())
                data.UpdateMainTaskNpcExchange();
        } else if (task.taskType == LandMainTaskState::Repair) {
            // Those that lie there already go first, so the click reaches the piece made here.
            Board().RemoveAllItemById("5673");
            Make("5673")->Send("ClickAddBtnEvent");
        } else {
            Make(ToText(task.taskItemId));
        }
    }
};

}

TEST_F(LandPeopleTest, ATraderPaysOnceAndThenWantsSomethingElse) {
    Arrive(LandActivityInfo::Costumes);
    Make("5663");
    auto task = data.Island()->npconetask;
    ASSERT_TRUE(task && task->taskid);
    EXPECT_EQ(task->sortindex, 1);
    auto row = data.GetLandExchangTaskInfo(task->taskid);
    // Arriving may have left some of the wanted things on the board. Without this the first
    // StartExchange() could find them, and the check for an empty dropList would prove nothing.
    for (const auto& need : row->GetNeedItems())
        Board().RemoveAllItemById(ToText(need.itemId));
    LandNpcItem::Find(1)->StartExchange();
    EXPECT_TRUE(task->dropList.empty()) << "nothing for nothing";
    Bring(1);
    Frames(60);
    TakePicture("trader");
    ASSERT_TRUE(Scene::Find("LandNpcExchangPanel")) << "it opens by itself when all is there";
    TakePicture("trade");
    // Both sums come from the row of the first task. If it wants 2 of one thing and 1 of another,
    // given is 3 and the board must hold 3 items less after the trade.
    int items = Board().Count(), given = 0, gives = 0;
    for (const auto& need : row->GetNeedItems())
        given += need.itemNum;
    for (const auto& reward : row->GetRewardItems())
        gives += reward.itemNum;
    // The second click must neither take the goods again nor pay twice; the exact counts below
    // would show either.
    Scene::Find("LandNpcExchangPanel")->Send("ClickExchangeBtn");
    Scene::Find("LandNpcExchangPanel")->Send("ClickExchangeBtn");
    // The game ends while the things fly.
    Enter();
    EXPECT_EQ(Board().Count(), items - given);
    // The pay waits in dropList with one entry for each piece, hence its size is compared with the
    // sum of the numbers and not with the count of reward kinds.
    EXPECT_EQ(int(data.Island()->npconetask->dropList.size()), gives);
    // This tap moves the pay to the board. The trader's index goes from 1 to 2 only now, not when
    // the goods were handed over.
    LandNpcItem::Find(1)->Owner().Send("ClickPrefaItem");
    EXPECT_EQ(Board().Count(), items - given + gives);
    EXPECT_EQ(data.Island()->npconetask->sortindex, 2);
    EXPECT_TRUE(data.Island()->npconetask->dropList.empty());
}

TEST_F(LandPeopleTest, WhatFindsNoRoomWaitsWithTheTrader) {
    Arrive(LandActivityInfo::Costumes);
    Make("5664");
    auto task = data.Island()->npctwotask;
    task->dropList = {"2071", "2071", "2071"};
    while (Map().hasIdleTile())
        Board().CreateItemByPosition("5676", {});
    // One cell becomes free for three waiting things. One is laid down, two stay in the list, and
    // the trader must keep the same wish until the list is empty.
    Board().GetItemByItemId("5676")->Send("DestroyItem");
    int wish = task->sortindex;
    LandNpcItem::Find(2)->ClickTips();
    EXPECT_EQ(task->dropList.size(), 2u);
    EXPECT_EQ(task->sortindex, wish);
    Enter();
    Board().RemoveAllItemById("5676");
    LandNpcItem::Find(2)->ClickTips();
    EXPECT_TRUE(data.Island()->npctwotask->dropList.empty());
    EXPECT_EQ(data.Island()->npctwotask->sortindex, wish + 1);
}

// Each task is done, paid and followed by its story; the game ends between all of these steps.
TEST_F(LandPeopleTest, MainTasksLeadToTheGiftForAllOfThem) {
    for (int kind : {LandActivityInfo::Costumes, LandActivityInfo::Wide}) {
        Arrive(kind);
        if (kind == LandActivityInfo::Wide)
            Make("5665");
        int all = int(data.GetCurLandMainTaskInfos().size()), stamina = data.isolaStateInfo->tiLiNum, gems = 0;
        ASSERT_GE(all, 8);
        for (int done = 0; done < all; ++done) {
            // The list is read anew in each round, because the front task of the round before has
            // been finished and paid by then.
            auto tasks = data.Island()->mainTaskIds;
            ASSERT_FALSE(tasks.empty()) << "after " << done << " of " << all;
            Do(*tasks.front());
            Frames(60);
            if (done == 1)
                TakePicture("task" + ToText(kind));
            Enter();
            Frames(60);
            Object* dialog = Scene::Find("LandTaskComplete");
            ASSERT_TRUE(dialog);
            // Gems are measured around both clicks, so a double payment would be seen in the sum,
            // and a double count in completetasknum.
            int before = GameData::Instance().playInfo->zuanShi;
            dialog->Send("ClickBtnEvent");
            dialog->Send("ClickBtnEvent");
            gems += GameData::Instance().playInfo->zuanShi - before;
            EXPECT_EQ(data.Island()->completetasknum, done + 1);
            Enter();
            Listen();
        }
        EXPECT_GT(gems, 10);
        EXPECT_GT(data.isolaStateInfo->tiLiNum, stamina);
        EXPECT_EQ(data.Island()->freeCompleteState, 1);
        Scene::Find("landtasknode")->Send("ClickCompleteItem");
        Frames(60);
        TakePicture("gift" + ToText(kind));
        // Closing twice must give the 350 gold once. The state goes from 1, ready to be taken, to
        // 2.
        int gold = GameData::Instance().playInfo->gold;
        Scene::Find("LandMainTaskReward")->Send("ClickCloseEvent");
        Scene::Find("LandMainTaskReward")->Send("ClickCloseEvent");
        EXPECT_EQ(GameData::Instance().playInfo->gold, gold + 350);
        EXPECT_EQ(data.Island()->freeCompleteState, 2);
    }
}

TEST_F(LandPeopleTest, WhatIsThereAlreadyCountsForATask) {
    Arrive(LandActivityInfo::Wide);
    // With no task left, the thing is made first and the task is handed out after it. The new task
    // has to look at the board and be done at once.
    data.Island()->mainTaskIds.clear();
    Make("5603");
    auto given = data.UpdateMainTaskInfo(0);
    ASSERT_EQ(given.size(), 1u);
    EXPECT_TRUE(given[0]->Done());
}

TEST_F(LandPeopleTest, EightPiecesMakeAStatueOnce) {
    Arrive(LandActivityInfo::Stars);
    Object* piece = Make("5660");
    piece->Send("ClickPrefaItem");
    EXPECT_EQ(Board().GetItemNumById("5660"), 1) << "there is no statue yet";
    Make("5661");
    // Nine pieces are offered to a statue with eight places, so the last tap must leave the number
    // at 8. The game is restarted after the third, sixth and ninth.
    for (int pieces = 1; pieces <= 9; ++pieces) {
        Board().GetItemByItemId("5660")->Send("ClickPrefaItem");
        EXPECT_EQ(data.Island()->headPieceNum, std::min(pieces, 8));
        if (pieces == 4) {
            Frames(90);
            TakePicture("statue");
        }
        if (pieces % 3 == 0)
            Enter();
        Make("5660");
    }
    EXPECT_EQ(data.isolaStateInfo->statueRewardIdList, std::vector{701});
}

TEST_F(LandPeopleTest, TheBagShowsWhatIsInIt) {
    Arrive(LandActivityInfo::Wide);
    // Written straight into the island's bag and saved, so that after the restart the 3 on the
    // button can only come from the stored state.
    data.Island()->AddItemToBagInfo(5631, 3);
    data.SaveIsolaStateInfo();
    Enter();
    Object* bag = Scene::Find("LandBagBtn");
    ASSERT_TRUE(bag);
    bag->Send("ClickBtnEvent");
    Frames(5);
    TakePicture("bag");
    EXPECT_EQ(bag->Find("text")->Get<Label>()->GetText(), "3");
    EXPECT_TRUE(bag->Find("bagtips"));
    bag->Send("ClickBtnEvent");
    Frames(2);
    EXPECT_FALSE(bag->Find("bagtips"));
}
