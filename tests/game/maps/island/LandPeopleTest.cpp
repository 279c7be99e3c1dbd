// An island's people and what they want: the two traders, the main tasks, the statue and the bag.

#include "IslandVisit.h"
#include "engine/core/Clock.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/widgets/Button.h"
#include "game/board/ItemSprite.h"
#include "game/core/BuildModel.h"
#include "game/core/Deliveries.h"
#include "game/core/EventManager.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/FeiJIItem.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IslandSources.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/maps/island/LandNpcItem.h"
#include "game/shop/goods/ShopModel.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Rewards.h"

namespace {

// The tests here put people and goods on an island's board, let frames pass, send the taps a
// player would make, and then compare the board with the island's saved state. Bring serves a
// trader, Do fulfils a main task, Listen taps through the story that follows, and HaveNothing
// clears the board of goods that would serve somebody too early. Many tests call Enter halfway to
// play the game being ended and begun again. Objects and records are looked up anew after that,
// because those from before belong to the board that was left.
class LandPeopleTest : public IslandVisit {
protected:
    // Reads the story that is told to its end.
    void Listen() {
        // The dialog is looked up again before each tap, because the tap before may have closed
        // it. The 40 frames come first so that a story about to open is not missed. Twelve rounds
        // are the limit, so a longer story fails the check below.
        for (int tap = 0; tap < 12; ++tap) {
            Frames(40);
            if (auto story = Scene::Find("StroyDialogNew"))
                story->Send("OnClickStep");
        }
        EXPECT_FALSE(Scene::Find("StroyDialogNew"));
    }
    // Nobody has what traders want, who would say so at once.
    void HaveNothing() {
        // This takes away a whole item type and not single ids, so the caller needn't know what
        // the trader's present task asks for.
        Board().removeItemByType("2001");
        Frames(2);
    }
    // Puts on the board what a trader wants.
    void Bring(int trader) {
        // The trader must already have a task, so its person has to be made before this is called.
        // The full amount is added whatever lies there already, which is why tests that count
        // clear the wanted ids first.
        for (const auto& need : IslandTasks::GetLandExchangTaskInfo(data.Island()->TaskOf(trader)->taskid)->GetNeedItems())
            Make(ToText(need.itemId), need.itemNum);
        EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);  // as after a merge
    }
    // What lies there, and what comes out of that whatever chance says. Who asks again and again is served by trees, which grow
    // back. And each present opens one day.
    static void HasForSureWhatIsWanted(const std::map<std::string, int>& lies) {
        // A copy is filled up while lies is walked, so what drops out is not opened in its turn:
        // one step of drops counts and no more. Two items with a fixed drop of 3 add 2 * 3 = 6.
        std::map<std::string, int> sure = lies;
        for (const auto& [id, count] : lies) {
            auto item = ItemRows::GetItemInfoById(id);
            if (item && (item->itemType == "2017" || item->itemType == "2018")) {
                EXPECT_TRUE(ItemRows::GetChangeInfo(id)) << id << " stays as it is";
            }
            auto drop = item ? DropRows::GetDropInfo(item->dropId) : nullptr;
            for (const auto& fixed : Rewards::Read(drop ? drop->fixedDrop : ""))
                sure[ToText(fixed.itemId)] += count * fixed.itemNum;
        }
        for (const auto& person : IsolaExcelData::exchangNpcInfos.Rows()) {
            auto needs = person->GetNeedItems(), counts = person->GetNeeNums();
            // The first two conditions don't change with i; they skip people who aren't on this
            // island and those of type 6. The stock is shared, because the subtraction stays in
            // sure: with 5 there and two people wanting 3 each, the first leaves 2 and the second
            // -1, which fails. A thing that is nowhere starts at 0.
            for (size_t i = 0; lies.contains(ToText(person->itemId)) && person->type != 6 && i < needs.size(); ++i)
                EXPECT_GE(sure[needs[i]] -= ToInt(counts[i]), 0) << person->itemId << " wants " << needs[i];
        }
    }
    // Does what a task asks for.
    void Do(const LandMainTaskState& task) {
        // The task must be the very record the island holds and not a copy, since the loop ends
        // when the exchange calls have raised that record to done.
        if (task.taskType == LandMainTaskState::Trade) {
            while (!task.Done())
                IslandTasks::UpdateMainTaskNpcExchange();
        } else if (task.taskType == LandMainTaskState::Repair) {
            // Older ones go first, so the one that is clicked is the one just made.
            Board().RemoveAllItemById("5673");
            Make("5673")->Send("ClickAddBtnEvent");
        } else {
            // For the other kinds the thing merely has to appear on the board, and one call of
            // Make must be enough to finish the task.
            Make(ToText(task.taskItemId));
        }
    }
};

}

// Follows one trade through its two halves: the goods leave the board at once, while the payment
// waits in dropList until the trader is tapped. The next wish comes after the payment has been
// handed out.
TEST_F(LandPeopleTest, ATraderPaysOnceAndThenWantsSomethingElse) {
    Arrive(LandActivityInfo::Costumes);
    Make("5663");
    auto task = data.Island()->npconetask;
    ASSERT_TRUE(task && task->taskid);
    EXPECT_EQ(task->sortindex, 1);
    auto row = IslandTasks::GetLandExchangTaskInfo(task->taskid);
    // Arriving may have left some of the wanted things on the board, and the refusal below needs
    // there to be none.
    for (const auto& need : row->GetNeedItems())
        Board().RemoveAllItemById(ToText(need.itemId));
    LandNpcItem::Find(1)->StartExchange();
    EXPECT_TRUE(task->dropList.empty()) << "nothing for nothing";
    Bring(1);
    Frames(60);
    TakePicture("trader");
    ASSERT_TRUE(Scene::Find("LandNpcExchangPanel")) << "it opens by itself when all is there";
    TakePicture("trade");
    // Counted after Bring and before the first click, so the difference is the trade alone. The
    // sums run over pieces and not rows: needs of 3 and 2 make given 5.
    int items = Board().Count(), given = 0, gives = 0;
    for (const auto& need : row->GetNeedItems())
        given += need.itemNum;
    for (const auto& reward : row->GetRewardItems())
        gives += reward.itemNum;
    Scene::Find("LandNpcExchangPanel")->Send("ClickExchangeBtn");
    // A second tap on the same button must not trade again; otherwise more goods would be gone or
    // the payment would stand in dropList twice.
    Scene::Find("LandNpcExchangPanel")->Send("ClickExchangeBtn");
    // The game ends while the things fly.
    Enter();
    // The goods are gone and nothing has been paid out yet. The payment has outlived the restart,
    // with one entry in dropList for each piece, so a reward of 2 makes two entries.
    EXPECT_EQ(Board().Count(), items - given);
    EXPECT_EQ(int(data.Island()->npconetask->dropList.size()), gives);
    LandNpcItem::Find(1)->Owner().Send("ClickPrefaItem");
    EXPECT_EQ(Board().Count(), items - given + gives);
    EXPECT_EQ(data.Island()->npconetask->sortindex, 2);
    EXPECT_TRUE(data.Island()->npconetask->dropList.empty());
}

// Two of the wanted things are put where a trader must not reach them, one on a locked tile and
// one on a building site. They must neither count nor be taken, even when enough free ones lie
// beside them.
TEST_F(LandPeopleTest, ATraderNeitherCountsNorTakesWhatIsLockedOrStillToBeBuilt) {
    Arrive(LandActivityInfo::Costumes);
    Make("5663");
    const auto wish = IslandTasks::GetLandExchangTaskInfo(data.Island()->npconetask->taskid)->GetNeedItems();
    const std::string wanted = ToText(wish.front().itemId);
    for (const auto& need : wish)
        Board().RemoveAllItemById(ToText(need.itemId));
    const auto put = [&] { return Make(wanted)->Get<BaseItem>()->Tile(); };
    // The tiles are kept and not the objects, so they can still be asked after the trade what lies
    // on them.
    const Rec<MapTileInfo> locked = put(), site = put();
    locked->limit = true;
    Board().Sites().CreateBuildInfo(*ItemRows::GetItemInfoById(wanted), site->localPos);
    EXPECT_EQ(IslandCells::HowMany(wanted), 0);
    Bring(1);
    // Exactly the amount just brought: with a wish for 3 there are now 5 on the board, but 3 that
    // count.
    EXPECT_EQ(IslandCells::HowMany(wanted), wish.front().itemNum);
    ASSERT_TRUE(IslandTasks::UpdateNpcTaskByType(1));
    LandNpcItem::Find(1)->StartExchange();
    EXPECT_FALSE(data.Island()->npconetask->dropList.empty());
    // The count is back at 0 while both tiles still hold their item, so the trader took just the
    // free ones.
    EXPECT_EQ(IslandCells::HowMany(wanted), 0);
    EXPECT_EQ(locked->itemId, wanted);
    EXPECT_EQ(site->itemId, wanted);
}

// Whoever is there when time is up sees the gifts of its track, and isn't asked for anything more.
TEST_F(LandPeopleTest, NobodyWantsMoreWhenTheIslandHasEnded) {
    Arrive(LandActivityInfo::Costumes);
    data.isolaStateInfo->starLevel = 1;
    // The run lasts 60 and the clock moves on by the same 60, so the very moment at which time is
    // up must already count as ended. The trader is made after that.
    data.Island()->openTime = Clock::Now();
    data.Island()->gameTime = 60;
    Clock::Shift(60);
    Make("5663");
    Bring(1);
    // Twice the 60 frames after which the panel has opened by itself in the first test, so its
    // absence is no matter of waiting too briefly.
    Frames(120);
    EXPECT_FALSE(Scene::Find("LandNpcExchangPanel"));
    DialogManager::Call("OpenLandStarDlg");
    Frames(30);
    ASSERT_TRUE(Scene::Find("LandActivityDlg"));
    EXPECT_FALSE(Scene::Find("LandActivityDlg")->Find("view/showBtn")->Active()) << "there is nothing to be shown";
}

// Or taps on its basket would be theirs.
TEST_F(LandPeopleTest, PlanesKeepClearOfPeopleAndTheirWishes) {
    Arrive(LandActivityInfo::Costumes);
    HaveNothing();
    for (const char* id : {"5663", "5684"}) {
        SCOPED_TRACE(id);
        Object* person = Make(id);
        Frames(60);
        auto wish = person->Find("LandDNpcTaskTips/view");
        ASSERT_TRUE(wish);
        // The view is centred on the wish, so a plane that heads for the middle of the picture
        // would land right on it.
        View::Main()->Owner().SetPosition(Vec3(wish->Position().XY()));
        Rewards::Give({{5601, 1}});
        Frames(60);
        auto plane = Scene::Find("sceneFeiji");
        ASSERT_TRUE(plane);
        const Vec3 place = plane->Position();
        // The space a plane takes up reaches 1 to either side, 1 down and 1.2 up. A plane at (5,
        // 5) covers x from 4 to 6 and y from 4 to 6.2.
        const Rect hides{place.x - 1, place.y - 1, 2, 2.2f};
        EXPECT_FALSE(hides.Holds(wish->Position().XY()));
        EXPECT_FALSE(hides.Holds(person->Position().XY()));
        // The parcel's record goes along with its plane, so the next person's round starts without
        // either.
        Board().Parcels()->Remove(plane->Get<FeiJIItem>()->Info());
        plane->Destroy();
    }
}

// The goods lie there before the sailor does, so the mark must come from the wish and not from the
// thing itself. Once the sailor has been served, a new thing of the same id stays unmarked.
TEST_F(LandPeopleTest, WhatAWishAsksForIsMarkedAsLongAsItHangsThere) {
    Arrive(LandActivityInfo::Wide);
    Object* wanted = Make("5631", 2);
    Object* other = Make("5601");
    Make("5632");
    auto isMarked = [](Object* item) {
        Frames(60);
        return bool(item->Find("ItemMark"));
    };
    EXPECT_FALSE(isMarked(wanted));
    Object* sailor = Make("5684");
    EXPECT_TRUE(isMarked(wanted));
    EXPECT_FALSE(isMarked(other));
    // Two 5631 and one 5632 are on the board, the same amounts that serve this sailor out of the
    // bag in the captain's test.
    sailor->Send("ClickTips");
    EXPECT_FALSE(isMarked(Make("5631")));
}

// What they take is gone: three of them are the next finer thing, for which a task may ask.
TEST_F(LandPeopleTest, NoArrowAsksForWhatTheNextThingIsStillToBeMadeOf) {
    Arrive(LandActivityInfo::Costumes);
    HaveNothing();
    data.isolaStateInfo->tempActivityItemList.clear();
    Object* trader = Make("5663");
    const auto wish = IslandTasks::GetLandExchangTaskInfo(data.Island()->npconetask->taskid)->GetNeedItems();
    const auto invites = [=] { return trader->Find("LandDNpcTaskTips/view/arrowUI")->Active(); };
    Bring(1);
    // Having everything and being invited are two different things: the trade is possible here,
    // yet the arrow stays off.
    EXPECT_TRUE(LandNpcItem::Find(1)->GetsAll());
    EXPECT_FALSE(invites());
    // composeId names what the first wanted thing merges into. With that on the board the arrow
    // may ask for the smaller ones.
    Make(ItemRows::GetItemInfoById(ToText(wish.front().itemId))->composeId);
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    EXPECT_TRUE(invites());
}

TEST_F(LandPeopleTest, FindLeadsFromATraderToWhatIsMissing) {
    Arrive(LandActivityInfo::Costumes);
    HaveNothing();
    Object* trader = Make("5663");
    const auto needs = IslandTasks::GetLandExchangTaskInfo(data.Island()->npconetask->taskid)->GetNeedItems();
    // Tapping the wish while something is missing opens the panel, whose search button then has to
    // close it and put the arrow on a source of the first missing thing.
    trader->Send("ClickTips");
    Frames(30);
    TakePicture("missing");
    Scene::Find("LandNpcExchangPanel/view/searchbtn")->Get<Button>()->Click();
    Frames(60);
    EXPECT_FALSE(Scene::Find("LandNpcExchangPanel"));
    EXPECT_FALSE(trader->Find("jianTou"));
    EXPECT_TRUE(IslandSources::Of(ToText(needs.front().itemId))->Find("jianTou"));
}

TEST_F(LandPeopleTest, AnArrowPointsAtAWishAndHidesNothingOfIt) {
    Arrive(LandActivityInfo::Costumes);
    HaveNothing();
    Object* trader = Make("5663");
    Frames(60);
    Object& hidden = *Make("5605");
    // The item lies right under the wish, so its arrow could not be seen unless the wish gave way.
    hidden.SetPosition(trader->Find("LandDNpcTaskTips/view")->Position());
    hidden.Send("ShowJianTou", 3.f);
    EXPECT_FALSE(trader->Find("LandDNpcTaskTips")->Active());
    trader->Send("ShowJianTou", 3.f);
    EXPECT_TRUE(trader->Find("LandDNpcTaskTips")->Active()) << "now it is what an arrow shows";
    // World height of a part's lower edge, taken from half its height below its own middle.
    auto lowerEdge = [](const Object& part) { return part.ToWorld({0, -part.Size().y / 2}).y; };
    const Object& wish = *trader->Find("LandDNpcTaskTips/view");
    // The arrow is measured frame after frame, because one that moves could dip into the wish
    // between two looks. Its lower edge may go down to a quarter of the wish's height above the
    // middle: for a wish 4 high that is 1 above the middle, so just the top quarter may be
    // covered.
    for (int frame = 0; frame < 60; ++frame) {
        Frames(1);
        ASSERT_GE(lowerEdge(*trader->Find("jianTou")->ChildAt(0)), wish.ToWorld({0, wish.Size().y / 4}).y);
    }
}

// A payment of three meets one free tile. One piece is handed out and two stay in dropList,
// through a restart too, and the trader's next wish waits until the last of them has been given.
TEST_F(LandPeopleTest, WhatFindsNoRoomWaitsWithTheTrader) {
    Arrive(LandActivityInfo::Costumes);
    Make("5664");
    auto task = data.Island()->npctwotask;
    task->dropList = {"2071", "2071", "2071"};
    // Fills the map to the last tile. Destroying one of the fillers then leaves room for exactly
    // one thing.
    while (Map().hasIdleTile())
        Board().CreateItemByPosition("5676", {});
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
        int all = int(IslandTasks::GetCurLandMainTaskInfos().size()), stamina = data.isolaStateInfo->tiLiNum, gems = 0;
        ASSERT_GE(all, 8);
        for (int done = 0; done < all; ++done) {
            // A copy of the list, so the task stays alive while Do works on it, even if the island
            // changes its own list meanwhile.
            auto tasks = data.Island()->mainTaskIds;
            ASSERT_FALSE(tasks.empty()) << "after " << done << " of " << all;
            Do(*tasks.front());
            Frames(60);
            if (done == 1)
                TakePicture("task" + ToText(kind));
            // The task is done but not yet paid when the game ends, so the dialog has to come up
            // again from the saved state.
            Enter();
            Frames(60);
            auto dialog = Scene::Find("LandTaskComplete");
            ASSERT_TRUE(dialog);
            // Gems are read around both clicks. The second click must not finish another task, as
            // completetasknum may rise by one alone.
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
        Scene::Find("LandMainTaskReward")->Send("ClickBuyBtn");
        // The part that is sold can be looked at but not yet bought, and both the offer and its
        // detail must say why.
        for (const char* sells : {"LandMainTaskReward/view/buyitem/taskjd", "LandMainTaskBuyDetail/view/words"})
            EXPECT_NE(Scene::Find(sells)->Get<Label>()->GetText().find("Opens at zoo level 5."), std::string::npos) << sells;
        Scene::Find("LandMainTaskBuyDetail")->Destroy();
        // The gift is handed over when the dialog closes. Closing twice must still add 350 once,
        // and freeCompleteState goes from 1, ready, to 2, taken.
        int gold = GameData::Instance().playInfo->gold;
        Scene::Find("LandMainTaskReward")->Send("ClickCloseEvent");
        Scene::Find("LandMainTaskReward")->Send("ClickCloseEvent");
        EXPECT_EQ(GameData::Instance().playInfo->gold, gold + 350);
        EXPECT_EQ(data.Island()->freeCompleteState, 2);
    }
}

TEST_F(LandPeopleTest, WhoLeavesWithoutItsGiftsGetsThemAllTheSame) {
    Arrive(LandActivityInfo::Wide);
    auto visit = data.Island();
    Make("5626");
    // The last two are done, but nobody has said so, and the second hasn't been given yet.
    visit->completetasknum = int(IslandTasks::GetCurLandMainTaskInfos().size()) - 2;
    // With ten tasks, eight are counted as complete here. The ninth stands finished in the list
    // and the tenth is not in it at all, though what it asks for is on the board.
    visit->mainTaskIds = {std::make_shared<LandMainTaskState>(LandMainTaskState{62, 1, 1, 1, 5616})};
    visit->gameTime = 60;
    data.SaveIsolaStateInfo();
    Map().m_openDic.Clear();
    // Far beyond the 60 the run may last, so it is over when EndRun is called.
    Clock::Shift(3600);
    int gold = GameData::Instance().playInfo->gold, gems = GameData::Instance().playInfo->zuanShi;
    auto [coins, stones] = IslandRuns::EndRun();
    // EndRun returns what the run itself brought. The gift's 350 gold, and below the 8 and 10
    // gems, come on top of that.
    EXPECT_EQ(GameData::Instance().playInfo->gold, gold + coins + 350);
    EXPECT_EQ(GameData::Instance().playInfo->zuanShi, gems + stones + 8 + 10);
    // Ending the run a second time must not pay the gift again.
    IslandRuns::EndRun();
    EXPECT_EQ(GameData::Instance().playInfo->gold, gold + coins + 350);
}

// The order matters: the thing lies there first and the task is handed out afterwards, so it has
// to look at the board when it begins and not merely wait for something new.
TEST_F(LandPeopleTest, WhatIsThereAlreadyCountsForATask) {
    Arrive(LandActivityInfo::Wide);
    data.Island()->mainTaskIds.clear();
    Make("5603");
    auto given = IslandTasks::UpdateMainTaskInfo(0);
    ASSERT_EQ(given.size(), 1u);
    EXPECT_TRUE(given[0]->Done());
}

TEST_F(LandPeopleTest, TheCaptainComesWhenTheSailorIsGone) {
    Arrive(LandActivityInfo::Wide);
    // The list is saved before Enter, so the island is entered with these parts open. The captain
    // is on the board from then on but stays inactive while the sailor is there.
    data.isolaStateInfo->openMapTypeList = {1, 2, 3, 4, 5, 6, 7, 8};
    data.SaveIsolaStateInfo();
    Map().m_openDic.Clear();
    Enter();
    Object* captain = Board().GetItemByItemId("5685");
    ASSERT_TRUE(captain);
    EXPECT_FALSE(captain->Active());
    EXPECT_TRUE(Board().GetItemByItemId("5681"));
    // These lie in the bag and not on the board, so the sailor must be able to take his goods from
    // there. The bag then shows 0.
    data.Island()->AddItemToBagInfo(5631, 2);
    data.Island()->AddItemToBagInfo(5632, 1);
    Board().GetItemByItemId("5684")->Send("ClickTips");
    EXPECT_FALSE(Board().GetItemByItemId("5684"));
    EXPECT_FALSE(Board().GetItemByItemId("5681"));
    EXPECT_EQ(Scene::Find("LandBagBtn/text")->Get<Label>()->GetText(), "0");
    Enter();
    // Looked up again, because Enter came in between and the old pointer belongs to the board
    // before it.
    captain = Board().GetItemByItemId("5685");
    EXPECT_TRUE(captain->Active());
    EXPECT_EQ(data.Island()->GetTotalBagNum(), 0);
    // He shows where his fruit grows only as long as there is some.
    Board().RemoveAllItemById("5670");
    captain->Send("ClickPrefaItem");
    EXPECT_FALSE(captain->Find("LandDNpcTaskTips/talk")->Active());
    Make("5670");
    captain->Send("ClickPrefaItem");
    EXPECT_TRUE(captain->Find("LandDNpcTaskTips/talk")->Active());
    // Without any he wishes for nothing, until there is some again.
    const auto wishes = [=] {
        EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
        Frames(30);
        return bool(captain->Find("LandDNpcTaskTips"));
    };
    EXPECT_TRUE(wishes());
    Board().RemoveAllItemById("5670");
    EXPECT_FALSE(wishes());
    captain->Send("ClickPrefaItem");
    // There is still no 5670 on the board, so the wish must come back for what the bag holds
    // alone.
    data.Island()->AddItemToBagInfo(5633, 1);
    data.Island()->AddItemToBagInfo(5634, 1);
    EXPECT_TRUE(wishes()) << "he takes what is left";
    // A key opens the treasure, once.
    Make("5672");
    Object* treasure = Board().GetItemByItemId("5683");
    treasure->Send("ClickPrefaItem");
    Frames(60);
    EXPECT_TRUE(data.Island()->BaoZangIsOpen(treasure->Get<BaseItem>()->Tile()->localPos));
    EXPECT_EQ(treasure->Get<ItemSprite>()->PictureName(), "itemIcon/5683_open");
    // The treasure is open by now, and a further tap must leave the number of keys as it is.
    int keys = Board().GetItemNumById("5672");
    treasure->Send("ClickPrefaItem");
    EXPECT_EQ(Board().GetItemNumById("5672"), keys);
}

TEST_F(LandPeopleTest, EightPiecesMakeAStatueOnce) {
    Arrive(LandActivityInfo::Stars);
    Object* piece = Make("5660");
    // Without a statue the tap must not use up the piece.
    piece->Send("ClickPrefaItem");
    EXPECT_EQ(Board().GetItemNumById("5660"), 1) << "there is no statue yet";
    Make("5661");
    // One round more than the statue has pieces: the ninth tap must leave the count at min(9, 8) =
    // 8. The game restarts after rounds 3, 6 and 9, so the count has to be kept across sessions,
    // and the reward must still come once.
    for (int pieces = 1; pieces <= 9; ++pieces) {
        Board().GetItemByItemId("5660")->Send("ClickPrefaItem");
        EXPECT_EQ(data.Island()->headPieceNum, std::min(pieces, 8));
        if (pieces == 4) {
            Frames(90);
            TakePicture("statue");
        }
        if (pieces % 3 == 0)
            Enter();
        // Made after the restart, so the next round finds a piece on the new board.
        Make("5660");
    }
    EXPECT_EQ(data.isolaStateInfo->statueRewardIdList, std::vector{701});
    // Stops here if the number is wrong, because the next line reads the first entry.
    ASSERT_EQ(ShopModel::Instance().shopStateInfo->feiJiList.size(), 1u) << "one like it comes home";
    EXPECT_EQ(ShopModel::Instance().shopStateInfo->feiJiList[0]->itemList, std::vector<std::string>{"5661"});
}

TEST_F(LandPeopleTest, PeopleAndAWholeStatueMoveAndHalfAStatueKeepsStill) {
    Arrive(LandActivityInfo::Stars);
    for (const char* person : {"5663", "5664", "5680"})
        EXPECT_TRUE(Make(person)->Get<ItemSprite>()->Moves()) << person;
    Object* statue = Make("5661");
    EXPECT_FALSE(statue->Get<ItemSprite>()->Moves());
    EXPECT_EQ(statue->Get<ItemSprite>()->GetLook(), Look::Grey);
    Make("5660", LandActivityInfo::kStatueParts);
    // Ends when no piece is left, so it relies on each tap using one up.
    while (Object* piece = Board().GetItemByItemId("5660"))
        piece->Send("ClickPrefaItem");
    Frames(60);
    EXPECT_TRUE(statue->Get<ItemSprite>()->Moves());
    EXPECT_EQ(statue->Get<ItemSprite>()->GetLook(), Look::Normal);
}

// Both pieces are tapped with no frame between, so the second story comes up while the first is
// still to be told. It must neither replace the first nor get lost.
TEST_F(LandPeopleTest, TwoPiecesAtOnceHaveTheirWordsEach) {
    Arrive(LandActivityInfo::Stars);
    Make("5661");
    Make("5660", 2);
    for (int piece = 0; piece < 2; ++piece)
        Board().GetItemByItemId("5660")->Send("ClickPrefaItem");
    int told = 0;
    Ref<Object> before;
    for (int i = 0; i < 60; ++i) {
        Frames(40);
        if (auto story = Scene::Find("StroyDialogNew")) {
            // Counts dialogs and not taps. exchange returns the dialog seen last: the first one
            // differs from nothing and makes 1, the same one seen again adds 0, and the second
            // makes 2.
            told += std::exchange(before, story) != story;
            story->Send("OnClickStep");
        }
    }
    EXPECT_EQ(told, 2);
}

TEST_F(LandPeopleTest, APieceThatIsDroppedOnTheStatueIsBuiltInAndNothingElseMovesIt) {
    Arrive(LandActivityInfo::Stars);
    Object* statue = Make("5661");
    std::string cell = statue->Get<BaseItem>()->Tile()->localPos;
    // With the statue in the middle of the view, it and the things made on the board can be
    // reached by a finger.
    View::Main()->Owner().SetPosition(Vec3(statue->Position().XY()));
    // The thing that doesn't belong to the statue goes first. It must neither push the statue off
    // its cell nor be used up, while the piece dropped the same way disappears into it.
    for (const char* id : {"5672", "5660"}) {
        Object* item = Make(id);
        Frames(60);
        Input::Press(0, View::ToScreen(item->Position()));
        Frames(1);
        // The drop aims at the middle of the remembered cell. Frames pass between press, move and
        // release so that the game sees a drag and not a single tap.
        Input::Move(0, View::ToScreen(Grid::Centre(Cell::Of(cell))));
        Frames(2);
        Input::Release(0);
        Frames(60);
        EXPECT_EQ(statue->Get<BaseItem>()->Tile()->localPos, cell) << id;
    }
    EXPECT_EQ(data.Island()->headPieceNum, 1);
    EXPECT_EQ(Board().GetItemNumById("5660"), 0);
    EXPECT_EQ(Board().GetItemNumById("5672"), 1);
}

// On whichever island: things that exist there, and somebody to bring them to.
TEST_F(LandPeopleTest, EveryIslandHasWhatItsPeopleWant) {
    // No island is entered. The tables are read through a bare state whose activityId and typindex
    // are set anew for each row, and these must be set before the tasks are asked for.
    data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
    auto visit = data.isolaStateInfo->landActivityInfo = std::make_shared<LandActivityInfo>();
    auto exists = [](int item) { return ItemRows::GetItemInfoById(ToText(item)) != nullptr; };
    ASSERT_GE(IsolaExcelData::landConfigList.Rows().size(), 60u);
    for (const auto& config : IsolaExcelData::landConfigList.Rows()) {
        int id = visit->activityId = config->activityId;
        SCOPED_TRACE(id);
        // The kind follows from the id: below 500 Stars, 500 to 599 Costumes, 600 to 699 Trades,
        // and from 700 on Wide. So 650 is an island of Trades.
        visit->typindex = id < 500 ? LandActivityInfo::Stars : id < 600 ? LandActivityInfo::Costumes : id < 700 ? LandActivityInfo::Trades : LandActivityInfo::Wide;
        std::map<std::string, int> lies;
        for (const auto& [part, cells] : IsolaMapData::Of(id))
            for (const auto& cell : cells)
                ++lies[cell->itemId];
        if (visit->typindex == LandActivityInfo::Stars) {
            // A statue island needs enough pieces for the whole statue, and exactly one statue to
            // build them into. It has no main tasks, so the checks below don't apply to it.
            EXPECT_GE(lies[ToText(config->needId)], LandActivityInfo::kStatueParts);
            EXPECT_EQ(lies[ToText(config->rewardId)], 1);
            EXPECT_TRUE(IslandTasks::GetCurLandMainTaskInfos().empty());
            continue;
        }
        EXPECT_GE(IslandTasks::GetCurLandMainTaskInfos().size(), 8u);
        for (const auto& task : IslandTasks::GetCurLandMainTaskInfos()) {
            EXPECT_TRUE(exists(task->icon)) << task->taskid;
            // What is to be repaired must lie on the island from the start; for the other tasks it
            // is enough that the thing exists.
            EXPECT_TRUE(task->taskType != LandMainTaskState::Repair || lies[ToText(task->icon)]) << task->taskid;
        }
        if (visit->typindex == LandActivityInfo::Wide) {
            HasForSureWhatIsWanted(lies);
            continue;
        }
        EXPECT_EQ(lies[ToText(config->npc1id)], 1);
        EXPECT_EQ(lies[ToText(config->npc2id)], 1);
        // Trades are numbered from 1 without gaps, as the loop stops at the first number that has
        // no row.
        for (int trade = 1; auto row = IslandTasks::GetLandExchangTaskInfo(trade); ++trade)
            for (const auto& things : {row->GetNeedItems(), row->GetRewardItems()})
                for (const auto& thing : things)
                    EXPECT_TRUE(exists(thing.itemId)) << trade;
    }
}

TEST_F(LandPeopleTest, TheBagShowsWhatIsInIt) {
    Arrive(LandActivityInfo::Wide);
    auto bag = Scene::Find("LandBagBtn");
    ASSERT_TRUE(bag);
    Make("5631", 2);
    Frames(60);
    Make("5633")->Send("ClickPrefaItem");
    Frames(40);
    TakePicture("packing");
    bag->Send("ClickBtnEvent");
    Frames(5);
    TakePicture("bag");
    // Two 5631 and one 5633 make 3, though just the 5633 was tapped.
    EXPECT_EQ(bag->At<Label>("text").GetText(), "3");
    EXPECT_TRUE(bag->Find("bagtips"));
    // The same button closes the list again.
    bag->Send("ClickBtnEvent");
    Frames(2);
    EXPECT_FALSE(bag->Find("bagtips"));
}
