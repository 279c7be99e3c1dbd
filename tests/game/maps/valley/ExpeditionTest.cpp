/*
 * Plays through a timed expedition in the valley, from the first stamina spent to the farewell and
 * the way home. The tests write straight into the records behind Ctl() and Model(), save them and
 * call Enter where the valley has to start from what is stored, then read the outcome from those
 * records and from objects in the scene. Clock::Shift jumps the calendar, while Pass and Frames
 * let the game run, so many tests jump first and then give the game time to react. An expedition
 * lasts five days, which is why 432000 seconds end it, and its sprint lasts three.
 */
#include "ValleyVisit.h"

#include <climits>

#include "engine/core/Log.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Collider.h"
#include "game/core/Deliveries.h"
#include "game/core/GameServerData.h"
#include "game/maps/ZooJumpPanel.h"
#include "game/board/ItemPanel.h"
#include "game/maps/valley/ExplorMainUI.h"
#include "game/maps/valley/ExplorTaskNeedTips.h"
#include "game/net/Purchases.h"
#include "game/player/display/MainUI.h"
#include "game/story/Stories.h"
#include "game/ui/GuideBase.h"
#include "game/ui/PopupQueue.h"
#include "tests/game/net/TestStore.h"
#include "tests/game/play/Readable.h"

// Stamina that is spent makes room for more, passes levels of both tracks, and fills the bank from the second day on.
TEST_F(ValleyVisit, SpentStaminaCountsForEverything) {
    Ctl().UpdateTiLiData(-5);
    Clock::Shift(359);
    Ctl().FreshTiliNum();
    EXPECT_EQ(Ctl().openData->tili, 71);
    EXPECT_FALSE(Ctl().BankIsOpen());
    // A whole day brings the amount to 75 and no further, so 75 is where refilling stops. The next
    // step spends exactly that.
    Clock::Shift(86400);
    Ctl().FreshTiliNum();
    EXPECT_EQ(Ctl().openData->tili, 75);
    Ctl().UpdateTiLiData(-75);
    EXPECT_TRUE(Ctl().BankIsOpen());
    // The bank counts 75 and not 80: the 5 that were spent on the first day, before it opened, are
    // left out.
    EXPECT_EQ(Ctl().Inside().useTili, 75);
    TestStore store;
    Purchases::Buy("4.99", "explorBank", "7,640");
    // This payment comes in under an id of its own while the bank's purchase is waiting. It has
    // the same price, so the price alone must not be enough to empty the bank.
    store.Pay("late", "p", "4.99");
    EXPECT_TRUE(Ctl().BankIsOpen()) << "that was an earlier one";

    // The first two levels cost 30 and 50. Of 87 points 80 are used up by them, which leaves level
    // 2 and a score of 7.
    Ctl().AddPoints(30 + 50 + 7);
    EXPECT_EQ(Ctl().openData->curscorelevel, 2);
    EXPECT_EQ(Ctl().openData->score, 7);
    // The second argument picks the row that needs the pass. Its first cell has been reached by
    // points already, so buying the pass turns it from Locked to Ready without another point.
    EXPECT_EQ(Ctl().StateOf(0, true), RewardCell::Locked);
    Ctl().BuyPass();
    EXPECT_EQ(Ctl().StateOf(0, true), RewardCell::Ready);

    // The sprint has its own, cheaper steps: 15 and 25 make two levels, and 3 are left over.
    Ctl().AddExplorSprintCost(15 + 25 + 3);
    EXPECT_EQ(Ctl().openData->explorSprintData->completelevel, 2);
    // The shifts add up to 359 + 86400 + 172800 = 259559 seconds, which is 359 more than three
    // days. The 100 added next come too late to raise the level.
    Clock::Shift(2 * 86400);
    Ctl().AddExplorSprintCost(100);
    EXPECT_EQ(Ctl().openData->explorSprintData->completelevel, 2) << "it takes three days";
    EXPECT_TRUE(Ctl().SprintWaits()) << "what was won in it can still be taken";
}

TEST_F(ValleyVisit, EachDayItsVideosBeginWithTheMost) {
    // The count is set far up and saved before the day turns, so that a count carried over into
    // the new day would show in what the next video gives.
    Ctl().openData->buyTiLiList.back()->buyTime = 21;
    Ctl().openData.Save();
    Hooks::newDay();
    Enter();
    EXPECT_EQ(Ctl().openData->buyTiLiList.back()->GetVideoTiLi(), 30);
}

TEST_F(ValleyVisit, AClockThatWasPutBackMakesItNoLonger) {
    // Without a correction the ends would now lie 7 and 5 days ahead, as the clock went back by
    // two. Both have to be cut to their full length of 5 and 3 days counted from the new time.
    Clock::Shift(-2 * Clock::kDay);
    EXPECT_EQ(Ctl().EndTime() - Clock::Now(), 5 * Clock::kDay);
    EXPECT_EQ(Ctl().SprintEnd() - Clock::Now(), 3 * Clock::kDay);
    EXPECT_EQ(Ctl().TiLi().UntilFull(), 0);
    // Work has to run on the corrected time too. If it waited for the old time to come round
    // again, 20 seconds would not finish it.
    Thing(1).Owner().Send("ClickCollect");
    Pass(20);
    EXPECT_EQ(Done(1010), 1);
}

// What it holds is of use there.
TEST_F(ValleyVisit, ItsPiggyBankComesByItselfInTheValleyAlone) {
    Settle();
    Clock::Shift(Clock::kDay);
    // The bank opens on the second day and fills with what is spent, so the day has to pass before
    // the 60 are used.
    Ctl().UpdateTiLiData(-60);
    for (const char* map : {"MainScene", ExplorOpenCtl::scene}) {
        PopupQueue::GreetAgain();
        Clock::Shift(3 * 3600);  // other offers have come meanwhile
        CommondInfo::NameScene = map;
        Scene::Load(map);
        bool comes = false;
        // Each round is one tap and then up to 120 waits of half a second, about a minute. In the
        // valley the loop stops as soon as the offer shows, while at home it has to run through
        // all six rounds to prove that none comes.
        for (int minutes = 0; minutes < 6 && !comes; ++minutes) {
            Input::Press(0, {600, 300});
            Pass(0.1f);
            Input::Release(0);
            for (int i = 0; i < 120 && !comes; ++i) {
                Settle();
                Pass(0.5f);
                comes = Scene::Find("TiliBankPay");
            }
        }
        // This compares two pointers and not their text. It holds because the loop takes that very
        // pointer out of its list.
        EXPECT_EQ(comes, map == ExplorOpenCtl::scene) << map;
    }
}

TEST_F(ValleyVisit, AThingCountsForAllTasksButEndsOnlyOne) {
    Model().taskInfos.clear();
    Model().Begin();
    Model().CheckTaskIsComplete(80001);
    EXPECT_EQ(Done(1010), 1);
    Model().CheckTaskIsComplete(80011);
    Model().CheckTaskIsComplete(80011);
    EXPECT_EQ(Done(1030), 0);
    // Task 1020 is met by what lies on the board, without a call to CheckTaskIsComplete.
    Put(50006, 1);
    EXPECT_EQ(Done(1020), 1) << "a rope on the blanket is a rope";
    // 50009 is put down before the three reports that lead on to task 1070. That task therefore
    // has to look at what is there already, and not wait for another one to arrive.
    Put(50009, 1);
    Model().CheckTaskIsComplete(80011);
    Model().CheckTaskIsComplete(80012);
    Model().CheckTaskIsComplete(80013);
    EXPECT_EQ(Done(1070), 1) << "the slab lay there before anybody asked";
}

TEST_F(ValleyVisit, AMergeTellsOnceWhatWaitsForIt) {
    Settle();
    const int bridge = 6;
    // The task is added by hand, so that the bridge's needs are asked for without playing through
    // the tasks before it.
    Model().taskInfos.push_back(std::make_shared<ExplorTaskInfo>());
    Model().taskInfos.back()->taskid = 1050;
    EXPECT_FALSE(Model().CheckCanCompleteTask({50002, 3})) << "it wants four planks";
    ASSERT_TRUE(Model().CheckCanCompleteTask({50002, 4}));
    // The same amount is asked about twice in a row. The first yes is remembered, or the player
    // would be told again at each further merge.
    EXPECT_FALSE(Model().CheckCanCompleteTask({50002, 4})) << "once is enough";
    // Three of 50005 merge into one 50006. With the two that are put down here that makes three
    // ropes, and it is the merge that has to raise the flag, not Put.
    Put(50005, 3);
    Put(50006, 2);
    Merge(50005, 3);
    Pass(1);
    ASSERT_TRUE(Scene::Find("taskflag")) << "the third rope";
    Scene::Find("taskflag")->SendNearest("ClickTaskFlag");
    Pass(1);
    EXPECT_TRUE(Thing(bridge).Owner().Find("materialtips"));
}

// The snail is on what opens next, and gets there in the end.
TEST_F(ValleyVisit, TheSnailGoesOnWhenItsPlaceIsGone) {
    auto snail = Scene::Find("snail");
    ASSERT_TRUE(snail);
    EXPECT_EQ(snail->LocalScale().x, 0) << "it is still in the mist";
    // Gives the snail two seconds to travel, then wants it both visible and within 1.5 of the
    // first thing with this id. The scale has to be asked as well, because a hidden snail has a
    // position too.
    auto isBeside = [&](int objid) {
        Pass(2);
        auto thing = Model().FirstOf(objid);
        return snail->LocalScale().x > 0 && (snail->Position() - Thing(thing->itemindex).Owner().Position()).Length() < 1.5f;
    };
    // Both calls are needed for each part: one opens the area in the model, the other lifts the
    // cloud in the scene.
    for (int part : {1, 2}) {
        Model().OpenArea(part);
        ExplorSceneView::Instance()->OpenClound(part);
    }
    EXPECT_TRUE(isBeside(80206));
    // The record is changed behind the scene's back, so WanderOn is sent down to make the snail
    // look for its next place.
    Model().FirstOf(80206)->isremove = true;
    ExplorSceneView::Instance()->Owner().SendDown("WanderOn");
    EXPECT_TRUE(isBeside(80107));
}

// What was saved by a version with other things and tasks doesn't keep anybody out, and the tasks go on.
TEST_F(ValleyVisit, ARecordWithUnknownThingsCanBeEntered) {
    // Three records are spoiled, and each has its own Save: a thing with an unknown id, an
    // explorer at work on a place that doesn't exist, and a task nobody knows beside one that is
    // finished. The first entry of the list is the thing with index 1, which is read again below.
    Model().explorData->sceneItemDatas.front()->objid = 1;
    Model().explorData.Save();
    Model().npcPos->firstnpc->workdstate = 1;
    Model().npcPos->firstnpc->workobjindex = 9999;
    Model().npcPos.Save();
    Model().taskInfos.front()->state = 1;
    Model().taskInfos.push_back(std::make_shared<ExplorTaskInfo>(ExplorTaskInfo{.taskid = 9999}));
    Model().taskInfos.Save();
    Enter();
    EXPECT_EQ(Model().GetSceneItemData(1)->objid, 80001);
    // Work at an unknown place is dropped. An explorer who stayed busy with it could not be sent
    // anywhere else.
    EXPECT_FALSE(Model().Explorers()[0]->workdstate);
    // Neither the finished task nor the unknown 9999 may be among these two.
    EXPECT_EQ(Model().GetNoCompleteTask().size(), 2u) << "what follows on the first";
}

TEST_F(ValleyVisit, NoLevelLiesBelowTheFirst) {
    Ctl().openData->curscorelevel = Ctl().openData->explorSprintData->completelevel = -1;
    // The lowest int overflows when it is negated or when something is taken from it, so it tests
    // the repair harder than a plain -1 would.
    Ctl().openData->tili = INT_MIN;
    Ctl().openData.Save();
    Enter();
    EXPECT_EQ(Ctl().Progress(), 0);
    EXPECT_EQ(Ctl().SprintProgress(), 0);
    EXPECT_GE(Ctl().openData->tili, 0);
}

TEST_F(ValleyVisit, BoxesTakeTheirKeysAndOpenOnce) {
    Settle();
    auto& player = GameData::Instance().playInfo;
    // The gate takes two keys and the player has one. The missing key costs 100, so 200 would be
    // enough to pay for it twice by mistake, and that would show.
    player->explorkey = 1;
    player->zuanShi = 200;
    Model().OpenArea(2);
    Enter();
    ASSERT_TRUE(Box("box", 6)) << "the garden gate with two locks";
    // Two taps come in before any time passes, as from two fingers. Each may ask its question, and
    // each question that is open is then answered with yes.
    for (int finger = 0; finger < 2; ++finger)
        Box("box", 6)->OnClickBoxTips();
    Pass(1);
    EXPECT_EQ(Scene::Find("CostDiamond/view/name")->Get<Label>()->GetText(), Texts::Of(146005)) << "who waits needn't pay";
    for (BaseDialog* question : Scene::FindAll<BaseDialog>())
        question->Owner().Send("ClickBuyBtn");
    Pass(1);
    EXPECT_FALSE(Scene::Find<BaseDialog>());
    EXPECT_EQ(player->zuanShi, 100) << "one key was missing, and is paid for once";
    // The key that was there is used up together with the bought one.
    EXPECT_EQ(player->explorkey, 0);
    EXPECT_TRUE(Model().AreaIsOpen(6));
    Enter();
    EXPECT_TRUE(Thing(102).Data()->isopen);
    ASSERT_TRUE(Box("box", 6)) << "the gate stands open";
    // A box's position is the middle of its lower edge, so half its height is added to reach its
    // centre.
    const Vec3 middle = Box("box", 6)->Owner().Position() + Vec3(0, Box("box", 6)->Owner().Size().y / 2);
    EXPECT_NE(Collider::Topmost(middle), Box("box", 6)->Owner().Get<Collider>()) << "and nothing more is to be had there";
    Box("box", 1)->OnClickBoxTips();
    Pass(1);
    EXPECT_FALSE(Box("box", 1)) << "what needs no key is taken along";
}

// The hill has its bed, and falls asleep without an explorer at its side.
TEST_F(ValleyVisit, WhatGoesOnByItselfNeedsNobodyAndCountsAlsoWhenNobodyComesBack) {
    constexpr int kHill = 80404, kSleep = 420;
    Settle();
    for (int part = 1; part <= 4; ++part)
        Model().OpenArea(part);
    Model().taskInfos.push_back(std::make_shared<ExplorTaskInfo>(ExplorTaskInfo{.taskid = 1240}));
    Model().taskInfos.Save();
    Enter();
    Settle();
    auto hill = Model().FirstOf(kHill);
    // These are the two things the hill asks for. They have to lie on the board before ClickNeed
    // hands them over, one call for each need.
    Put(50007, 2);
    Put(50013, 1);
    for (int need : {0, 1})
        Thing(hill->itemindex).Owner().Send("ClickNeed", need);
    Pass(1);
    // Both explorers stay free, although the hill's time is running.
    EXPECT_FALSE(Model().Explorers()[0]->workdstate || Model().Explorers()[1]->workdstate);
    ASSERT_TRUE(Model().At(hill->itemindex)) << "it has begun";
    // The camera is moved there just for the picture below.
    EventManager::dispatchEvent(EventType::MOVECAMERA, Thing(hill->itemindex).Owner().Position());
    Pass(1);
    TakePicture("hill");
    Clock::Shift(kSleep / 2);
    Enter();
    ASSERT_TRUE(Model().At(hill->itemindex)) << "it goes on after a restart";
    EXPECT_LE(Model().GetLeftTime(*Model().At(hill->itemindex)), kSleep / 2);
    // The saved text is kept while the hill is still asleep, so that the same moment can be played
    // a second time with another ending.
    const std::string before = Store::Text("explorscenedata");
    Clock::Shift(kSleep);
    Pass(2);
    EXPECT_TRUE(Model().FirstOf(kHill)->isrepair);
    EXPECT_EQ(Done(1240), 1);

    // Writing the text changes the store alone. Read then brings it back into the model, which
    // still holds the finished hill.
    Store::SetText("explorscenedata", before);
    Model().explorData.Read();
    ASSERT_FALSE(Model().FirstOf(kHill)->isrepair);
    // Counted from when the hill fell asleep, it is now about 210 + 420 = 630 seconds later.
    // Taking 840 off gives a time before the sleep began, so nothing may be finished by then. With
    // the present time its 420 seconds are over.
    Model().CompleteAll(Clock::Now() - 2 * kSleep);
    EXPECT_FALSE(Model().FirstOf(kHill)->isrepair) << "the expedition was over first";
    Model().CompleteAll(Clock::Now());
    EXPECT_TRUE(Model().FirstOf(kHill)->isrepair);
    // A finished clock has to be removed, or the same work would be completed again.
    EXPECT_TRUE(Model().explorData->clocks.empty());
}

// The phone was lost, or swapped.
TEST_F(ValleyVisit, TheExpeditionGoesOnOnAnotherPhone) {
    Settle();
    Put(50001, 4);
    Thing(1).Owner().Send("ClickCollect");
    Model().taskInfos.push_back(std::make_shared<ExplorTaskInfo>(ExplorTaskInfo{.taskid = 9999}));
    GameData& game = GameData::Instance();
    auto& land = GlobalManager::mainMapCtl().m_openDic;
    land["0,0,0"] = std::make_shared<MapTileInfo>(MapTileInfo{.localPos = "0,0,0"});
    // The document is written before Forget, so that what comes back afterwards comes from the
    // document. The unknown task 9999 travels in it and has to be sorted out on arrival.
    std::string document = game.SetGameServerData();
    Forget();
    auto progress = GameServerData::FromText(document);
    ASSERT_TRUE(progress);
    game.ParseServerData(*progress);
    EXPECT_TRUE(std::ranges::all_of(Model().taskInfos, [](const auto& task) { return bool(Config::GetTaskConfig(task->taskid)); }))
        << "it was saved by a version with other tasks";
    Enter();
    // This is less than the 75 at which stamina stops refilling: what had been spent stays spent
    // on the new phone.
    EXPECT_EQ(Ctl().openData->tili, 71);
    EXPECT_EQ(Have(50001), 4);
    Pass(20);
    EXPECT_EQ(Done(1010), 1) << "who was on the way has arrived";
}

// Its pictures are small, and much stands around them.
TEST_F(ValleyVisit, BoxesCanBeTapped) {
    Settle();
    for (int part = 1; part < ExplorGround::parts; ++part)
        Model().OpenArea(part);
    Enter();
    Settle();
    for (auto* box : Scene::FindAll<ExplorBoxItem>()) {
        // The position is the middle of the lower edge, so half the width is taken off to reach
        // the lower left corner.
        Vec2 size = box->Owner().Size(), corner = box->Owner().Position().XY() - Vec2(size.x / 2, 0);
        int hits = 0;
        constexpr int kSide = 10;
        // A grid of 10 by 10 points is laid over the picture, each in the middle of its field,
        // from 5% to 95% of width and height. More than 45 of the 100 must hit this box and not
        // something in front of it.
        for (int i = 0; i < kSide * kSide; ++i) {
            Vec3 at(corner + Vec2(size.x * (float(i % kSide) + 0.5f) / kSide, size.y * (float(i / kSide) + 0.5f) / kSide));
            hits += Collider::Topmost(at) == box->Owner().Get<Collider>();
        }
        EXPECT_GT(hits, 45) << "the box at " << box->Owner().Position().x << ", " << box->Owner().Position().y;
    }
}

TEST_F(ValleyVisit, WhatAThingGivesIsThrownOutAndFliesToItsCell) {
    const Vec3 from = Board().Owner().Position() + Vec3(6, 6);
    const std::string find = Config::GetDropItems(ExplorModel::RowOf(*Model().explorData->sceneItemDatas.front())->dropid).items.front();
    // The same find is thrown twice, so that both can be looked up by one id afterwards.
    Board().Throw({find, find}, from);
    auto finds = Board().GetItemsById(ToInt(find));
    ASSERT_GE(finds.size(), 2u);
    Object* last = finds.back();
    float highest = from.y;
    // The frames are run one by one, because the top of the arc would be missed by looking at the
    // end alone.
    for (int frame = 0; frame < 50; ++frame) {
        Frames(1);
        highest = std::max(highest, last->Position().y);
    }
    EXPECT_GT(highest, from.y + 1.5f);
    Pass(1);
    // Finds of this kind that lay on the board before are checked as well. Each must stand on its
    // tile and be at full size again after the flight.
    for (Object* item : finds) {
        EXPECT_LT((item->Position() - item->Get<BaseMoveCtl>()->Tile()->Stand()).XY().Length(), 0.01f);
        EXPECT_NEAR(item->LocalScale().x, 1, 0.01f);
    }
}

TEST_F(ValleyVisit, AFingerLeavesSparksOnFreeGroundOnly) {
    Settle();
    const Rect seen = View::ShownNow();
    const Vec2 middle(seen.x + seen.w / 2, seen.y + seen.h / 2);
    int free = 0, taken = 0;
    // Up to 40 spots in 5 rows of 8, 0.8 apart, are tried until one free and one taken spot have
    // been found. For example, i = 13 gives column 1 and row -1, so 0.8 to the right of the middle
    // and 0.8 below it.
    for (int i = 0; i < 40 && (!free || !taken); ++i) {
        const Vec3 at(middle + Vec2(float(i % 8 - 4), float(i / 8 - 2)) * 0.8f);
        const bool hits = Collider::Topmost(at);
        // The exchange marks this kind of spot as tried and returns whether it was tried before. A
        // second spot of the same kind is skipped, so one tap of each is made.
        if (std::exchange(hits ? taken : free, 1))
            continue;
        Input::Press(0, View::ToScreen(at));
        Frames(2);
        Input::Release(0);
        Frames(12);
        EXPECT_EQ(Scene::Find("taps")->ChildCount(), hits ? 0 : 1) << i;
        if (!hits)
            TakePicture("groundtap");
        // The spark has to be gone before the next spot, or it would be counted there, where a
        // taken spot expects none.
        Frames(120);
    }
    EXPECT_TRUE(free && taken);
}

// What is sold there belongs to the expedition, or to work that still takes time.
TEST_F(ValleyVisit, NothingIsSoldThatIsOfNoUse) {
    auto& player = GameData::Instance().playInfo;
    player->gold = player->zuanShi = 1000;
    const int ivy = 1;
    // One thing for sale: how its dialog opens, and what takes away the reason to buy. The name
    // serves the trace alone.
    struct Sale {
        const char* dialog;
        std::function<void()> open, ends;
    };
    auto timeIsUp = [] { Clock::Shift(432000); };
    const std::vector<Sale> sales{
        {"StrengthShopDlg", [] { DialogManager::Call("OpenStrengthShop"); }, timeIsUp},
        {"CostDiamond", [] { Box("special", 1)->OnClick({}); }, timeIsUp},
        {"CdDialog", [] { Thing(ivy).ClickTime(); }, [] { Model().FinishNow(*Model().At(ivy)); }},
    };
    for (const Sale& sale : sales) {
        SCOPED_TRACE(sale.dialog);
        // Two of the sales end by moving the clock five days on, so each one needs a new
        // expedition to start from.
        Forget();
        Ctl().CreateOpenInfo();
        Enter();
        Settle();
        Thing(ivy).ClickCollect();
        for (int i = 0; i < 100 && !Thing(ivy).Owner().Find("explortimecount"); ++i)
            Pass(0.1f);
        // The work is made long enough not to run out by itself during the test. That can be done
        // once the time count shows, when the explorer has arrived.
        Model().At(ivy)->cdtime = 600;
        sale.open();
        Pass(1);
        auto dialog = Scene::Find<BaseDialog>();
        ASSERT_TRUE(dialog);
        EXPECT_TRUE(dialog->Lasts());
        sale.ends();
        EXPECT_FALSE(dialog->Lasts());
        Frames(3);
        // The dialog may be gone already or still be fading out. The handle is asked first, so
        // that Closing isn't called on nothing.
        EXPECT_TRUE(!dialog || dialog->Closing());
    }
}

TEST_F(ValleyVisit, TheGrandPrizeStandsOnAPedestalAndTellsWhatItIs) {
    Settle();
    DialogManager::Call("OpenExplorActivityDlg");
    Frames(40);
    auto view = Scene::Find("ExplorActivityDlg")->Find("view");
    auto pedestal = view->Find("pedestal");
    EXPECT_EQ(view->At<Image>("prize/item").PictureName(), GameModelManager::Instance().IconOf("2570"));
    pedestal->At<Button>("taizi").Click();
    Frames(2);
    auto note = pedestal->Find("tipsnode");
    ASSERT_TRUE(note);
    EXPECT_EQ(note->WorldAlpha(), 1);
    EXPECT_TRUE(DrawOrder::Above(*note->GetDown<Label>(), view->At<Label>("host/said/text"))) << "the host's bubble is as near";
    TakePicture("valleyprize");
    // The same button that opened the note puts it away again.
    pedestal->At<Button>("taizi").Click();
    Frames(2);
    EXPECT_FALSE(pedestal->Find("tipsnode"));
    pedestal->At<Button>("fdj").Click();
    Frames(40);
    EXPECT_TRUE(Scene::Find("LandHourRewardPanel"));
}

// Whoever is there when time is up is told, and taken home; whoever isn't has what they won all the same.
TEST_F(ValleyVisit, TheEndIsFair) {
    Settle();
    auto& player = GameData::Instance().playInfo;
    // This reaches two levels of the track and two of the sprint, and nobody takes the gifts. They
    // have to be handed out when the expedition ends.
    Ctl().AddPoints(30 + 50);
    Ctl().AddExplorSprintCost(15 + 25);
    Ctl().BuyPass();
    // Four finished tasks are just enough for the first gift of the task progress, which is left
    // untaken as well.
    for (int task : {1010, 1020, 1030, 1040})
        Model().taskInfos.push_back(std::make_shared<ExplorTaskInfo>(ExplorTaskInfo{.taskid = task, .state = 1}));
    Model().taskInfos.Save();
    const auto taskGift = Config::GetExplorTaskProgress().front().rewards.front();
    int gems = player->zuanShi;
    Clock::Shift(432000);
    Pass(3);
    ASSERT_TRUE(Scene::Find("ExplorActivityDlg"));
    Settle();
    Pass(5);
    EXPECT_EQ(CommondInfo::NameScene, "MainScene");
    // The run is cleared some time after the way home, so the loop gives it up to ten rounds,
    // closing what opens on the way.
    for (int i = 0; i < 10 && Ctl().HasRun(); ++i) {
        Pass(2);
        Settle();
    }
    EXPECT_FALSE(Ctl().HasRun());
    EXPECT_EQ(player->zuanShi, gems + 10 + 3) << "of the track and of the sprint";
    int sent = 0;
    // A thing that is given several times stands in the list several times, so entries are
    // counted. There may be more than the gift needs, because other rewards can hold the same
    // thing.
    for (const auto& plane : Deliveries::Main().List())
        sent += int(std::ranges::count(plane->itemList, ToText(taskGift.itemId)));
    EXPECT_GE(sent, taskGift.itemNum) << "the gift for four tasks";
    Scene::Load("MainScene");
    Pass(3);
    EXPECT_FALSE(Ctl().HasRun()) << "each player has it once";
}

TEST_F(ValleyVisit, WhoIsSentWorksWhileThePlayerIsAway) {
    Settle();
    Thing(1).ClickCollect();
    // Two frames are enough to set out but not to arrive. The walk and the work both have to be
    // made up for on return.
    Frames(2);
    CommondInfo::NameScene = "MainScene";
    Scene::Load("MainScene");
    Clock::Shift(3600);
    Enter();
    Pass(1);
    EXPECT_EQ(Done(1010), 1) << "who had only just set out, too";
}

// Long work is done while the player is away, and an expedition ends meanwhile.
TEST_F(ValleyVisit, WorkThatWasDoneInTimeCountsThoughNobodySawIt) {
    const int ivy = 1;
    for (bool inTime : {false, true}) {
        SCOPED_TRACE(inTime);
        Forget();
        Ctl().CreateOpenInfo();
        Enter();
        Settle();
        Thing(ivy).ClickCollect();
        for (int i = 0; i < 100 && !Thing(ivy).Owner().Find("explortimecount"); ++i)
            Pass(0.1f);
        // The expedition is five days long and has already run for a while, so work of five days
        // ends after it, while work of an hour ends well within it.
        Model().At(ivy)->cdtime = inTime ? 3600 : 5 * 86400;
        Model().npcPos.Save();
        // The first level costs 30. With 25 points there is no reward yet, and the points for the
        // task have to bring the missing 5, so HasReward shows whether the task was counted before
        // the end.
        Ctl().AddPoints(25);  // the first gift needs a few more
        CommondInfo::NameScene = "MainScene";
        Scene::Load("MainScene");
        Clock::Shift(432000);
        // Waits no longer than 8 seconds, and stops early when the end is announced, the run is
        // gone or the task is done.
        for (int i = 0; i < 40 && !Scene::Find("ExplorActivityDlg") && Ctl().HasRun() && !Done(1010); ++i)
            Pass(0.2f);
        EXPECT_EQ(Done(1010), inTime) << "and its task with it";
        EXPECT_EQ(Ctl().HasReward(), inTime);
    }
}

TEST_F(ValleyVisit, WhoSearchesIsAlwaysLedSomewhere) {
    Settle();
    auto middle = [] { return View::Main()->Owner().Position().XY(); };
    auto find = [&] {
        Scene::Find<ExplorMainUI>()->ClickSearchBtnEvent();
        Pass(1);
        return middle();
    };
    // The two calls run in this order. With the two below they make four searches: the third place
    // isn't looked at, and the fourth has to be the blanket again, so the search goes round.
    const Vec2 blanket = find(), first = find();
    EXPECT_GT((first - blanket).Length(), 0.5f) << "the blanket, then who is on the way";
    find();
    EXPECT_LT((find() - blanket).Length(), 0.1f);

    // Whatever the picture book asks for, also while all that gives it lies in the mist
    for (int part = 0; part < ExplorGround::parts; ++part) {
        Model().OpenArea(part);
        for (const auto& page : Config::GetAtlasTypeList()) {
            SCOPED_TRACE(ToText(part) + ": " + ToText(page.front()->itemid));
            ItemPanel::CloseAny();
            // The view is put back to the same far place each time, so that being led anywhere
            // shows as a movement.
            View::Main()->Owner().SetPosition({-11, 5});
            EventManager::dispatchEvent(EventType::EXPLORSEARCHEVENT, ToText(page.front()->itemid));
            Pass(0.7f);
            EXPECT_GT((middle() - Vec2(-11, 5)).Length(), 0.5f);
        }
    }
}

TEST_F(ValleyVisit, ATaskForAFindShowsWhatThatIsMergedFrom) {
    constexpr int kRope = 1020;
    Settle();
    Model().taskInfos.push_back(std::make_shared<ExplorTaskInfo>(ExplorTaskInfo{.taskid = kRope}));
    Model().taskInfos.Save();
    Enter();
    Settle();
    auto display = Scene::Find<ExplorMainUI>();
    display->ClickTask(kRope);
    Pass(0.5f);
    auto tips = Scene::Find<ExplorTaskNeedTips>();
    ASSERT_TRUE(tips);
    EXPECT_EQ(tips->Owner().Find("content")->ChildCount(), int(Config::GetSameTypeItems(50006).size()));
    TakePicture("needtips");
    display->ClickTask(kRope);
    Pass(0.1f);
    EXPECT_FALSE(Scene::Find<ExplorTaskNeedTips>()) << "a second tap puts it away";
    display->ClickTask(kRope);
    // No time passes between the tap and this call, so the tips have to be in the scene at once.
    Scene::Find<ExplorTaskNeedTips>()->ClickSearchBtn();
    Pass(1);
    EXPECT_TRUE(Scene::Find("caijitips")) << "where ropes come from";
}

TEST_F(ValleyVisit, ItsDisplayCanBeReadOnEveryScreen) {
    Settle();
    for (int task : {1050, 1125, 1160, 1185}) {
        Model().taskInfos.push_back(std::make_shared<ExplorTaskInfo>());
        Model().taskInfos.back()->taskid = task;
    }
    // The widths are 1000, 1312 and 1624 at a height of 750, from nearly square to more than twice
    // as wide as high.
    int width = 1000;
    for (const char* language : {"yy", "dy", "ry"}) {
        SCOPED_TRACE(language + std::to_string(width));
        Speak(language);
        Window::Resize(width, 750);
        Model().taskInfos.Save();
        Enter();
        for (const char* part : {"landtasks", "trackBtn", "sprintBtn", "tilibox", "lock"})
            LooksRight(*Scene::Find("ui")->Find(part));
        // The planks stay on the board from one language to the next, so they are put down once.
        if (Have(50002) == 0)
            Put(50002, 4);
        Thing(6).ClickObjEvent();
        Pass(2);
        ASSERT_TRUE(Thing(6).Owner().Find("materialtips")) << "the bridge wants planks and ropes";
        TakePicture(std::string("display_") + language);
        width += 312;
    }
    // The language outlives the test and would otherwise change the texts that later tests see.
    Speak("en");
}

TEST_F(ValleyVisit, EachFindOfThePictureBookPaysItsCoinsOnce) {
    Settle();
    // What is expected is added up from the tables, starting with the coins the player has before
    // the book opens.
    int coins = GameData::Instance().playInfo->gold;
    for (const auto& family : Config::GetAtlasTypeList())
        for (const auto& find : family) {
            Ctl().AddItemToHasGet(find->itemid);
            coins += find->rewardcoin;
        }
    Object* book = DialogManager::Open("ExplorAtlasPanel");
    Frames(40);
    // The second round taps each cell again, and no cell may pay twice.
    for (int tap = 0; tap < 2; ++tap)
        for (Button* cell : book->AllDown<Button>())
            if (cell->click == "ClickItem")
                cell->Click();
    EXPECT_EQ(GameData::Instance().playInfo->gold, coins);
    EXPECT_FALSE(Ctl().BookWaits());
}

// The sprint's gifts are taken over there.
TEST_F(ValleyVisit, TheButtonAtHomeCallsForTheTrackAlone) {
    Ctl().AddExplorSprintCost(Config::GetExplorSprintConfigs().front()->needtili);
    EXPECT_TRUE(Ctl().SprintWaits());
    EXPECT_FALSE(Ctl().Calls());
    // Exactly the points that the next level needs, so the level is just reached.
    Ctl().AddPoints(Ctl().NextLevel().second);
    EXPECT_TRUE(Ctl().Calls());
}

TEST_F(ValleyVisit, ItsButtonsCloseUpWhenTheSprintIsOver) {
    // The distance from the track's button down to the first place of the right column, turned
    // from world size into the units of the layout.
    auto below = [] {
        const Object& first = *Scene::Find("rightColumn/places")->ChildAt(0);
        return (Scene::Find("ui")->At<Object>("trackBtn").Position().y - first.Position().y) / View::unit;
    };
    EXPECT_NEAR(below(), 214, 1) << "the sprint's button stands between them";
    // A minute past the sprint's three days. The gap of 214 stays while the player looks on, and
    // shrinks to 108 the next time they enter.
    Clock::Shift(3 * Clock::kDay + 60);
    Frames(90);
    EXPECT_NEAR(below(), 214, 1) << "nothing moves under a finger";
    Enter();
    EXPECT_NEAR(below(), 108, 1);
}

TEST_F(ValleyVisit, TheLastStoryIsToldBeforeTheFarewell) {
    constexpr int kFirst = 1010, kLast = 1300, kTheStone = 80002;
    Settle();
    Model().taskInfos.clear();
    for (int task = kFirst; task <= kLast; ++task)
        if (Config::GetTaskConfig(task))
            Model().taskInfos.push_back(std::make_shared<ExplorTaskInfo>(ExplorTaskInfo{.taskid = task, .state = task != kLast}));
    EXPECT_FALSE(Scene::Find("ui/landtasks/ends"));
    // The list was filled by hand, so the display has to be told that something has changed.
    ExplorModel::taskprogressevent();
    EXPECT_TRUE(Scene::Find("ui/landtasks/ends")) << "what its last task does to the valley";
    Model().CheckTaskIsComplete(kTheStone);
    // Taking the gifts at once must not bring the farewell forward. The loop below watches for
    // that until the story opens.
    EXPECT_FALSE(Model().TakeGifts().empty()) << "somebody is quick";
    for (int i = 0; i < 60 && !Scene::Find<BaseStoryDialog>(); ++i) {
        EXPECT_FALSE(Scene::Find("ExplorFarewell"));
        Pass(0.1f);
    }
    ASSERT_TRUE(Scene::Find<BaseStoryDialog>());
    // Each step of the story is tapped away until the farewell comes, for at most 36 seconds.
    for (int i = 0; i < 60 && !Scene::Find("ExplorFarewell"); ++i) {
        for (auto* told : Scene::FindAll<BaseStoryDialog>())
            told->OnClickStep();
        Pass(0.6f);
    }
    EXPECT_TRUE(Scene::Find("ExplorFarewell"));
}

// Who has closed the farewell still sees the valley for a moment. Whatever moves there meanwhile finds nothing to do.
TEST_F(ValleyVisit, AfterTheFarewellTheValleyIsAtRest) {
    Settle();
    auto& player = GameData::Instance().playInfo;
    player->explorkey = 3;
    player->tiLi = player->GetLimitMaxTiLi();  // so that none comes back by itself
    const int ivy = 1, coins = player->gold, stamina = player->tiLi;
    GameData::Instance().UIInfo.tiLi = stamina;
    Ctl().AddPoints(30);
    // The ivy's own cost is added on top, because collecting it takes that off again. Exactly 200
    // of extra stamina are left when time is up.
    Ctl().UpdateTiLiData(200 + Config::GetExplorItemConfig(Model().GetSceneItemData(ivy)->objid)->needtili);
    Put(50001, 3);
    Thing(ivy).ClickCollect();
    // This opens the panel of a thing, so that something on the screen still points to the
    // expedition when it ends.
    Thing(7).ClickObjEvent();
    ASSERT_TRUE(Scene::Find<ItemPanel>());
    Clock::Shift(432000);
    // The run is over before the scene changes. The loop closes whatever opens and stops in
    // between, while the valley can still be seen.
    for (int i = 0; i < 200 && Ctl().HasRun(); ++i) {
        if (auto dialog = Scene::Find<BaseDialog>())
            dialog->CloseAction();
        if (auto told = Scene::Find<BaseStoryDialog>())
            told->OnClickStep();
        Pass(0.1f);
    }
    ASSERT_FALSE(Ctl().HasRun());
    const int faults = WarningCount();
    Pass(0.6f);  // what is open shows what has changed
    EXPECT_EQ(WarningCount(), faults);
    EXPECT_EQ(player->tiLi, stamina + 200 + 10) << "stamina that was bought, and the track's, is of use at home";
    EXPECT_EQ(player->explorkey, 0);
    // Three keys are worth 15 coins together, 5 each, and the two finds of the book bring 20.
    EXPECT_EQ(player->gold, coins + 15 + 20) << "the keys, and a log and the ivy of the picture book";
    // A merge, a tap on a task and a search all come when there is no expedition left to answer
    // them. They have to pass without effect, and the way home goes on.
    Merge(50001, 3);
    Scene::Find<ExplorMainUI>()->ClickTask(1010);
    EventManager::dispatchEvent(EventType::EXPLORSEARCHEVENT, std::string("50001"));
    for (int i = 0; i < 40 && CommondInfo::NameScene != "MainScene"; ++i) {
        Settle();
        Pass(0.2f);
    }
    EXPECT_EQ(CommondInfo::NameScene, "MainScene");
    EXPECT_EQ(GameData::Instance().UIInfo.tiLi, player->tiLi);
}

TEST_F(ValleyVisit, APassThatWasPaidForBeforeOpensTheGoldenRow) {
    Forget();
    // The pass is owed before the expedition is created, because creating it is what redeems the
    // debt. Asking once more finds nothing owed.
    PassTrack::OwePass(ExplorOpenCtl::id);
    Ctl().CreateOpenInfo();
    EXPECT_TRUE(Ctl().HasPass());
    EXPECT_FALSE(PassTrack::TakeOwedPass(ExplorOpenCtl::id));
}

// Who has reached its level has to sleep on it. What was announced doesn't vanish meanwhile.
TEST_F(ValleyVisit, ItsCardStandsThereUntilTheFirstExpeditionIsOver) {
    constexpr int kFunction = 18;
    GameData::Instance().playInfo->openFunList.push_back(kFunction);
    CommondInfo::NameScene = "MainScene";
    Scene::Load("MainScene");
    Settle();
    // Opens the panel, looks for the valley's card and takes the panel away again, so that each
    // call sees a newly built one.
    auto hasCard = [] {
        DialogManager::Call("OpenJumpPanel");
        Pass(1);
        auto panel = Scene::Find("ZooJumpPanel");
        const bool stands = panel->Find("view/maps/content/valley");
        panel->Destroy();
        Pass(0.1f);
        return stands;
    };
    Forget();
    EXPECT_TRUE(hasCard()) << "not yet";
    Ctl().CreateOpenInfo();
    EXPECT_TRUE(hasCard());
    Clock::Shift(432000);
    Pass(2.5f);
    EXPECT_FALSE(hasCard()) << "no more";
}

TEST_F(ValleyVisit, OnlyWhoHasNotBeenThereIsInvited) {
    // Lets the invitation wait anew, goes home and looks whether it has joined the queue there.
    // The story has to be waiting before the scene loads.
    auto isInvited = [] {
        Stories::Await(ExplorOpenCtl::invitation);
        CommondInfo::NameScene = "MainScene";
        Scene::Load("MainScene");
        Frames(2);
        return Scene::Find<PopupQueue>()->IsInDlg(MainUI::kStory, ExplorOpenCtl::invitation);
    };
    EXPECT_FALSE(isInvited());
    // The expedition that was already entered is replaced by one that nobody has visited yet.
    Forget();
    Ctl().CreateOpenInfo();
    EXPECT_TRUE(isInvited());
    Clock::Shift(5 * Clock::kDay);
    EXPECT_FALSE(isInvited()) << "too late";
}

TEST_F(ValleyVisit, WhoIsThereAlreadyIsNotLedThere) {
    Store::SetInt("travelGuide", ZooJumpPanel::Exploration);
    DialogManager::Call("OpenJumpPanel");
    Pass(1);
    EXPECT_TRUE(Scene::Find("ZooJumpPanel/view/maps/content/valley/here")->Active());
    EXPECT_FALSE(Scene::Find("zooMask"));
    // A real tap on the screen is used, not a call to the button, so anything lying over the
    // picture would catch it and fail the test.
    Input::Press(0, View::ToScreen(Scene::Find("ZooJumpPanel/view/maps/content/valley/view")->Position()));
    Pass(0.1f);
    Input::Release(0);
    Pass(1);
    EXPECT_FALSE(Scene::Find("ZooJumpPanel")) << "a tap on its picture leads back to it";
}

// The way there is being shown when it is over.
TEST_F(ValleyVisit, WhoIsLedToAnExpeditionThatEndsIsNotHeldFast) {
    constexpr int kFunction = 18;
    auto& player = GameData::Instance().playInfo;
    player->openFunList.push_back(kFunction);
    CommondInfo::NameScene = "MainScene";
    Scene::Load("MainScene");
    Settle();
    Store::SetInt("travelGuide", ZooJumpPanel::Exploration);
    DialogManager::Call("OpenJumpPanel");
    Pass(1);
    auto panel = Scene::Find("ZooJumpPanel");
    ASSERT_TRUE(panel);
    auto lesson = panel->GetDown<GuideBase>();
    ASSERT_TRUE(lesson);
    EXPECT_FALSE(lesson->HasLetGo());
    // The time runs out while the lesson is still holding the player. The 2.5 seconds give the
    // game the chance to notice.
    Clock::Shift(432000);
    Pass(2.5f);
    EXPECT_TRUE(lesson->HasLetGo());
    auto close = panel->Find("view/close");
    // A real tap again: if the lesson still covered the screen, the close button would not get it
    // and the panel would stay.
    Input::Press(0, View::ToScreen(close->Position()));
    Pass(0.1f);
    Input::Release(0);
    Pass(1);
    EXPECT_FALSE(Scene::Find("ZooJumpPanel"));
    // The guide is asked for once more after the end, and must not start.
    Store::SetInt("travelGuide", ZooJumpPanel::Exploration);
    Pass(2.5f);
    EXPECT_FALSE(Scene::Find("zooMask")) << "there is nothing to travel to";
}
