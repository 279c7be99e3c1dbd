/*
 * Plays a weekly errand event through its controller and its dialog, from the Tuesday on which it
 * opens to the payment of gifts nobody took. A test moves the clock, lets Opens() run one tick of
 * the timed events, fills the board with Supply(), and then trades, redraws or taps. The
 * controller and the statue model are singletons that outlive a test, so the fixture resets them
 * around it. What the dialogs, popups and arrows show is checked after some frames have run,
 * because they follow the data with a delay.
 */
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/board/BaseItem.h"
#include "game/calendar/Trade.h"
#include "game/core/BuildModel.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/recycle/RecycleDataCtl.h"
#include "game/events/recycle/RecycleDlg.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/producers/StatueModel.h"
#include "game/ui/DialogManager.h"
#include "game/ui/FreshConfigDlg.h"
#include "game/ui/PopupQueue.h"
#include "tests/game/play/MapTest.h"

namespace {

// On a Tuesday at noon, with two statues that can be built.
class RecycleTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        // The shift is relative, so the present time is subtracted: opening time plus half a day
        // minus now lands on noon, whatever the clock showed before.
        Clock::Shift(CommonUtils::RecycleOpenTime() + Clock::kDay / 2 - Clock::Now());
        // The controller is a singleton, so a run left by an earlier test would count as already
        // begun and keep Opens() from showing a real start.
        week.run.Clear();
        week.parameters.Clear();
        for (const char* id : {"390", "490"})
            StatueModel::Instance().GetStateInfoByType(id)->state = StatueStateInfo::WAITCREATE;
    }
    // The event and statues are emptied before the player change is announced, and the map goes
    // last because the base class built it first.
    void TearDown() override {
        week.run.Clear();
        week.parameters.Clear();
        StatueModel::Instance().statueList.Clear();
        Hooks::playerChanged();
        MapTest::TearDown();
    }
    // One tick is what starts a run when day, hour and statues allow it; IsOpen() afterwards just
    // reads the result.
    bool Opens() {
        TimedEvent::EachSecond();
        return week.IsOpen();
    }
    // Puts what a slot's errand asks for on the board.
    void Supply(int slot) {
        // Counts up from what is already held, so with 1 held and 3 wanted it makes 2. A failed
        // ASSERT leaves this helper but not the calling test, which goes on and fails at its own
        // checks.
        for (const auto& [id, count] : week.NeedsOf(slot))
            for (int i = Trade::Held(id); i < count; ++i)
                ASSERT_TRUE(ItemCreateManager::Instance()->CreateItemByPosition(ToText(id), {}));
    }

    // A reference to the one shared controller, so the dialogs opened in a test work on the same
    // run that the test changes.
    RecycleDataCtl& week = RecycleDataCtl::Instance();
};

}

TEST_F(RecycleTest, BeginsOnTuesdaysForThoseWhoCanBuildTwoStatues) {
    StatueModel::Instance().GetStateInfoByType("490")->state = StatueStateInfo::WAITOPEN;
    EXPECT_FALSE(Opens());
    StatueModel::Instance().GetStateInfoByType("490")->state = StatueStateInfo::WAITCREATE;
    Clock::Shift(-Clock::kDay);
    EXPECT_FALSE(Opens()) << "Monday";
    // From Monday noon this is a day and 11:40 hours on, thus Tuesday 23:40. Taking an hour off
    // again gives 22:40, which is still early enough.
    Clock::Shift(Clock::kDay + 11 * 3600 + 40 * 60);
    EXPECT_FALSE(Opens()) << "too late on Tuesday";
    Clock::Shift(-3600);
    EXPECT_TRUE(Opens());
    EXPECT_EQ(week.run->openTime, CommonUtils::RecycleOpenTime());
    // The sum of 880 accepts the two statues in either order, since which of them comes first is
    // left open.
    EXPECT_EQ(week.run->lineid1 + week.run->lineid2, 390 + 490);
}

TEST_F(RecycleTest, TradesThingsForRewardsAndPointsOnce) {
    ASSERT_TRUE(Opens());
    week.TaskOf(0)->completesate = true;  // it may want the same
    auto needs = week.NeedsOf(1);
    // Starts from none held, so that the errand surely can't be traded before Supply() has run.
    while (Trade::Held(needs[0].itemId))
        ItemCreateManager::Instance()->RemoveItemById(ToText(needs[0].itemId));
    EXPECT_FALSE(week.CanTrade(1));
    Supply(1);
    EXPECT_TRUE(week.ItemIsNeed(needs[0].itemId));
    int before = Trade::Held(needs[0].itemId);
    ASSERT_TRUE(week.CanTrade(1));
    // News() answers with the slot that can be traded and remembers that it told so, which is why
    // the same call gives something else the second time.
    EXPECT_EQ(week.News(), 1);
    EXPECT_NE(week.News(), 1) << "told once";
    int points = week.PointsOf(1);
    ASSERT_TRUE(week.Trade(1));
    EXPECT_FALSE(week.Trade(1));
    EXPECT_EQ(Trade::Held(needs[0].itemId), before - needs[0].itemNum);
    // The trade has to hold after entering again as well: points, the finished mark and the
    // reduced stock are checked on this side of it.
    Enter();
    EXPECT_EQ(week.run->cureScore, points);
    EXPECT_TRUE(week.TaskOf(1)->completesate);
    EXPECT_EQ(Trade::Held(needs[0].itemId), before - needs[0].itemNum);
}

TEST_F(RecycleTest, WhatIsLockedOrStillToBeBuiltIsNeitherCountedNorTaken) {
    ASSERT_TRUE(Opens());
    auto* board = ItemCreateManager::Instance();
    const std::string part = ToText(week.NeedsOf(0).front().itemId);
    board->RemoveAllItemById(part);
    const auto put = [&] { return board->CreateItemByPosition(part, {})->Get<BaseItem>()->Tile(); };
    // Two pieces on two tiles: one gets locked, the other becomes a building site. While the
    // second is still plain, that single piece is enough for the errand.
    const Rec<MapTileInfo> locked = put(), site = put();
    locked->limit = true;
    EXPECT_TRUE(week.CanTrade(0));
    // Reserves the piece on this tile for a building. It still lies there, but the errand may no
    // longer count it, so nothing usable is left.
    BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById(part), site->localPos);
    EXPECT_FALSE(week.CanTrade(0));
    // The third piece is the one that the trade may take. Afterwards its tile is empty while the
    // other two still hold theirs.
    const Rec<MapTileInfo> free = put();
    ASSERT_TRUE(week.Trade(0));
    EXPECT_EQ(locked->itemId, part);
    EXPECT_EQ(site->itemId, part);
    EXPECT_EQ(free->itemId, "");
}

TEST_F(RecycleTest, WhoTapsWhatAnErrandAsksForSeesWhereItWouldGoAndWhoWaits) {
    constexpr int kTidyUpWeek = 441;
    ASSERT_TRUE(Opens());
    Object* thing = ItemCreateManager::Instance()->CreateItemByPosition(ToText(week.NeedsOf(0).front().itemId), {});
    auto statue = StatueModel::Instance().OfFamily(thing->Get<BaseItem>()->Info()->itemType);
    // The statue of the thing's own family must be finished before the tap, because the button is
    // expected to show its picture as the one who waits.
    statue->state = StatueStateInfo::CREATECOMPLETE;
    Frames(60);
    // Centres the camera on the thing first, so that the tap falls on it wherever it was placed.
    View::Main()->Owner().SetPosition(Vec3(thing->Position().XY()));
    Tap(thing->Position());
    EXPECT_TRUE(Scene::Find("PrefabmainPanel/itemInfo/hint")->Get<Label>()->GetText().starts_with(Texts::Of(kTidyUpWeek)));
    ASSERT_TRUE(thing->Find("CollectUI"));
    EXPECT_NE(thing->At<Label>("CollectUI/view/collbtn/row/text").GetText().find(Texts::Sprite(statue->itemId)), std::string::npos);
    Frames(30);
    TakePicture("errand");
}

// A statue with all its stars gives no smaller parts, and who misses a day can still get the last gift.
TEST_F(RecycleTest, ErrandsAskForNothingThatAFinishedStatueDoesntGive) {
    constexpr int kSmallest = 3, kDays = 6;
    static Table<RecycleConfig> errands("recycleConfigs", "recycledata");
    std::array<int, 3> points{};
    for (const auto& row : errands.Rows()) {
        // Keeps the best reward3 of each grade. The grade serves as an index less one, so the
        // table may hold just the grades 1 to 3.
        points[size_t(row->grade - 1)] = std::max(points[size_t(row->grade - 1)], row->reward3);
        for (const std::string* need : {&row->needitem1, &row->needitem2, &row->needitem3})
            if (!need->empty()) {
                EXPECT_GE(ToInt(Split(*need, ',').at(1)), kSmallest) << row->id;
            }
    }
    // With one of six days missed, five days at the best errand of each grade must reach the last
    // gift. If the best were 10, 20 and 30, it could cost at most 5 * 60 = 300.
    EXPECT_LE(week.GetRecycleRewards().back()->needScore, (kDays - 1) * (points[0] + points[1] + points[2]));
}

TEST_F(RecycleTest, ThePageComesOnceForAllThatCanBeTraded) {
    ASSERT_TRUE(Opens());
    Supply(0);
    Supply(1);
    // Both errands are marked as not yet told, so the single answer for slot 0 must also settle
    // slot 1.
    week.run->task1->isFirstOpen = week.run->taks2->isFirstOpen = false;
    EXPECT_EQ(week.News(), 0);
    EXPECT_EQ(week.News(), -1) << "whoever closes it has seen the other errand, too";
}

// Midnight takes them away.
TEST_F(RecycleTest, ErrandsAreSoldThatCanBeTradedAtOnceButNotMinutesBeforeMidnight) {
    ASSERT_TRUE(Opens());
    week.TaskOf(0)->completesate = true;
    DialogManager::Call("OpenRecycleDlg");
    Frames(60);
    auto another = Scene::Find("RecycleDlg/view/errands")->ChildAt(0)->Find("wait/freshBtn");
    // The button is visible but dead while the board holds nothing that a new errand could be
    // traded for.
    EXPECT_TRUE(another->Shown());
    EXPECT_FALSE(another->Get<Button>()->Interactive());
    TakePicture("refresh");
    Supply(0);
    Frames(70);
    EXPECT_TRUE(another->Get<Button>()->Interactive());
    another->Get<Button>()->Click();
    Frames(40);
    EXPECT_TRUE(Scene::Find("FreshConfigDlg"));
    // Moves to 300 seconds before the day changes. The question that is already open must close by
    // itself, and the button must go dead although the board still has what is needed.
    Clock::Shift(CommonUtils::GetDayFreshLeft() - 300);
    Frames(120);
    EXPECT_FALSE(Scene::Find("FreshConfigDlg"));
    EXPECT_FALSE(another->Get<Button>()->Interactive());
}

TEST_F(RecycleTest, AnotherErrandCostsMoreEachTimeUntilTheMorning) {
    ASSERT_TRUE(Opens());
    for (int slot : {0, 1, 2}) {
        // First price and increase per slot. In slot 2, eight draws raise the price from 80 to 80
        // + 8 * 30 = 320.
        int first = std::array{40, 60, 80}[size_t(slot)], step = std::array{10, 20, 30}[size_t(slot)];
        EXPECT_EQ(week.PriceOfAnother(slot), first);
        Supply(slot);
        for (int drawn = 1; drawn < 9; ++drawn) {
            week.DrawAnother(slot);
            // The board is supplied just once per slot, so a draw has to pick an errand that the
            // things lying there can meet.
            EXPECT_TRUE(week.CanTrade(slot));
            EXPECT_EQ(week.PriceOfAnother(slot), first + drawn * step);
        }
    }
    week.run->cureScore = 50;
    week.TaskOf(0)->completesate = true;
    // A new day resets prices and finished errands but leaves the points, which belong to the
    // whole week.
    Hooks::newDay();
    EXPECT_EQ(week.PriceOfAnother(2), 80);
    EXPECT_FALSE(week.TaskOf(0)->completesate);
    EXPECT_EQ(week.run->cureScore, 50);
}

// In place of one that is traded, until the morning brings others for nothing
TEST_F(RecycleTest, GemsBringAnotherErrandAtOnce) {
    ASSERT_TRUE(Opens());
    player().zuanShi = 100;
    Supply(0);
    // Marks slot 0 as traded, since another errand is sold in place of a finished one, and returns
    // the question or null. It needs the RecycleDlg to be open.
    auto ask = [this] {
        week.TaskOf(0)->completesate = true;
        Scene::Find<RecycleDlg>()->ClickFreshBtn(0);
        Frames(40);
        return Scene::Find<FreshConfigDlg>();
    };
    week.Open();
    Frames(40);
    TakePicture("errands");
    auto question = ask();
    ASSERT_TRUE(question);
    question->ClickFreshBtn();
    Frames(40);
    EXPECT_TRUE(week.IsOffered(0));
    // The first draw in slot 0 costs 40, so 100 gems become 60.
    EXPECT_EQ(player().zuanShi, 60);
    ASSERT_TRUE(ask());
    // The question was asked at yesterday's price, so the morning must close it.
    Hooks::newDay();
    Frames(40);
    EXPECT_FALSE(DialogManager::IsOpen("FreshConfigDlg"));
    Supply(0);
    question = ask();
    ASSERT_TRUE(question);
    // No frame runs between the shift and the click, so the question is still open on the new day.
    // The click must not charge: the gems stay at 60.
    Clock::Shift(CommonUtils::GetDayFreshLeft() + 1);
    question->ClickFreshBtn();  // the phone slept, and the new day begins within a second
    EXPECT_EQ(player().zuanShi, 60);
}

TEST_F(RecycleTest, GiftsThatNobodyTookAreOfferedAndThenPaid) {
    ASSERT_TRUE(Opens());
    week.News();  // nothing invites the player now
    Enter();
    week.run->cureScore = 100;
    week.run.Save();
    // Six days after Tuesday noon is Monday noon, when the week is over but its gifts are still
    // unpaid.
    Clock::Shift(6 * Clock::kDay);
    Enter();
    Frames(150);
    ASSERT_NE(Scene::Find("RecycleDlg"), nullptr);
    EXPECT_FALSE(Scene::Find("RecycleDlg")->Find("view/errands")->ChildAt(0)->Find("wait/hope")->Shown()) << "no fresh errand comes";
    Ledger before = Owned();
    // Closing the dialog is what pays. The 100 points reach the first two gifts, so both must
    // arrive in the player's belongings.
    Scene::Find("RecycleDlg")->Destroy();
    Frames(3);
    for (int i : {0, 1}) {
        ItemReawrdInfo gift = week.GiftOf(*week.GetRecycleRewards()[size_t(i)]);
        EXPECT_EQ(Owned()[ToText(gift.itemId)] - before[ToText(gift.itemId)], gift.itemNum);
    }
    EXPECT_EQ(week.run->openTime, 0);
    EXPECT_FALSE(week.HasReward());
}

TEST_F(RecycleTest, GiftsAreTakenWhereItSaysSo) {
    ASSERT_TRUE(Opens());
    week.run->cureScore = 100;
    week.Open();
    Frames(60);
    Tap(Scene::Find("RecycleDlg/view/state/points/lead")->Position());
    EXPECT_FALSE(week.HasReward());
}

TEST_F(RecycleTest, NothingCoversTheStatueThatItLeadsTo) {
    // Static, because the opener is registered for the whole process and must be added just once
    // even if the test is repeated.
    static const bool s_opener = PopupQueue::AddOpener(-91, [](const DlgInfo&) { return DialogManager::Open("HelpDlg"); });
    ASSERT_TRUE(s_opener && Opens());
    ASSERT_TRUE(ItemCreateManager::Instance()->CreateItemByPosition(ToText(week.run->icon1), {}));
    week.Open();
    Frames(60);
    PopupQueue::AskFor({-91, 0});
    Scene::Find("RecycleDlg")->Send("ClickPointEvent", 1);
    // The popup asked for above must wait while the player is led to the statue: it is absent
    // after 120 frames and there after 150 more.
    Frames(120);
    EXPECT_EQ(Scene::Find("RecycleDlg"), nullptr);
    EXPECT_EQ(Scene::Find("HelpDlg"), nullptr);
    Frames(150);
    EXPECT_NE(Scene::Find("HelpDlg"), nullptr);
}

TEST_F(RecycleTest, OnAFullLandNobodyIsLedToAStatueFullOfPresents) {
    ASSERT_TRUE(Opens());
    const std::string id = ToText(week.run->icon1);
    // The statue is placed before the land is filled, as there would be no tile left for it
    // afterwards.
    Object* statue = ItemCreateManager::Instance()->CreateItemByPosition(id, {});
    StatueModel::Instance().GetStateInfoByType(id)->state = StatueStateInfo::INREWARD;
    while (GlobalManager::mainMapCtl().hasIdleTile())
        ItemCreateManager::Instance()->CreateItemByPosition("320", {});
    week.Open();
    Frames(60);
    Scene::Find("RecycleDlg")->Send("ClickPointEvent", 1);
    Frames(4);
    EXPECT_FALSE(statue->Find("jianTou"));
    EXPECT_TRUE(Scene::Find("Canvas/PrefabUITips")) << "they are told why";
}

TEST_F(RecycleTest, GiftsOfTheLastWeekDontKeepTheNextAway) {
    static const bool s_opener = PopupQueue::AddOpener(-76, [](const DlgInfo&) { return DialogManager::Open("HelpDlg"); });
    ASSERT_TRUE(s_opener && Opens());
    // Uses up the errands that could be told until News() gives -1, so that a later dialog can
    // come from the unpaid gifts alone.
    while (week.News() >= 0) {  // nothing invites the player now
    }
    PopupQueue::DropFromList(week.GetPlan().popup);
    PopupQueue::GreetAgain();
    for (int other : {1, 2}) {  // all news that may show itself within an hour
        PopupQueue::AskFor({-76, other}, Clock::Now() + 60);
        Frames(2000);
        ASSERT_NE(Scene::Find("HelpDlg"), nullptr);
        Scene::Find("HelpDlg")->Destroy();
    }
    // Makes the present run last week's while the clock stays on Tuesday. Its gifts must be shown
    // although the allowance for news is spent, and closing them lets the new week start at once
    // with no points.
    week.run->openTime -= 7 * Clock::kDay;
    week.run->cureScore = 100;
    Frames(2000);
    ASSERT_NE(Scene::Find("RecycleDlg"), nullptr);
    Scene::Find("RecycleDlg")->Destroy();
    Frames(200);
    EXPECT_TRUE(week.IsOpen());
    EXPECT_EQ(week.run->cureScore, 0);
}

// Two weeks without a point, then three in which it stays away.
TEST_F(RecycleTest, StaysAwayFromThoseWhoLetItPass) {
    std::string seen;
    for (int tuesday = 0; tuesday < 7; ++tuesday) {
        bool opens = Opens();
        seen += opens ? "x" : "-";
        TimedEvent::EachSecond();
        EXPECT_EQ(RecycleDataCtl::Instance().IsOpen(), opens) << "a skipped day stays skipped";
        // Goes to Monday and ticks there, so that the finished week is closed and judged before
        // the next Tuesday is tried.
        Clock::Shift(6 * Clock::kDay);
        TimedEvent::EachSecond();
        Clock::Shift(Clock::kDay);
    }
    // Two unused weeks are followed by three skipped ones, then the count starts afresh and two
    // more open.
    EXPECT_EQ(seen, "xx---xx");
}

TEST_F(RecycleTest, EveryErrandAsksForThingsThatExist) {
    ASSERT_TRUE(Opens());
    auto table = First(AnyTable::All(), [](const AnyTable* any) { return any->Name() == "recycledata/recycleConfigs"; });
    ASSERT_GE(table->Records().size(), 9u);
    for (const void* record : table->Records()) {
        auto* row = static_cast<const RecycleConfig*>(record);
        // Puts the row into slot 0 by its id, so that the controller's own parsing is tested on
        // the whole table and not just on the errands drawn today.
        week.TaskOf(0)->taskId = row->id;
        EXPECT_FALSE(week.NeedsOf(0).empty()) << row->id;
        EXPECT_GT(week.PointsOf(0), 0) << row->id;
        for (const auto& list : {week.NeedsOf(0), week.RewardsOf(0)})
            for (const auto& [id, count] : list)
                EXPECT_TRUE(ItemRows::GetItemInfoById(ToText(id)) && count > 0) << row->id << ": " << id;
    }
}
